// One choice from a list that opens above everything else and closes at a choice, a click outside or the escape key.
//
// The template is an inactive child, as tall as the list may get. Somewhere in it is one toggle with a text, which is
// copied for each option; the toggle's parent lays the copies out.
#pragma once

#include <string>
#include <vector>

#include "platform/base/event.h"
#include "platform/ui/controls/selectable.h"
#include "platform/ui/text/text_graphic.h"

namespace Engine {

class Dropdown : public Selectable, public PointerClickHandler, public SubmitHandler, public CancelHandler {
 public:
  const std::vector<std::string>& Options() const { return options_; }
  // These keep the value inside the list without raising the listeners.
  void SetOptions(std::vector<std::string> options);
  void AddOptions(const std::vector<std::string>& options);
  void ClearOptions() { SetOptions({}); }

  // An index into the options, clamped to them.
  int32_t Value() const { return value_; }
  void SetValue(int32_t index);
  void SetValueWithoutNotify(int32_t index);
  // Empty when there are no options.
  std::string SelectedText() const;

  Ref<TextGraphic> CaptionText() const { return caption_; }
  void SetCaptionText(Ref<TextGraphic> caption);

  bool IsExpanded() const { return static_cast<bool>(list_); }
  void Show();
  void Hide();

  void OnPointerClick(const PointerEvent& event) override;
  void OnSubmit() override { IsExpanded() ? Hide() : Show(); }
  void OnCancel() override { Hide(); }

  Ref<RectTransform> Template;
  Event<int32_t /*index*/> OnValueChanged;

 protected:
  void OnCreate() override;
  void OnDisable() override;

 private:
  RectTransform& FillList();
  void FitList(RectTransform& items, Canvas& root);
  void AddBlocker(Canvas& canvas);
  void Choose(int32_t index);

  std::vector<std::string> options_;
  int32_t value_ = 0;
  Ref<TextGraphic> caption_;
  Ref<SceneObject> list_;
  Ref<SceneObject> blocker_;
};

}  // namespace Engine
