/*
 * Maps an ease kind to a function from progress to eased progress. One base form per family is
 * written out, and templates derive its mirrored and two-sided forms at compile time. The table is
 * indexed by the enum's numbers, so its rows must keep the enum's order; the assertion checks only
 * their count. FormulaOf gives the bare table entry, and EvaluateEase adds exact ends around it.
 */
#include "platform/motion/tween/ease.h"

#include <cmath>
#include <iterator>
#include <numbers>

namespace Engine {
namespace {

using std::numbers::pi;

// Each family is defined by one form, from which the others follow.
template <EaseFunction F>
float Mirror(float t) {
  return 1 - F(1 - t);
}

template <EaseFunction In>
float InOut(float t) {
  // Both halves meet at 0.5. With Quad, 0.25 gives 0.25 / 2 = 0.125, and 0.75 gives 1 - 0.125 =
  // 0.875.
  return t < 0.5f ? In(2 * t) / 2 : 1 - In(2 * (1 - t)) / 2;
}

template <EaseFunction Leg>
float Flash(float t) {
  // The whole part picks the leg and the rest is the way along it: with Linear, 0.5 gives 1.5, so
  // the second leg returns 1 - 0.5.
  const float legs = 3 * t;
  if (legs < 1) return Leg(legs);
  return legs < 2 ? 1 - Leg(legs - 1) : Leg(legs - 2);
}

float Linear(float t) { return t; }
float Quad(float t) { return t * t; }
float Cubic(float t) { return t * t * t; }
float Quart(float t) { return t * t * t * t; }
float Quint(float t) { return t * t * t * t * t; }
float InSine(float t) { return static_cast<float>(1 - std::cos(pi * t / 2)); }
float OutSine(float t) { return static_cast<float>(std::sin(pi * t / 2)); }
float InOutSine(float t) { return static_cast<float>((1 - std::cos(pi * t)) / 2); }
float Expo(float t) { return static_cast<float>(std::exp2(10.0 * (t - 1))); }
float Circ(float t) { return 1 - std::sqrt(1 - t * t); }
// Below zero until t is about 0.63, so results leave the range from 0 to 1.
float Back(float t) { return t * t * (2.70158f * t - 1.70158f); }
float Done(float) { return 1; }

float OutElastic(float t) {
  constexpr double kPeriod = 0.3;
  // The shift by a quarter period makes the sine -1 at t = 0, so that the curve starts at 0.
  return static_cast<float>(std::exp2(-10.0 * t) * std::sin((t - kPeriod / 4) * 2 * pi / kPeriod) + 1);
}

float OutBounce(float t) {
  const auto arc = [t](float middle, float height) {
    const float offset = t - middle / 2.75f;
    // 7.5625 is 2.75 squared, so the first arc reaches 1 just at t = 1 / 2.75, where the next
    // takes over.
    return 7.5625f * offset * offset + height;
  };
  if (t < 1 / 2.75f) return arc(0, 0);
  if (t < 2 / 2.75f) return arc(1.5f, 0.75f);
  return t < 2.5f / 2.75f ? arc(2.25f, 0.9375f) : arc(2.625f, 0.984375f);
}

// clang-format off
constexpr EaseFunction kFormulas[] = {
    nullptr, Linear,
    InSine, OutSine, InOutSine,
    Quad, Mirror<Quad>, InOut<Quad>,
    Cubic, Mirror<Cubic>, InOut<Cubic>,
    Quart, Mirror<Quart>, InOut<Quart>,
    Quint, Mirror<Quint>, InOut<Quint>,
    Expo, Mirror<Expo>, InOut<Expo>,
    Circ, Mirror<Circ>, InOut<Circ>,
    Mirror<OutElastic>, OutElastic, InOut<Mirror<OutElastic>>,
    Back, Mirror<Back>, InOut<Back>,
    Mirror<OutBounce>, OutBounce, InOut<Mirror<OutBounce>>,
    Flash<Linear>, Flash<Quad>, Flash<Mirror<Quad>>, Flash<InOut<Quad>>,
    Done,
};
// clang-format on
static_assert(std::size(kFormulas) == static_cast<size_t>(Ease::Custom));

}  // namespace

EaseFunction FormulaOf(Ease ease) {
  // A negative number turns into a huge one, so a single bound check catches it too.
  const auto index = static_cast<uint32_t>(ease);
  return index < std::size(kFormulas) ? kFormulas[index] : nullptr;
}

float EvaluateEase(Ease ease, float t) {
  if (t <= 0) return 0;
  if (t >= 1) return 1;
  const EaseFunction formula = FormulaOf(ease);
  return formula ? formula(t) : t;
}

}  // namespace Engine
