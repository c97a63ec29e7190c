/*
 * Grows a creature between its baby and adult looks and fades two cloned eyes from shape to shape.
 * OnCreate has to come first, since it makes the eyes and sizes shape_targets_, whose length is
 * the shape count used throughout. Start then measures the scales that SetGrowth works between.
 * Update turns key presses into a new state, age or eye shape. Choosing an eye shape sets target
 * weights, and FixedUpdate moves both meshes towards them.
 */
#include "script_api/scene/animal_controll.h"

#include "platform/base/log.h"
#include "platform/base/text.h"
#include "platform/input/input.h"
#include "platform/render/material.h"
#include "platform/scene/scene_object.h"
#include "platform/scene/time.h"
#include "platform/scene/transform.h"

using namespace Engine;

namespace Match3 {
namespace {

constexpr float kFullWeight = 100;
constexpr int32_t kSwimmingState = 11;
constexpr int32_t kLastStateThatNeedsReset = 96;

// A t of 0 gives the young place and 1 the old one. The scales are local, so they count relative
// to each transform's own parent.
void PlaceBetween(Transform& eye, const Transform& young, const Transform& old, float t) {
  eye.SetPosition(Vector3::Lerp(young.Position(), old.Position(), t));
  eye.SetLocalScale(Vector3::Lerp(young.LocalScale(), old.LocalScale(), t));
  eye.SetRotation(Quaternion::Lerp(young.Rotation(), old.Rotation(), t));
}

}  // namespace

void AnimalControll::OnCreate() {
  // The right eye is the left one mirrored, so its scale is negative.
  const Vector3 extra = Vector3::One() * extraEyesScale;
  // The places themselves are changed, so PlaceBetween picks up the extra each time it reads them.
  for (const auto place : {youngLeftEye, oldLeftEye}) place->SetLocalScale(place->LocalScale() + extra);
  // With an extra of 1 a component of -1 becomes -2: larger, and still mirrored.
  for (const auto place : {youngRightEye, oldRightEye}) place->SetLocalScale(place->LocalScale() - extra);
  left_eye_ = MakeEye(*oldLeftEye);
  right_eye_ = MakeEye(*oldRightEye);
  if (!headBone) Log::Error("Parent bone is not assigned!");
  left_mesh_ = left_eye_->GetComponentInChildren<SkinnedMeshRenderer>();
  right_mesh_ = right_eye_->GetComponentInChildren<SkinnedMeshRenderer>();
  // Sized from the left mesh alone, which serves for both because the eyes are clones of one Eye.
  shape_targets_.assign(Deref(left_mesh_->SharedMesh, "the eye's mesh").BlendShapes.size(), 0);
}

Ref<SceneObject> AnimalControll::MakeEye(const Transform& place) const {
  // Its copy would make eyes in its turn, and might never end.
  if (Eye->GetComponentInChildren<AnimalControll>(true))
    throw InvalidOperationError("The Eye of '" + Name() + "' is or holds a creature");
  const auto eye = Instantiate(Eye);
  // A first pose. SetGrowth(1) in Start places the eye again, after it has its parent.
  eye->GetTransform().SetPosition(place.Position());
  eye->GetTransform().SetRotation(place.Rotation());
  if (headBone) eye->GetTransform().SetParent(headBone, false);
  return eye;
}

void AnimalControll::Start() {
  animator_ = GetComponent<Animator>();
  // The scale found here counts as the adult one, and x stands for all three axes. With 2 here and
  // a BabyScale of 0.5, growth runs from 1 to 2.
  largest_scale_ = GetTransform().LocalScale().x;
  smallest_scale_ = largest_scale_ * BabyScale;
  SetGrowth(1);
}

// Needs the eyes from OnCreate and the scales from Start. With scales 1 and 2, a t of 0.3 gives a
// body scale of 1.3 and a weight of 70 for blend shape 0, which is the baby's form.
void AnimalControll::SetGrowth(float t) {
  creatureTransform->SetLocalScale(Vector3::One() * Mathf::Lerp(smallest_scale_, largest_scale_, t));
  PlaceBetween(left_eye_->GetTransform(), *youngLeftEye, *oldLeftEye, t);
  PlaceBetween(right_eye_->GetTransform(), *youngRightEye, *oldRightEye, t);
  if (material) material->SetFloat("_Age", t);
  creatureRenderer->SetBlendShapeWeight(0, (1 - t) * kFullWeight);
}

void AnimalControll::Update() {
  // Only the counter wraps. With a count of 13, state 13 is still sent to the animator, and the
  // next Update sets the counter to 0, so that another G plays state 1.
  if (creatureState == AnimationsCount) {
    creatureState = 0;
  } else if (creatureState < 0) {
    creatureState = AnimationsCount;
  }
  if (Input::GetKeyDown(KeyCode::G) && creatureState < AnimationsCount) NextState();
  if (Input::GetKeyDown(KeyCode::F) && creatureState >= 1) PreviousState();
  if (Input::GetKeyDown(KeyCode::T) && Age < 10) ChangeAge(1);
  if (Input::GetKeyDown(KeyCode::R) && Age > 0) ChangeAge(-1);
  // Wraps round: with four shapes V goes from 3 to 0, and C from 0 to 3.
  if (Input::GetKeyDown(KeyCode::V) && eyeShape >= 0) ShowEyeShape(eyeShape < ShapeCount() - 1 ? eyeShape + 1 : 0);
  if (Input::GetKeyDown(KeyCode::C) && eyeShape <= ShapeCount())
    ShowEyeShape(eyeShape > 0 ? eyeShape - 1 : ShapeCount() - 1);
}

void AnimalControll::NextState() {
  ++creatureState;
  // Some states bring their own eyes: stepping up to 6 selects shape 2, and a state not named here
  // selects the plain eye.
  eyeShape = creatureState == 9 ? 1 : creatureState == 6 ? 2 : creatureState == 14 ? 6 : 0;
  Water = creatureState == kSwimmingState;
  SwitchEyeShape(eyeShape);
  SwitchAnimation(creatureState);
  Log::Info(Format("State={0}", creatureState));
}

void AnimalControll::PreviousState() {
  --creatureState;
  eyeShape = creatureState == 8 ? 1 : creatureState == 6 ? 2 : creatureState == 13 ? 6 : 0;
  SwitchEyeShape(eyeShape);
  SwitchAnimation(creatureState);
}

// Does not clamp; the key checks in Update hold the limits. An Age of 3 gives a growth of 0.3.
void AnimalControll::ChangeAge(float by) {
  Age += by;
  SetGrowth(Age * 0.1f);
}

// Records the shape as well, so the next V or C goes on from it. A direct call of SwitchEyeShape
// leaves eyeShape as it was.
void AnimalControll::ShowEyeShape(int32_t shape) {
  eyeShape = shape;
  Log::Info(ToText(shape));
  SwitchEyeShape(shape);
}

// Clears before it sets, so choosing the shape already shown keeps it. Shape 0 or an index out of
// range sets no target, and the eye fades back to plain.
void AnimalControll::SwitchEyeShape(int32_t target_shape) {
  for (int32_t shape = 0; shape < ShapeCount(); ++shape) {
    if (left_mesh_->GetBlendShapeWeight(shape) > 0) shape_targets_[shape] = 0;
  }
  if (target_shape > 0 && target_shape < ShapeCount()) shape_targets_[target_shape] = kFullWeight;
}

void AnimalControll::SwitchAnimation(int32_t target_state) {
  const int32_t state = animator_->GetInteger("State");
  if (state != 0 && state <= kLastStateThatNeedsReset) animator_->SetTrigger("Reset");
  animator_->SetInteger("State", target_state);
}

void AnimalControll::FixedUpdate() {
  const float step = Time::FixedDeltaTime() * eyeShapeChangingSpeed;
  for (int32_t shape = 0; shape < ShapeCount(); ++shape) {
    // Moves a fraction of the remaining way, so the change slows towards its end. A fixed step of
    // 0.02 s at speed 10 gives 0.2: a weight goes 0, 20, 36 on its way to 100.
    const float weight = Mathf::Lerp(left_mesh_->GetBlendShapeWeight(shape), shape_targets_[shape], step);
    left_mesh_->SetBlendShapeWeight(shape, weight);
    right_mesh_->SetBlendShapeWeight(shape, weight);
  }
}

bool AnimalControll::FieldsFix() {
  // Noted before the repairs below fill the fields. oldLeftEye stands for all four eye places.
  const bool repairs = !creatureRenderer || !oldLeftEye || !material;
  if (!creatureRenderer) {
    creatureRenderer = GetComponentInChildren<SkinnedMeshRenderer>();
    creatureTransform = creatureRenderer->GetTransform();
  }
  if (!oldLeftEye) {
    for (const auto child : GetComponentsInChildren<Transform>()) {
      // "EyeBabyPlace_L" does not contain "EyePlace_L", so the tests keep baby and adult places
      // apart. Of several matches the last one wins.
      if (Text::Contains(child->Name(), "EyePlace_L")) oldLeftEye = child;
      if (Text::Contains(child->Name(), "EyePlace_R")) oldRightEye = child;
      if (Text::Contains(child->Name(), "EyeBabyPlace_L")) youngLeftEye = child;
      if (Text::Contains(child->Name(), "EyeBabyPlace_R")) youngRightEye = child;
    }
  }
  // Comes after the renderer has been found, because the material is taken from it.
  if (!material) material = creatureRenderer->SharedMaterial();
  // Done even when nothing was missing. OnCreate then adds nothing to the eye places.
  extraEyesScale = 0;
  return repairs;
}

}  // namespace Match3
