// The root of the farm scene. The builds of its areas run in its scope, so they stop when it is destroyed.
#pragma once

#include "animation/timeline/tl_system.h"
#include "farm/steps/pelk_build_step.h"
#include "platform/scene/component.h"

namespace Engine {
class TextAsset;
}

namespace Match3::Mainland {

class PelkAnimFactory;
class PelkClouds;

class Mainland : public Engine::Component {
 public:
  Engine::Ref<PelkAnimFactory> animFactory;
  // The area table (MainlandPO), for the scripts.
  std::shared_ptr<Engine::TextAsset> areaInfoJson;

  // At once.
  void BuildInit(StepList steps);
  // The running node, to watch or to skip. Null without steps, and outside play, where they are applied at once.
  Timeline::TlNodePtr BuildStep(StepList steps, bool include_build_end_particle = true);
  // Runs the node, unless it is null, and gives it back.
  Timeline::TlNodePtr AddAnim(Timeline::TlNodePtr node);
  StepPtr CreateCloudStep(Engine::Ref<Engine::SceneObject> clouds) const;

  // Of the direct children with "#Clouds" in their names, as they are when each list is first read.
  Engine::List<Engine::Ref<Engine::SceneObject>> CloudObjects();
  Engine::List<Engine::Ref<PelkClouds>> CloudComponents();

  // Stops the builds. Scripts may call it too.
  void OnDestroy() override;

 protected:
  void OnCreate() override;

 private:
  std::vector<Engine::Ref<Engine::SceneObject>> FindCloudObjects() const;

  std::shared_ptr<Timeline::TlScope> scope_;
  Engine::List<Engine::Ref<Engine::SceneObject>> cloud_objects_;
  Engine::List<Engine::Ref<PelkClouds>> cloud_components_;
};

}  // namespace Match3::Mainland
