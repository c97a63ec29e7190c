/*
 * Describes the costume classes to the type registry, which ties each quoted name to a C++ member.
 * The quoted names are written out apart from the C++ ones, so renaming a member in C++ leaves the
 * registered name as it was.
 */
#include "farm/costumes/equipment.h"
#include "farm/costumes/figures.h"
#include "farm/farm_types.h"
#include "platform/motion/clips/animator.h"
#include "platform/motion/clips/skinned_mesh.h"
#include "platform/reflect/describe.h"
#include "platform/scene/scene_object.h"

namespace Match3::Mainland {

using namespace Engine;

void RegisterCostumeTypes(TypeRegistry& types) {
  types.Class<PelkFigurePart>("Match3.Mainland.PelkFigurePart")
      .Constructor<>()
      .Field<&PelkFigurePart::Id>("Id")
      .Field<&PelkFigurePart::Mask>("Mask")
      .Field<&PelkFigurePart::Key>("Key")
      .Field<&PelkFigurePart::Path>("Path")
      .Field<&PelkFigurePart::Scale>("Scale")
      .Field<&PelkFigurePart::Obj>("Obj");
  types.Class<PelkCostumeInfo>("Match3.Mainland.PelkCostumeInfo")
      .Constructor<>()
      .Field<&PelkCostumeInfo::id>("id")
      .Field<&PelkCostumeInfo::st>("st")
      .Field<&PelkCostumeInfo::parts>("parts");
  // It has no Constructor line: scripts reach the manager through the CostumeInfoManager property
  // of PelkFacade, which is also where PelkFarmerFigure takes it from.
  types.Class<PelkCostumeInfoManager>("Match3.Mainland.PelkCostumeInfoManager")
      .Field<&PelkCostumeInfoManager::OnCostumeChanged>("OnCostumeChanged")
      .Method<&PelkCostumeInfoManager::GetInfo>("GetInfo")
      .Method<&PelkCostumeInfoManager::RegisterFigure>("RegisterFigure")
      .Method<&PelkCostumeInfoManager::UnregisterFigure>("UnregisterFigure")
      .Method<&PelkCostumeInfoManager::ChangeCostumes>("ChangeCostumes");
  // The two methods differ. OnCostumeChanged compares versions and may wait until the figure is
  // active, while ChangeCostumes dresses it at once and leaves the noted version alone, so the
  // next new version from the manager replaces those parts.
  types.Class<PelkFarmerFigure, Component, IFadeModifierProvider>("Match3.Mainland.PelkFarmerFigure")
      .Field<&PelkFarmerFigure::id>("id")
      .Field<&PelkFarmerFigure::skeleton>("skeleton")
      .Property<&PelkFarmerFigure::MaterialModifier>("MaterialModifier")
      .Method<&PelkFarmerFigure::OnCostumeChanged>("OnCostumeChanged")
      .Method<&PelkFarmerFigure::ChangeCostumes>("ChangeCostumes");
  // It has no id and does not register with the manager, so its caller must hand it each costume.
  // Until ChangeSkeletonAndCostumes has run there are no bones to bind to, and a skinned part
  // given to ChangeCostumes would lose its bones with an error line for each.
  types.Class<PelkFigure, Component>("Match3.Mainland.PelkFigure")
      .Property<&PelkFigure::Animator>("Animator")
      .Method<&PelkFigure::ChangeSkeletonAndCostumes>("ChangeSkeletonAndCostumes")
      .Method<&PelkFigure::ChangeCostumes>("ChangeCostumes")
      .Method<&PelkFigure::ShareSkeletonInstanceWith>("ShareSkeletonInstanceWith");
  types.Class<PelkFigureLoader>("Match3.Mainland.PelkFigureLoader").Constructor<>();
  // The registered name leaves out the enclosing class, PelkRoleEquipments.
  types.Class<PelkRoleEquipments::AnimationUse>("Match3.Mainland.AnimationUse")
      .Constructor<>()
      .Field<&PelkRoleEquipments::AnimationUse::stateName>("stateName")
      .Field<&PelkRoleEquipments::AnimationUse::equipment>("equipment");
  types.Class<PelkRoleEquipments, Component>("Match3.Mainland.PelkRoleEquipments")
      .Field<&PelkRoleEquipments::equipments>("equipments")
      .Field<&PelkRoleEquipments::animationUses>("animationUses")
      .Method<&PelkRoleEquipments::OnAnimatorStateEnter>("OnAnimatorStateEnter")
      .Method<&PelkRoleEquipments::OnAnimatorStateExit>("OnAnimatorStateExit");
  types.Class<PelkAnimatorUseEquipment, StateBehaviour>("Match3.Mainland.PelkAnimatorUseEquipment").Constructor<>();
}

}  // namespace Match3::Mainland
