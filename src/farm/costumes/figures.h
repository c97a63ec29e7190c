// Characters that are dressed from parts: one with a fixed skeleton that follows the costume registry, and one that the
// scripts build from scratch.
#pragma once

#include "farm/costumes/costume_info_manager.h"
#include "farm/materials/fades.h"
#include "platform/scene/transform.h"

namespace Engine {
class Animator;
}

namespace Match3::Mainland {

class PelkFarmerFigure : public Engine::Component, public IFadeModifierProvider {
 public:
  // Whose costume it wears.
  int32_t id = 0;
  // The parts go beside it.
  Engine::Ref<Engine::SceneObject> skeleton;

  // Ignores the version that it wears. An inactive figure changes in its next active frame.
  void OnCostumeChanged(int32_t costume_id, CostumeInfoPtr info);
  // Also hands the renderers to its fades.
  void ChangeCostumes(PartList parts);

  const std::shared_ptr<RendererMaterialModifier>& MaterialModifier() const { return materialModifier_; }
  std::shared_ptr<IFadeModifier> GetFadeModifier() const override { return materialModifier_; }

 protected:
  void OnCreate() override;
  void OnDestroy() override;

 private:
  void Update() override { WearWaitingCostume(); }
  void WearWaitingCostume();

  Wardrobe wardrobe_;
  CostumeInfoPtr waiting_;
  int32_t costumeSt_ = -1;
  std::shared_ptr<RendererMaterialModifier> materialModifier_ = std::make_shared<RendererMaterialModifier>();
  // Kept, because asking the facade while the world ends would make a new one.
  std::shared_ptr<PelkCostumeInfoManager> registry_;
};

class PelkFigure : public Engine::Component {
 public:
  // A skeleton with the key of the present one stays. Parts that are kept move over to a new one.
  void ChangeSkeletonAndCostumes(const PelkFigurePart& skeleton, PartList costumes);
  void ChangeCostumes(PartList costumes) { wardrobe_.Change(costumes, GetTransform()); }
  void ShareSkeletonInstanceWith(Engine::SkinnedMeshRenderer& part) const { wardrobe_.Bind(part); }
  // The skeleton's.
  Engine::Ref<Engine::Animator> Animator() const;

 private:
  Wardrobe wardrobe_;
  Engine::Ref<Engine::SceneObject> skeleton_;
  std::string skeleton_key_;
};

// Scripts make one; it does nothing.
class PelkFigureLoader {};

}  // namespace Match3::Mainland
