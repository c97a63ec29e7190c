/*
 * Forwards bank, state, switch, event and parameter calls to the shared audio engine, with an
 * absent name turned into an empty one. The _NoGC calls look up their indices as texts and then go
 * through the plain calls, so a change to a plain call reaches both. The default emitter is kept
 * in the World, and the PostEvent without an object posts on the scene object that this emitter
 * belongs to.
 */
#include "script_api/audio_ext.h"

#include "core/kit/utilities/optimize_lua_gc.h"
#include "platform/scene/scene_object.h"
#include "platform/scene/world.h"
#include "platform/vendor/audio/audio_emitter.h"
#include "platform/vendor/audio/audio_engine.h"

using namespace Engine;

namespace LumoKit {
namespace {

struct DefaultEmitter {
  Ref<AudioEmitter> component;
};

AudioEngine& Audio() { return AudioEngine::Shared(); }
AudioExt::Name Interned(int32_t index) { return Match3::OptimizeLuaGC::GetString(index); }

}  // namespace

void AudioExt::SetEmitter(Ref<AudioEmitter> emitter) { World::Get<DefaultEmitter>().component = emitter; }

AudioExt::Object AudioExt::EmitterObject() {
  // The stored reference may be empty, so it is tested before its object is taken; the null answer
  // is what makes Valid() false.
  const Ref<AudioEmitter> emitter = World::Get<DefaultEmitter>().component;
  return emitter ? &emitter->GetObject() : nullptr;
}

void AudioExt::LoadInitBank(bool reset) {
  // The reset has to come first, or it would hit an engine that has just been given the init bank.
  if (reset) Audio().Reset();
  Audio().LoadBank(AudioEngine::kInitBank);
}

void AudioExt::UnloadInitBank() { Audio().UnloadBank(AudioEngine::kInitBank); }
void AudioExt::LoadBank(Name name, bool decode, bool save_decoded) {
  Audio().LoadBank(name.value_or(""), decode, save_decoded);
}

void AudioExt::LoadBankAsync(Name name, Action<BankResult> callback) {
  // The name is only a view, which may dangle before an asynchronous load is done, so a string is
  // made of it.
  Audio().LoadBankAsync(std::string(name.value_or("")), std::move(callback));
}

void AudioExt::UnloadBank(Name name) { Audio().UnloadBank(name.value_or("")); }
void AudioExt::DoUnloadBanks() { Audio().DoUnloadBanks(); }
void AudioExt::ReloadAllBanks() { Audio().ReloadAllBanks(); }

void AudioExt::SetState(Name group, Name state) { Audio().SetState(group.value_or(""), state.value_or("")); }

void AudioExt::SetSwitch(Name group, Name state, Object object) {
  Audio().SetSwitch(group.value_or(""), state.value_or(""), object);
}

void AudioExt::PostEvent(Name event, Object object) { Audio().PostEvent(event.value_or(""), object); }

void AudioExt::PostEvent(Name event) {
  // Without this test the event would go to the engine with a null object instead of being
  // dropped.
  if (Valid()) PostEvent(event, EmitterObject());
}

void AudioExt::SetRTPCValue(Name parameter, float value, Object object) {
  Audio().SetParameter(parameter.value_or(""), value, object);
}

void AudioExt::SetState_NoGC(int32_t group, int32_t state) { SetState(Interned(group), Interned(state)); }

void AudioExt::SetSwitch_NoGC(int32_t group, int32_t state, Object object) {
  SetSwitch(Interned(group), Interned(state), object);
}

void AudioExt::PostEvent_NoGC(int32_t event, Object object) { PostEvent(Interned(event), object); }

void AudioExt::SetRTPCValue_NoGC(int32_t parameter, float value, Object object) {
  SetRTPCValue(Interned(parameter), value, object);
}

}  // namespace LumoKit
