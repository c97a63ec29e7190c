/*
 * Turns lists of build steps into timeline nodes and runs them in one scope, or applies them
 * directly outside play. OnCreate makes that scope and OnDestroy disposes of it, so a node can be
 * run only after OnCreate. The two cloud lists share one search by name and are kept after their
 * first read.
 */
#include "farm/map/mainland.h"

#include "farm/map/pelk_clouds.h"
#include "farm/pelk_facade.h"
#include "farm/steps/pelk_anim_factory.h"
#include "platform/base/text.h"
#include "platform/scene/application.h"
#include "platform/scene/scene_object.h"

namespace Match3::Mainland {

using namespace Engine;
using Timeline::TlNodePtr;

void Mainland::OnCreate() { scope_ = PelkFacade::Instance()->CreateScope(); }

void Mainland::OnDestroy() {
  // There is no scope if OnCreate never ran.
  if (scope_) scope_->Dispose();
}

void Mainland::BuildInit(StepList steps) { PelkAnimFactory::ApplySteps(std::move(steps)); }

TlNodePtr Mainland::BuildStep(StepList steps, bool include_build_end_particle) {
  if (Application::IsPlaying()) return AddAnim(animFactory->CreateAnim(std::move(steps), include_build_end_particle));
  BuildInit(std::move(steps));
  return nullptr;
}

TlNodePtr Mainland::AddAnim(TlNodePtr node) {
  // The scope is asked for only when there is a node, so a null node passes through even before
  // OnCreate.
  if (node) Deref(scope_, "the scope of a Mainland that has never been active").RunTimeline(node);
  return node;
}

StepPtr Mainland::CreateCloudStep(Ref<SceneObject> clouds) const {
  return std::make_shared<PelkBuildStep>(PelkBuildStep{.target = clouds, .action = PelkActions::ParalCloud});
}

std::vector<Ref<SceneObject>> Mainland::FindCloudObjects() const {
  std::vector<Ref<SceneObject>> found;
  for (const auto& child : GetObject().Children()) {
    if (Text::Contains(child->Name(), "#Clouds")) found.push_back(*child);
  }
  return found;
}

List<Ref<SceneObject>> Mainland::CloudObjects() {
  if (!cloud_objects_) cloud_objects_ = MakeList(FindCloudObjects());
  return cloud_objects_;
}

List<Ref<PelkClouds>> Mainland::CloudComponents() {
  if (!cloud_components_) {
    cloud_components_ = MakeList<Ref<PelkClouds>>();
    // Each object found adds one entry, so the indices match those of CloudObjects as long as the
    // children are the same at both first reads.
    for (const auto object : FindCloudObjects()) cloud_components_->push_back(object->GetComponent<PelkClouds>());
  }
  return cloud_components_;
}

}  // namespace Match3::Mainland
