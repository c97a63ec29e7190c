/*
 * Carries out the scripts' calls on transforms, interface boxes, renderers, tilemaps, animators
 * and labels. The combined setters are built from the single ones, so a change to SetLocalPosition
 * or SetScale reaches them too. The animator functions share one table of names in the World:
 * CacheAnimationKey appends to it and the others look a name up by its index, so a name has to be
 * registered before its key is used.
 */
#include "script_api/uperf.h"

#include <cmath>

#include "animation/tween/utween.h"
#include "platform/base/text.h"
#include "platform/motion/clips/animator.h"
#include "platform/motion/skeleton/skeleton_player.h"
#include "platform/render/camera.h"
#include "platform/render/sorting_group.h"
#include "platform/render/sprite_renderer.h"
#include "platform/render/tilemap.h"
#include "platform/scene/scene_object.h"
#include "platform/scene/world.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/screen_projection.h"
#include "platform/ui/text/text_graphic.h"

using namespace Engine;

namespace Match3 {
namespace {

struct AnimationKeys {
  std::vector<std::string> names;
};

// The reference points into the vector, so the next CacheAnimationKey or ForgetAnimationKeys can
// invalidate it. The callers use it within one expression and do not keep it.
const std::string& NameOf(int32_t key) { return At(World::Get<AnimationKeys>().names, key); }

// Both answers are nonzero, so a caller has to compare the number and not test it for truth.
constexpr int32_t Answer(bool yes) { return yes ? 1 : -1; }

UPerf::Point PointOf(Vector3 point) { return {point.x, point.y}; }

}  // namespace

void UPerf::SetTweenBackend(int32_t backend) { Animation::UTween::SetTweenBackend(backend); }

void UPerf::SetOrder(Transform& transform, int32_t order) {
  if (const auto group = transform.GetComponent<SortingGroup>()) group->SortingOrder = order;
}

void UPerf::SetOrderAndLocalPos(Transform& transform, int32_t order, float x, float y, float z) {
  SetLocalPosition(transform, x, y, z);
  SetOrder(transform, order);
}

void UPerf::SetLocalPosAndLocalRotate(Transform& transform, float x, float y, float rx, float ry, float rz) {
  SetLocalPosition(transform, x, y, 0);
  SetLocalRotate(transform, rx, ry, rz);
}

void UPerf::SetLocalPosAndRotateZAndScaleX(Transform& transform, float x, float y, float rz, float sx) {
  SetLocalPosition(transform, x, y, 0);
  // The scale passes through two more setters, which fill in the rest: rz = 90 and sx = -1 end as
  // local angles (0, 0, 90) and local scale (-1, 1, 1).
  SetRotateZAndLocalScale(transform, rz, sx, 1);
}

void UPerf::SetLocalPosAndScale(Transform& transform, float x, float y, float sx, float sy) {
  SetLocalPosition(transform, x, y, 0);
  SetScale(transform, sx, sy, 1);
}

void UPerf::SetRotateZAndLocalScale(Transform& transform, float rz, float sx, float sy) {
  SetRotateAndLocalScale(transform, 0, 0, rz, sx, sy);
}

void UPerf::SetRotateAndLocalScale(Transform& transform, float rx, float ry, float rz, float sx, float sy) {
  SetLocalRotate(transform, rx, ry, rz);
  SetScale(transform, sx, sy, 1);
}

void UPerf::SetPositionByTarget(SceneObject& object, SceneObject& target) {
  object.GetTransform().SetPosition(target.GetTransform().Position());
}

void UPerf::SetPositionByTargetAndOffset(Transform& transform, Transform& target, float ox, float oy, float oz) {
  // The offset is added along the world's axes; the target's rotation and scale do not affect it.
  transform.SetPosition(target.Position() + Vector3{ox, oy, oz});
}

// Position and rotation are copied in world space, but the scale is the local one. Under parents
// of different scale the two objects therefore differ in size: a target of scale 1 below a parent
// of scale 2 looks twice as large as its copy below a parent of scale 1.
void UPerf::CopyTranformByTarget(SceneObject& object, SceneObject& target) {
  SetPositionByTarget(object, target);
  object.GetTransform().SetRotation(target.GetTransform().Rotation());
  object.GetTransform().SetLocalScale(target.GetTransform().LocalScale());
}

void UPerf::SetLookForward(Transform& transform, float sx, float sy, float tx, float ty) {
  // atan2 measures from the x axis, while the up axis stands 90 degrees further on, hence the
  // subtraction. From (0, 0) to (0, 5) gives 90 - 90 = 0, which is upright; to (5, 0) gives 0 - 90
  // = -90, which points up to the right side. Two equal points give -90 as well, since atan2(0, 0)
  // is 0.
  SetRotate(transform, 0, 0, std::atan2(ty - sy, tx - sx) * Mathf::kRad2Deg - 90);
}

void UPerf::SetSizeDelta(RectTransform& box, float x, float y) { box.SetSizeDelta({x, y}); }
void UPerf::SetAnchoredPosition(RectTransform& box, float x, float y) { box.SetAnchoredPosition({x, y}); }
void UPerf::SetAnchoredPosition3D(RectTransform& box, float x, float y, float z) {
  box.SetAnchoredPosition3D({x, y, z});
}

void UPerf::SetUIPos2DAndRotate(RectTransform& box, float x, float y, float rx, float ry, float rz) {
  SetAnchoredPosition(box, x, y);
  SetLocalRotate(box, rx, ry, rz);
}

void UPerf::RelAnchoredPosition(Transform& source, Transform& root, RectTransform& box) {
  box.SetAnchoredPosition(root.InverseTransformPoint(source.Position()).XY());
}

int32_t UPerf::ObjIsNull(const Value& object) { return Answer(object.IsNil() || object.IsDestroyed()); }

int32_t UPerf::SkeletonIsNull(Ref<Component> component) {
  // The cast gives null for an empty reference and for a component of another type, so both of
  // them are answered with -1, like a player whose skeleton exists.
  const auto* player = dynamic_cast<const SkeletonPlayer*>(component.Get());
  return Answer(player && !player->GetSkeleton());
}

void UPerf::SetImageColor(Image& image, float r, float g, float b, float a) { image.SetColor({r, g, b, a}); }

void UPerf::SetSpriteRendererColor(SpriteRenderer& renderer, float r, float g, float b, float a) {
  renderer.Color = {r, g, b, a};
}

UPerf::Point UPerf::ScreenPointToWorldPointInRectangle(RectTransform& box, Ref<Camera> camera, float x, float y) {
  const auto local = ScreenProjection(camera).ToLocal(box, {x, y});
  return local ? PointOf(box.TransformPoint(ToVector3(*local))) : Point();
}

UPerf::Point UPerf::Screen2World(float x, float y) { return PointOf(Camera::Main()->ScreenToWorldPoint({x, y, 0})); }
UPerf::Point UPerf::World2Screen(float x, float y) { return PointOf(Camera::Main()->WorldToScreenPoint({x, y, 0})); }

// Repeated names are not merged. The scripts count for themselves, so "run", "jump", "run" must
// take the keys 0, 1 and 2, or the keys after them would shift.
void UPerf::CacheAnimationKey(std::string name) { World::Get<AnimationKeys>().names.push_back(std::move(name)); }
void UPerf::ForgetAnimationKeys() { World::Get<AnimationKeys>().names.clear(); }
void UPerf::PlayIntAnimation(Animator& animator, int32_t key, int32_t value) {
  animator.SetInteger(NameOf(key), value);
}
void UPerf::PlayFloatAnimation(Animator& animator, int32_t key, float value) { animator.SetFloat(NameOf(key), value); }
void UPerf::PlayBoolAnimation(Animator& animator, int32_t key, int32_t value) {
  animator.SetBool(NameOf(key), value == 1);
}
void UPerf::PlayTriggerAnimation(Animator& animator, int32_t key) { animator.SetTrigger(NameOf(key)); }
void UPerf::ResetTrigger(Animator& animator, int32_t key) { animator.ResetTrigger(NameOf(key)); }

void UPerf::PlayAnimation(Animator& animator, int32_t key, float normalized_time, int32_t layer) {
  animator.Play(NameOf(key), layer, normalized_time);
}

void UPerf::SetTileMapMatrix(Tilemap& map, int32_t x, int32_t y, float ox, float oy, float ry, float rz, float sx) {
  // The matrix scales first, then rotates, then moves. An sx of -1 mirrors the tile from left to
  // right, and its height keeps the scale 1.
  map.SetTransformMatrix({x, y, 0}, Matrix4::Trs({ox, oy, 0}, Quaternion::Euler(0, ry, rz), {sx, 1, 1}));
}

void UPerf::SetTileColor(Tilemap& map, int32_t y, int32_t x, float r, float g, float b, float a) {
  map.SetColor({x, y, 0}, {r, g, b, a});
}

void UPerf::SetValidTextExString(TextGraphic& label, const std::string& text, float max_width) {
  TextFormat format = label.Format();
  // A label that sizes itself is measured at its largest size, so the cut does not depend on the
  // size it happens to show now. The format is a local copy, and the label's own stays as it is.
  if (format.auto_size) format.size = format.max_size;
  const auto fits = [&](const std::string& candidate) { return label.Shape(candidate).Measure(format).x <= max_width; };
  if (fits(text)) return label.SetText(text);

  // Starts from the whole text plus the dots and drops one character per round, shaping the
  // candidate each time, so a long text in a narrow box costs many measurements. The test for 0
  // comes first, as the unsigned count must not go below it. If not even the dots fit, the label
  // still gets "...".
  size_t kept = Text::Length(text);
  const auto shortened = [&] { return std::string(Text::Left(text, kept)) + "..."; };
  while (kept > 0 && !fits(shortened())) --kept;
  label.SetText(shortened());
}

void UPerf::HideSlot(WorldSkeleton& skeleton, std::string_view name) {
  // The slot stays in place and only turns transparent. A name that the skeleton does not have is
  // passed over.
  if (const auto slot = Deref(skeleton.GetSkeleton(), "the skeleton").FindSlot(name)) slot->Color = Color::Clear();
}

}  // namespace Match3
