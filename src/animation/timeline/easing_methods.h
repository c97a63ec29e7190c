// The curves that shape a number tween, for t from 0 to 1. They are the bare formulas: InExpo(0) is not quite 0.
#pragma once

#include "platform/motion/tween/ease.h"

namespace Timeline {

using EasingMethod = Engine::EaseFunction;

// Gives each curve a named function pointer that can be stored, compared with null and passed to a
// TlNumberTween. A tween calls it with the elapsed share of its duration and uses the result as
// the share of the way between its two ends.
class EasingMethods {
  using Ease = Engine::Ease;

  // A template on the kind gives each curve a plain function of its own, whose address is a
  // constant. That is what allows the members below to be constexpr.
  template <Ease Kind>
  static float Formula(float t) {
    // The formula is looked up on every call, not once when the pointer is made.
    return Engine::FormulaOf(Kind)(t);
  }

 public:
  // TlNumberTween falls back to this one when it is given no curve.
  static constexpr EasingMethod Linear = Formula<Ease::Linear>;
  static constexpr EasingMethod InQuad = Formula<Ease::InQuad>;
  static constexpr EasingMethod OutQuad = Formula<Ease::OutQuad>;
  static constexpr EasingMethod InOutQuad = Formula<Ease::InOutQuad>;
  static constexpr EasingMethod InCubic = Formula<Ease::InCubic>;
  static constexpr EasingMethod OutCubic = Formula<Ease::OutCubic>;
  static constexpr EasingMethod InOutCubic = Formula<Ease::InOutCubic>;
  static constexpr EasingMethod InQuart = Formula<Ease::InQuart>;
  static constexpr EasingMethod OutQuart = Formula<Ease::OutQuart>;
  static constexpr EasingMethod InOutQuart = Formula<Ease::InOutQuart>;
  static constexpr EasingMethod InQuint = Formula<Ease::InQuint>;
  static constexpr EasingMethod OutQuint = Formula<Ease::OutQuint>;
  static constexpr EasingMethod InOutQuint = Formula<Ease::InOutQuint>;
  static constexpr EasingMethod InSine = Formula<Ease::InSine>;
  static constexpr EasingMethod OutSine = Formula<Ease::OutSine>;
  static constexpr EasingMethod InOutSine = Formula<Ease::InOutSine>;
  static constexpr EasingMethod InExpo = Formula<Ease::InExpo>;
  static constexpr EasingMethod OutExpo = Formula<Ease::OutExpo>;
  static constexpr EasingMethod InOutExpo = Formula<Ease::InOutExpo>;
  static constexpr EasingMethod InCirc = Formula<Ease::InCirc>;
  static constexpr EasingMethod OutCirc = Formula<Ease::OutCirc>;
  static constexpr EasingMethod InOutCirc = Formula<Ease::InOutCirc>;
  // The Elastic and Back curves leave the range from 0 to 1 on their way, so a tween's value can
  // pass beyond its ends for a while.
  static constexpr EasingMethod InElastic = Formula<Ease::InElastic>;
  static constexpr EasingMethod OutElastic = Formula<Ease::OutElastic>;
  static constexpr EasingMethod InOutElastic = Formula<Ease::InOutElastic>;
  static constexpr EasingMethod InBack = Formula<Ease::InBack>;
  static constexpr EasingMethod OutBack = Formula<Ease::OutBack>;
  static constexpr EasingMethod InOutBack = Formula<Ease::InOutBack>;
  static constexpr EasingMethod InBounce = Formula<Ease::InBounce>;
  static constexpr EasingMethod OutBounce = Formula<Ease::OutBounce>;
  static constexpr EasingMethod InOutBounce = Formula<Ease::InOutBounce>;
};

}  // namespace Timeline
