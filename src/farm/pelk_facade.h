// The farm map's one persistent service. It owns and steps the timeline on which every farm animation runs, turns
// screen points into clicks, and carries the costume registry. The start hook creates it before the first scene, which
// makes its timeline the default.
#pragma once

#include <memory>

#include "animation/timeline/tl_system.h"
#include "farm/costumes/costume_info_manager.h"
#include "platform/base/vector.h"
#include "platform/scene/component.h"

namespace Engine {
class Camera;
}

namespace Match3::Mainland {

class PelkFacade : public Engine::Component {
 public:
  // Made on first use.
  static Engine::Ref<PelkFacade> Instance();

  const std::shared_ptr<::Timeline::TlSystem>& Timeline() const { return timeline_; }
  void AddTimeline(::Timeline::TlNodePtr node);
  void DelTimeline(const ::Timeline::TlNodePtr& node);
  std::shared_ptr<::Timeline::TlScope> CreateScope() const;

  // Clicks every clickable among the first ten colliders under the point, as the camera tagged "SceneCamera" sees it.
  // Without that camera nothing is under any point.
  void RaycastClickable(Engine::Vector2 screen_point);
  // The object under the point, as the camera tagged "MainCamera" sees it.
  Engine::Ref<Engine::SceneObject> RaycastContainerClickable(Engine::Vector2 screen_point);

  const std::shared_ptr<PelkCostumeInfoManager>& CostumeInfoManager() const { return costumes_; }
  void RegisterFigure(Engine::Ref<PelkFarmerFigure> figure) { costumes_->RegisterFigure(figure); }
  void UnregisterFigure(Engine::Ref<PelkFarmerFigure> figure) { costumes_->UnregisterFigure(figure); }
  void ChangeCostumes(int32_t id, PartList parts) { costumes_->ChangeCostumes(id, std::move(parts)); }

 private:
  void Update() override;

  std::shared_ptr<::Timeline::TlSystem> timeline_;
  std::shared_ptr<PelkCostumeInfoManager> costumes_ = std::make_shared<PelkCostumeInfoManager>();
  Engine::Ref<Engine::Camera> scene_camera_;
  Engine::Ref<Engine::Camera> container_camera_;
};

}  // namespace Match3::Mainland
