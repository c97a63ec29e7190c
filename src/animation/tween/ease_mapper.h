// Converts between the ease kinds of the two backends. Scripts always speak backend A's, which are Engine::Ease.
#pragma once

#include "platform/motion/tween/ease.h"

namespace Match3::Animation {

// clang-format off
enum class BackendBEase : int8_t {
  Custom = -1, Default, Linear,
  InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic,
  InQuart, OutQuart, InOutQuart, InQuint, OutQuint, InOutQuint, InExpo, OutExpo, InOutExpo,
  InCirc, OutCirc, InOutCirc, InElastic, OutElastic, InOutElastic, InBack, OutBack, InOutBack,
  InBounce, OutBounce, InOutBounce,
};
// clang-format on
LUMO_ENUM_NAMES(BackendBEase, Custom, Default, Linear, InSine, OutSine, InOutSine, InQuad, OutQuad, InOutQuad, InCubic,
                OutCubic, InOutCubic, InQuart, OutQuart, InOutQuart, InQuint, OutQuint, InOutQuint, InExpo, OutExpo,
                InOutExpo, InCirc, OutCirc, InOutCirc, InElastic, OutElastic, InOutElastic, InBack, OutBack, InOutBack,
                InBounce, OutBounce, InOutBounce)

class EaseMapper {
 public:
  // What backend B does not have becomes OutQuad.
  static BackendBEase ToBackendBEase(Engine::Ease ease);
  // A number that is no kind becomes Linear, with a warning.
  static Engine::Ease ToBackendAEase(BackendBEase ease);
};

}  // namespace Match3::Animation
