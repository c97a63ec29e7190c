// How a tween's progress follows its time. The numbers are those that scripts pass.
#pragma once

#include <cstdint>

#include "platform/base/enum_names.h"

namespace Engine {

// clang-format off
enum class Ease : int32_t {
  Unset, Linear,
  InSine, OutSine, InOutSine,
  InQuad, OutQuad, InOutQuad,
  InCubic, OutCubic, InOutCubic,
  InQuart, OutQuart, InOutQuart,
  InQuint, OutQuint, InOutQuint,
  InExpo, OutExpo, InOutExpo,
  InCirc, OutCirc, InOutCirc,
  InElastic, OutElastic, InOutElastic,
  InBack, OutBack, InOutBack,
  InBounce, OutBounce, InOutBounce,
  // To the end, back to the start and to the end again; each leg is linear or quadratic.
  Flash, InFlash, OutFlash, InOutFlash,
  // At the end from the first moment.
  Zero,
  // Stands for a curve that is given beside it.
  Custom,
};
// clang-format on
LUMO_ENUM_NAMES(Ease, Unset, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic,
                InOutCubic, InQuart, OutQuart, InOutQuart, InQuint, OutQuint, InOutQuint, InExpo, OutExpo, InOutExpo,
                InCirc, OutCirc, InOutCirc, InElastic, OutElastic, InOutElastic, InBack, OutBack, InOutBack, InBounce,
                OutBounce, InOutBounce, Flash, InFlash, OutFlash, InOutFlash, Zero, Custom)

using EaseFunction = float (*)(float t);

// The bare formula, for t from 0 to 1: the exponential and elastic ones miss their ends by a thousandth. Null for
// Unset, Custom and any number that is no kind.
EaseFunction FormulaOf(Ease ease);
// The formula with exact ends; linear where there is none.
float EvaluateEase(Ease ease, float t);

}  // namespace Engine
