/*
 * Converts by a plain cast between Linear and InOutBounce, which relies on both enumerations
 * numbering those kinds alike. Each direction has its own fallback for values outside that range.
 */
#include "animation/tween/ease_mapper.h"

#include "core/kit/logging/lumo_log.h"

namespace Match3::Animation {

using Engine::Ease;

// A kind inserted on one side alone shifts this last number and stops the build.
static_assert(static_cast<int>(BackendBEase::InOutBounce) == static_cast<int>(Ease::InOutBounce));

BackendBEase EaseMapper::ToBackendBEase(Ease ease) {
  return ease >= Ease::Linear && ease <= Ease::InOutBounce ? static_cast<BackendBEase>(ease) : BackendBEase::OutQuad;
}

Ease EaseMapper::ToBackendAEase(BackendBEase ease) {
  if (ease == BackendBEase::Custom) return Ease::Custom;
  if (ease == BackendBEase::Default) return Ease::OutQuad;
  if (ease >= BackendBEase::Linear && ease <= BackendBEase::InOutBounce) return static_cast<Ease>(ease);
  LumoKit::LumoLog::WarningFormat("[CorvelEaseMapper] Unknown Corvel.Ease: {0}, falling back to Linear", ease);
  return Ease::Linear;
}

}  // namespace Match3::Animation
