/*
 * Posts sound events on behalf of its object, and stops that object's sounds when it is destroyed.
 */
#include "platform/vendor/audio/audio_emitter.h"

#include "platform/scene/scene_object.h"
#include "platform/scene/world.h"
#include "platform/vendor/audio/audio_engine.h"

namespace Engine {

void AudioEmitter::PostEvent(std::string_view event) { AudioEngine::Shared().PostEvent(event, GetObject()); }

void AudioEmitter::OnDestroy() {
  // Find may give null; without an engine there is nothing to stop.
  if (auto* engine = World::Find<AudioEngine>()) engine->StopAll(GetObject());
}

}  // namespace Engine
