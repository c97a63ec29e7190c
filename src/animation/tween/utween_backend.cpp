/*
 * Starts the plain moves and the vector scale that both backends share: Tweens() gives the derived
 * backend's engine, and its Configure then applies ease, delay, loops and callback.
 */
#include "animation/tween/utween_backend.h"

namespace Match3::Animation {

void UTweenBackend::Move(Ref<Transform> mover, Vector3 end, Settings settings) const {
  Configure(Tweens().Move(mover, end, settings.duration), settings);
}

void UTweenBackend::LocalMove(Ref<Transform> mover, Vector3 end, Settings settings) const {
  Configure(Tweens().LocalMove(mover, end, settings.duration), settings);
}

void UTweenBackend::ScaleVector(Ref<Transform> mover, Vector3 end, Settings settings) const {
  Configure(Tweens().Scale(mover, end, settings.duration), settings);
}

}  // namespace Match3::Animation
