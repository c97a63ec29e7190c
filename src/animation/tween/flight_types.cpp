/*
 * Registers four movement components with the reflection registry, each with its type name, its
 * base Component and the members listed for it. Members that are not listed, such as the private
 * tuning values of FireworkFly, are not registered here.
 */
#include "animation/tween/firework_fly.h"
#include "animation/tween/plane_fly_helper.h"
#include "animation/tween/small_movers.h"
#include "animation/tween/tween_types.h"
#include "platform/reflect/describe.h"

namespace Match3::Animation {

using namespace Engine;

// The strings are written separately from the member pointers. Renaming a C++ member therefore
// leaves its registered name as it was, and changing a string changes the name that lookups must
// use.
void RegisterFlightTypes(TypeRegistry& types) {
  types.Class<PlaneFlyHelper, Component>("Match3.Animation.PlaneFlyHelper")
      .Field<&PlaneFlyHelper::curve>("curve")
      .Field<&PlaneFlyHelper::gScale>("gScale")
      .Field<&PlaneFlyHelper::maxSpeed>("maxSpeed")
      .Method<&PlaneFlyHelper::PlaneFly>("PlaneFly")
      .Method<&PlaneFlyHelper::PlaneCruise>("PlaneCruise")
      .Method<&PlaneFlyHelper::PlaneCruiseFollow>("PlaneCruiseFollow")
      .Method<&PlaneFlyHelper::SetFlyParams>("SetFlyParams")
      .Method<&PlaneFlyHelper::SetFlyInteger>("SetFlyInteger")
      .Method<&PlaneFlyHelper::Finish>("Finish")
      .Method<&PlaneFlyHelper::SetReplayDtAndIndex>("SetReplayDtAndIndex");
  // Registered directly under Match3, which is also the namespace that declares the class.
  types.Class<FireworkFly, Component>("Match3.FireworkFly")
      .Field<&FireworkFly::_shadow_speed>("_shadow_speed")
      .HostOnly()
      .Method<&FireworkFly::SetParames>("SetParames")
      .Method<&FireworkFly::StartFly>("StartFly")
      .Method<&FireworkFly::ChangeFinish>("ChangeFinish")
      .Method<&FireworkFly::Finish>("Finish");
  // This type and the next register fields only, no methods.
  types.Class<TranslateTo, Component>("Match3.TranslateTo")
      .Field<&TranslateTo::TargetPosition>("TargetPosition")
      .Field<&TranslateTo::Speed>("Speed");
  types.Class<ActiveRange, Component>("Match3.ActiveRange")
      .Field<&ActiveRange::XLeft>("XLeft")
      .Field<&ActiveRange::XRight>("XRight")
      .Field<&ActiveRange::YTop>("YTop")
      .Field<&ActiveRange::YBottom>("YBottom");
}

}  // namespace Match3::Animation
