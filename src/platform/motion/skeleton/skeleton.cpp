/*
 * Holds the pose of one figure and turns it into sprite quads. The constructor copies the data's
 * bones and slots, Apply and Undo overwrite single numbers in those copies through NumberOf, and
 * Quads works out bone matrices and then corners from them. Quads starts afresh at each call, so a
 * change made through a found bone or slot shows the next time.
 */
#include "platform/motion/skeleton/skeleton.h"

#include <algorithm>

namespace Engine {
namespace {

// The number that a curve animates, among these bones and slots.
template <class Bones, class Slots>
auto& NumberOf(const SkeletonCurve& curve, Bones& bones, Slots& slots) {
  // The order must match SkeletonProperty, whose value is the index here. Blue is 7, and 7 - 5 = 2
  // picks b in the slots' table.
  constexpr std::array kOfBone{&Bone::X, &Bone::Y, &Bone::Rotation, &Bone::ScaleX, &Bone::ScaleY};
  constexpr std::array kOfSlot{&Color::r, &Color::g, &Color::b, &Color::a};
  const auto property = static_cast<size_t>(curve.Property);
  return curve.OfBone() ? bones[curve.index].*kOfBone[property]
                        : slots[curve.index].Color.*kOfSlot[property - kOfBone.size()];
}

// The pointer shares the owner's count but points into its vector, so the vector must not be
// resized while the owner lives.
template <class Named>
std::shared_ptr<Named> FindIn(std::shared_ptr<Skeleton> owner, std::vector<Named>& items, std::string_view name) {
  const auto found = std::ranges::find(items, name, &Named::Name);
  return found != items.end() ? std::shared_ptr<Named>(std::move(owner), &*found) : nullptr;
}

std::array<Vector2, 4> CornersOf(Vector4 edges) {
  return {{{edges.x, edges.y}, {edges.x, edges.w}, {edges.z, edges.w}, {edges.z, edges.y}}};
}

}  // namespace

Skeleton::Skeleton(std::shared_ptr<SkeletonData> data)
    : data_(std::move(data)), bones_(Deref(data_, "the skeleton's data").Bones()), slots_(data_->Slots()) {}

std::shared_ptr<Bone> Skeleton::FindBone(std::string_view name) { return FindIn(shared_from_this(), bones_, name); }

std::shared_ptr<Slot> Skeleton::FindSlot(std::string_view name) { return FindIn(shared_from_this(), slots_, name); }

// Assigns over the elements in place, so pointers from FindBone and FindSlot stay valid.
void Skeleton::SetToSetupPose() {
  std::ranges::copy(data_->Bones(), bones_.begin());
  std::ranges::copy(data_->Slots(), slots_.begin());
}

void Skeleton::Apply(const SkeletonClip& animation, float time) {
  for (const SkeletonCurve& curve : animation.Curves) NumberOf(curve, bones_, slots_) = curve.Keys.Evaluate(time);
}

void Skeleton::Undo(const SkeletonClip& animation) {
  for (const SkeletonCurve& curve : animation.Curves) {
    NumberOf(curve, bones_, slots_) = NumberOf(curve, data_->Bones(), data_->Slots());
  }
}

std::span<const Skeleton::Quad> Skeleton::Quads() {
  matrices_.clear();
  for (size_t i = 0; i < bones_.size(); ++i) {
    const Bone& bone = bones_[i];
    const Matrix4 local =
        Matrix4::Trs({bone.X, bone.Y, 0}, Quaternion::Euler(0, 0, bone.Rotation), {bone.ScaleX, bone.ScaleY, 1});
    // A parent comes before its children, so its matrix is already in the list.
    matrices_.push_back(data_->ParentOf(i) == i ? local : matrices_[data_->ParentOf(i)] * local);
  }
  quads_.clear();
  for (size_t i = 0; i < slots_.size(); ++i) {
    const Slot& slot = slots_[i];
    // Put this way round, the test also skips a slot whose alpha is NaN.
    if (!slot.Sprite || !(slot.Color.a > 0)) continue;
    Quad quad{slot.Sprite.get(), CornersOf(slot.Sprite->Quad()), CornersOf(slot.Sprite->OuterUV()), slot.Color};
    for (Vector2& corner : quad.corners) corner = matrices_[data_->BoneOf(i)].MultiplyPoint(ToVector3(corner)).XY();
    quads_.push_back(quad);
  }
  return quads_;
}

}  // namespace Engine
