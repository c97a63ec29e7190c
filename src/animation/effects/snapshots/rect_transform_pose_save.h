// Named poses of one rectangle.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/ui/ui_component.h"

namespace Match3 {

struct RectTransformPose {
  void Save(const Engine::RectTransform& box);
  void Load(Engine::RectTransform& box) const;

  std::string name;
  Engine::Vector2 anchorMin;
  Engine::Vector2 anchorMax;
  Engine::Vector2 anchoredPosition;
  Engine::Vector2 sizeDelta;
  Engine::Vector2 pivot;
  Engine::Vector3 euler;
  Engine::Vector3 scale = Engine::Vector3::One();
};

class RectTransformPoseSave : public Engine::UiComponent {
 public:
  // A pose that there is not does nothing.
  void LoadPose(std::string_view key);
  void LoadPose(int32_t index);
  // Makes the poses the snapshots of an ObjectsStateSave on this object, in place of any it had, and destroys this.
  void ConvertToObjectsStateSave();

  std::vector<std::shared_ptr<RectTransformPose>> poses;
};

}  // namespace Match3
