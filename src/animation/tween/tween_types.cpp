/*
 * Describes the tween facade and the engine A shortcuts to the type registry, under the names by
 * which scripts and scene files refer to them, then runs the registrations of the designer
 * components and the flights on the same registry. A Defaults call belongs to the method
 * registered just before it.
 */
#include "animation/tween/tween_types.h"

#include "animation/tween/tween_utils.h"
#include "animation/tween/utween.h"
#include "platform/motion/animation_curve.h"
#include "platform/motion/motion_types.h"
#include "platform/reflect/describe.h"
#include "platform/render/sprite_renderer.h"
#include "platform/ui/canvas_group.h"

namespace Match3::Animation {

using namespace Engine;

void RegisterAnimationTweenTypes(TypeRegistry& types) {
  types.Include(RegisterMotionTypes);
  types.Enum<UTween::TweenBackendType>("Match3.Animation.UTween.TweenBackendType");
  // Callers depend on the strings, so a C++ method can be renamed freely, but a string cannot.
  // Scale and Value each appear twice, as overloads with different parameters. Defaults fill the
  // last parameters in order: for Rotate they are is_local, call, delay, ease and the warning
  // flag. A null ease means that the caller gave none, and the facade then picks one; PathBezier
  // and PlaneFly take a plain Ease, so they name a real one.
  types.StaticClass("Match3.Animation.UTween")
      .StaticProperty<&UTween::TweenBackend, &UTween::SetTweenBackend>("TweenBackend")
      .Static<&UTween::SetTweenBackend>("SetTweenBackend")
      .Static<&UTween::Move>("Move")
      .Defaults(nullptr, 0, nullptr)
      .Static<&UTween::LocalMove>("LocalMove")
      .Defaults(nullptr, 0, nullptr)
      .Static<&UTween::LocalMoveWithLoop>("LocalMoveWithLoop")
      .Defaults(nullptr, 0, nullptr, 1, LoopType::Yoyo)
      .Static<&UTween::Scale>("Scale")
      .Defaults(nullptr, 0, nullptr, true)
      .Static<&UTween::ScaleVector>("Scale")
      .Defaults(nullptr, 0, nullptr, true)
      .Static<&UTween::ScaleWithLoop>("ScaleWithLoop")
      .Defaults(nullptr, 0, nullptr, 1, LoopType::Yoyo)
      .Static<&UTween::Rotate>("Rotate")
      .Defaults(true, nullptr, 0, nullptr, true)
      .Static<&UTween::Value>("Value")
      .Defaults(nullptr, 0, nullptr, nullptr)
      .Static<&UTween::ValueThrough>("Value")
      .Defaults(nullptr, 0, nullptr)
      .Static<&UTween::SettleStep2Booster>("SettleStep2Booster")
      .Defaults(0)
      .Static<&UTween::KillTweenOnTransform>("KillTweenOnTransform")
      .Defaults(true)
      .Static<&UTween::FadeAllChildSprite>("FadeAllChildSprite")
      .Defaults(nullptr, 0, false, 0)
      .Static<&UTween::FadeSprite>("FadeSprite")
      .Defaults(nullptr, nullptr)
      .Static<&UTween::PathBezier>("PathBezier")
      .Defaults(false, 0, Ease::InOutSine, nullptr)
      .Static<&UTween::PlaneFly>("PlaneFly")
      .Defaults(Ease::InOutSine)
      .Static<&UTween::CalcCtrlPoint>("CalcCtrlPoint")
      .Defaults(0)
      .Static<&UTween::CalcPathPoints>("CalcPathPoints")
      .Static<&UTween::StartTweenByParamsCollection>("StartTweenByParamsCollection")
      .Defaults(0, 0, 0, 1, false, 0, 0, 0)
      .Static<&UTween::MoveInvaildSwap>("MoveInvaildSwap")
      .Defaults(1)
      .Static<&UTween::PathSettleCoin>("PathSettleCoin");
  // These methods have no optional parameters, so a call has to pass the object, the end value and
  // the duration.
  types.StaticClass("Match3.Animation.TweenUtils")
      .Static<&TweenUtils::Move>("Move")
      .Static<&TweenUtils::LocalMove>("LocalMove")
      .Static<&TweenUtils::Scale>("Scale")
      .Static<&TweenUtils::Rotate>("Rotate")
      .Static<&TweenUtils::Fade>("Fade");
  RegisterDesignerTypes(types);
  RegisterFlightTypes(types);
}

}  // namespace Match3::Animation
