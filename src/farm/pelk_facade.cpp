/*
 * Creates the farm's service on first request and keeps it in a slot of the World. Update steps
 * the timeline by the frame's delta, and the scopes from CreateScope are built on that same
 * timeline. Both raycasts use a tagged camera to turn a screen point into a world point and
 * collect the 2D colliders there.
 */
#include "farm/pelk_facade.h"

#include "farm/pelk_clickable.h"
#include "platform/render/camera.h"
#include "platform/render/physics/physics_2d.h"
#include "platform/scene/scene_object.h"
#include "platform/scene/time.h"

namespace Match3::Mainland {
namespace {

using namespace Engine;

constexpr size_t kMostHits = 10;

struct FacadeInstance {
  Ref<PelkFacade> facade;
};

// The camera parameter refers to the caller's member, so a camera once found is kept, and the tag
// is searched again only while that member is empty.
std::vector<Ref<Collider2D>> CollidersUnder(Vector2 screen_point, Ref<Camera>& camera, std::string_view tag) {
  if (!camera) {
    if (const Ref<SceneObject> tagged = SceneObject::FindWithTag(tag)) camera = tagged->GetComponent<Camera>();
  }
  if (!camera) return {};
  return Physics2D::OverlapPointAll(camera->ScreenToWorldPoint(ToVector3(screen_point)).XY());
}

}  // namespace

Ref<PelkFacade> PelkFacade::Instance() {
  Ref<PelkFacade>& facade = World::Get<FacadeInstance>().facade;
  // A destroyed facade leaves the slot empty too, and is then replaced.
  if (!facade) {
    const Ref<SceneObject> object = SceneObject::Create("PelkFacade");
    object->MakePersistent();
    facade = object->AddComponent<PelkFacade>();
    facade->timeline_ = ::Timeline::TlSystem::Create();
  }
  return facade;
}

void PelkFacade::AddTimeline(::Timeline::TlNodePtr node) { Deref(timeline_, "the timeline").Add(std::move(node)); }

void PelkFacade::DelTimeline(const ::Timeline::TlNodePtr& node) { Deref(timeline_, "the timeline").Del(node); }

std::shared_ptr<::Timeline::TlScope> PelkFacade::CreateScope() const {
  return std::make_shared<::Timeline::TlScope>(timeline_);
}

void PelkFacade::RaycastClickable(Vector2 screen_point) {
  const std::vector<Ref<Collider2D>> hits = CollidersUnder(screen_point, scene_camera_, "SceneCamera");
  // With 14 hits, only indexes 0 to 9 are asked. A collider without a clickable still uses up one
  // of the ten.
  for (size_t i = 0; i < std::min(hits.size(), kMostHits); ++i) {
    // An earlier click may have destroyed it.
    if (!hits[i]) continue;
    if (const Ref<PelkClickableBase> clickable = hits[i]->GetComponent<PelkClickableBase>()) clickable->OnClick();
  }
}

Ref<SceneObject> PelkFacade::RaycastContainerClickable(Vector2 screen_point) {
  const std::vector<Ref<Collider2D>> hits = CollidersUnder(screen_point, container_camera_, "MainCamera");
  return hits.empty() ? nullptr : &hits.front()->GetObject();
}

void PelkFacade::Update() {
  if (timeline_) timeline_->Update(Time::DeltaTime());
}

}  // namespace Match3::Mainland
