/*
 * Enters the farm's classes into the type registry. RegisterFarmTypes is the way in: it includes
 * the timeline's types, has RegisterFacade describe the facade, the clickables and the camera
 * limits, and then calls the register functions of the other folders.
 */
#include "farm/farm_types.h"

#include "animation/timeline/timeline_types.h"
#include "farm/costumes/figures.h"
#include "farm/drag_zoom_limit.h"
#include "farm/pelk_clickable.h"
#include "farm/pelk_facade.h"
#include "platform/motion/clips/animator.h"
#include "platform/motion/particles/particle_system.h"
#include "platform/reflect/describe.h"
#include "platform/scene/scene_object.h"

namespace Match3::Mainland {
namespace {

using namespace Engine;

void RegisterFacade(TypeRegistry& types) {
  // Instance is static, so a script can start from it without holding an object, and go on from
  // there to the timeline, the ray casts and the costume manager.
  types.Class<PelkFacade, Component>("Match3.Mainland.PelkFacade")
      .StaticProperty<&PelkFacade::Instance>("Instance")
      .Property<&PelkFacade::Timeline>("Timeline")
      .Method<&PelkFacade::AddTimeline>("AddTimeline")
      .Method<&PelkFacade::DelTimeline>("DelTimeline")
      .Method<&PelkFacade::CreateScope>("CreateScope")
      .Method<&PelkFacade::RaycastClickable>("RaycastClickable")
      .Method<&PelkFacade::RaycastContainerClickable>("RaycastContainerClickable")
      .Property<&PelkFacade::CostumeInfoManager>("CostumeInfoManager")
      .Method<&PelkFacade::RegisterFigure>("RegisterFigure")
      .Method<&PelkFacade::UnregisterFigure>("UnregisterFigure")
      .Method<&PelkFacade::ChangeCostumes>("ChangeCostumes");
  // Transient belongs to the field just before it, here Scope. OnClick is described once, on this
  // base; PelkClickActive, PelkPlayRootAnimator and PelkFarmerController name the base instead of
  // listing it again.
  types.Class<PelkClickableBase, Component>("Match3.Mainland.PelkClickableBase")
      .Field<&PelkClickableBase::Scope>("Scope")
      .Transient()
      .Method<&PelkClickableBase::OnClick>("OnClick");
  types.Class<PelkClickActive, PelkClickableBase>("Match3.Mainland.PelkClickActive")
      .Field<&PelkClickActive::objects>("objects")
      .Field<&PelkClickActive::particleSystems>("particleSystems")
      .Field<&PelkClickActive::components>("components");
  types.Class<PelkPlayRootAnimator, PelkClickableBase>("Match3.Mainland.PelkPlayRootAnimator")
      .Field<&PelkPlayRootAnimator::animator>("animator")
      .Field<&PelkPlayRootAnimator::animName>("animName");
  types.Class<DragZoomLimit, Component>("Match3.Mainland.DragZoomLimit")
      .Field<&DragZoomLimit::dragScale>("dragScale")
      .Field<&DragZoomLimit::dragLimit>("dragLimit")
      .Field<&DragZoomLimit::stayScale>("stayScale")
      .Field<&DragZoomLimit::stayLimit>("stayLimit");
}

}  // namespace

// A register function for a new folder needs its own call here. RegisterFacade runs ahead of
// RegisterFarmerTypes, so PelkClickableBase is already described when PelkFarmerController names
// it as its base.
void RegisterFarmTypes(TypeRegistry& types) {
  types.Include(Timeline::RegisterTimelineTypes);
  RegisterFacade(types);
  RegisterStepTypes(types);
  RegisterMaterialTypes(types);
  RegisterMapTypes(types);
  RegisterFarmerTypes(types);
  RegisterCostumeTypes(types);
  RegisterToolTypes(types);
}

}  // namespace Match3::Mainland
