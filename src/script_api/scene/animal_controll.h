// Shows off a creature from the keyboard: G and F step through its animations, T and R make it older and younger, and V
// and C step through the shapes of its eyes.
#pragma once

#include "platform/motion/clips/animator.h"
#include "platform/motion/clips/skinned_mesh.h"

namespace Match3 {

class AnimalControll : public Engine::Component {
 public:
  // From 0, a baby, to 1.
  void SetGrowth(float t);
  // Shape 0 is the plain eye.
  void SwitchEyeShape(int32_t target_shape);
  void SwitchAnimation(int32_t target_state);
  // Looks for the missing references among the children. True when any was missing.
  bool FieldsFix();

  float Age = 10;  // From 0 to 10.
  float BabyScale = 0.5f;
  int32_t AnimationsCount = 13;
  float extraEyesScale = 1;
  float eyeShapeChangingSpeed = 10;
  Engine::Ref<Engine::Transform> creatureTransform;
  Engine::Ref<Engine::SkinnedMeshRenderer> creatureRenderer;
  std::shared_ptr<Engine::Material> material;
  Engine::Ref<Engine::SceneObject> Eye;  // Cloned for both.
  Engine::Ref<Engine::Transform> headBone;
  Engine::Ref<Engine::Transform> youngLeftEye, youngRightEye, oldLeftEye, oldRightEye;
  int32_t creatureState = 0;
  int32_t eyeShape = 0;
  bool Water = false;

 protected:
  void OnCreate() override;
  void Start() override;

 private:
  void Update() override;
  void FixedUpdate() override;
  Engine::Ref<Engine::SceneObject> MakeEye(const Engine::Transform& place) const;
  void NextState();
  void PreviousState();
  void ChangeAge(float by);
  void ShowEyeShape(int32_t shape);
  int32_t ShapeCount() const { return static_cast<int32_t>(shape_targets_.size()); }

  Engine::Ref<Engine::Animator> animator_;
  Engine::Ref<Engine::SceneObject> left_eye_, right_eye_;
  Engine::Ref<Engine::SkinnedMeshRenderer> left_mesh_, right_mesh_;
  float smallest_scale_ = 0;
  float largest_scale_ = 0;
  std::vector<float> shape_targets_;
};

}  // namespace Match3
