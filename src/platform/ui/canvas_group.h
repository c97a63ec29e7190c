// Fades, disables or lets the pointer through everything on and below its object. Groups combine.
#pragma once

#include "platform/ui/ui_component.h"

namespace Engine {

class CanvasGroup : public UiComponent {
 public:
  float Alpha() const { return alpha_; }
  void SetAlpha(float alpha) { alpha_ = Mathf::Clamp01(alpha); }
  bool Interactable() const { return interactable_; }
  void SetInteractable(bool interactable);
  bool BlocksRaycasts() const { return blocks_raycasts_; }
  void SetBlocksRaycasts(bool blocks) { blocks_raycasts_ = blocks; }
  bool IgnoreParentGroups() const { return ignore_parent_groups_; }
  void SetIgnoreParentGroups(bool ignore);

  // Whether the enabled groups on and above a transform all allow it.
  static bool AllowInteraction(Transform& transform);

 protected:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void Announce();

  float alpha_ = 1;
  bool interactable_ = true;
  bool blocks_raycasts_ = true;
  bool ignore_parent_groups_ = false;
};

}  // namespace Engine
