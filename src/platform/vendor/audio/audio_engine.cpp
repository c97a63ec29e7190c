/*
 * Plays sounds by event name. PostEvent finds the event in the loaded banks, tests each action's
 * conditions and hands those that apply to Perform, which stops what they replace and queues a
 * sound in playing_. StartDecoded gives a queued sound its voice once its samples are ready,
 * either at once or from Step in a later frame. Switches and parameters live in scopes_, one scope
 * for each object and one for null, the global scope. Entries of playing_ point into their banks,
 * so they must be removed before a bank is destroyed or replaced.
 */
#include "platform/vendor/audio/audio_engine.h"

#include <algorithm>

#include "platform/base/errors.h"
#include "platform/base/format.h"
#include "platform/base/log.h"
#include "platform/base/mathf.h"
#include "platform/base/random.h"
#include "platform/scene/scene_object.h"
#include "platform/scene/waits.h"
#include "platform/scene/world.h"

namespace Engine {
namespace {

// Unlike operator[], this makes no string of a name that is there already.
template <class T>
T& Entry(ByName<T>& table, std::string_view name) {
  const auto found = table.find(name);
  // A new name starts with an empty value, which for reported_events_ means false: not yet
  // reported.
  return found != table.end() ? found->second : table[std::string(name)];
}

template <class T>
const T* Find(const ByName<T>& table, std::string_view name) {
  const auto found = table.find(name);
  return found != table.end() ? &found->second : nullptr;
}

// A reference that was never set is the global scope and does not count as destroyed; otherwise
// Step would throw away the global states.
bool IsDestroyed(Ref<SceneObject> object) { return object.GetHandle().IsSet() && !object; }

// The bank is assigned only after it was read in full. On failure the caller's pointer keeps what
// it held: null in LoadBank, the old bank in ReloadAllBanks.
BankResult ReadBank(std::string_view name, std::unique_ptr<SoundBank>& bank) {
  try {
    bank = std::make_unique<SoundBank>(name);
    return BankResult::Success;
  } catch (const Error& error) {
    Log::Warning(Format("Cannot load the sound bank \"{0}\": {1}", name, error.Message()));
    return dynamic_cast<const FormatError*>(&error) ? BankResult::Invalid : BankResult::NotFound;
  }
}

}  // namespace

// The predicate runs while playing_ is being compacted, so it must not add or remove entries
// itself.
template <class Predicate>
void AudioEngine::StopWhere(Predicate predicate) {
  std::erase_if(playing_, [&](const Playing& play) {
    if (!predicate(play)) return false;
    SoundOutput::Shared().Stop(play.voice);
    return true;
  });
}

// The object's own scope is searched first, then the global one. An object that has a scope but
// lacks this name still falls through to the global value.
template <class T>
const T* AudioEngine::FindInScope(ByName<T> Scope::* table, std::string_view name, Ref<SceneObject> object) const {
  for (const Ref<SceneObject> owner : {object, Ref<SceneObject>()}) {
    const auto scope = scopes_.find(owner);
    if (const T* found = scope != scopes_.end() ? Find(scope->second.*table, name) : nullptr) return found;
  }
  return nullptr;
}

// Banks stand in the order they were loaded, and the first that has the name wins.
template <class T>
const T* AudioEngine::FindInBanks(ByName<T> SoundBank::* table, std::string_view name) const {
  for (const LoadedBank& loaded : banks_) {
    if (const T* found = Find(*loaded.bank.*table, name)) return found;
  }
  return nullptr;
}

AudioEngine::AudioEngine() {
  // Reserved ahead so that posting does not allocate until more sounds than this are held at once.
  playing_.reserve(SoundDevice::kChannels + 1);
  World::OnPhase(Phase::Input, [this] { Step(); });
}

AudioEngine& AudioEngine::Shared() { return World::Get<AudioEngine>(); }

// A bank whose count fell to zero but which has not been removed yet is simply counted again,
// without reading its file. A failed load adds no entry, so it needs no unload.
BankResult AudioEngine::LoadBank(std::string_view name, bool decode, bool save_decoded) {
  auto loaded = std::ranges::find(banks_, name, &LoadedBank::name);
  if (loaded == banks_.end()) {
    std::unique_ptr<SoundBank> bank;
    if (const BankResult result = ReadBank(name, bank); !bank) return result;
    loaded = banks_.insert(loaded, {std::string(name), std::move(bank), 0});
  }
  ++loaded->loads;
  if (decode) loaded->bank->DecodeAll(save_decoded);
  return BankResult::Success;
}

// The name is taken by value because the coroutine outlives the caller's string.
Task<> AudioEngine::LoadBankAsync(std::string name, Action<BankResult> loaded) {
  co_await NextFrame();
  const BankResult result = LoadBank(name, true);
  // The bank is looked up anew each time, since other loads and unloads can move or remove it
  // during the wait. A missing bank ends the wait, so the callback also comes after a failed load.
  co_await Until([&] {
    const auto bank = std::ranges::find(banks_, name, &LoadedBank::name);
    return bank == banks_.end() || bank->bank->IsDecoded();
  });
  if (loaded) loaded(result);
}

void AudioEngine::UnloadBank(std::string_view name) {
  const auto loaded = std::ranges::find(banks_, name, &LoadedBank::name);
  // The count stops at zero, so surplus unloads and unknown names do nothing.
  if (loaded != banks_.end() && loaded->loads > 0) --loaded->loads;
}

void AudioEngine::DoUnloadBanks() {
  std::erase_if(banks_, [&](const LoadedBank& loaded) {
    if (loaded.loads > 0) return false;
    // The sounds must go first, while the bank they point into still exists.
    StopWhere([&](const Playing& play) { return play.bank == loaded.bank.get(); });
    return true;
  });
}

void AudioEngine::ReloadAllBanks() {
  // Everything is stopped before any bank is replaced, as the entries point into the old ones.
  // Load counts are kept, and a bank that cannot be read stays as it was.
  StopWhere([](const Playing&) { return true; });
  for (LoadedBank& loaded : banks_) ReadBank(loaded.name, loaded.bank);
}

void AudioEngine::Reset() {
  StopWhere([](const Playing&) { return true; });
  scopes_.clear();
}

// The first bank with the event settles it, even if none of its actions apply; later banks are not
// asked.
void AudioEngine::PostEvent(std::string_view event, Ref<SceneObject> object) {
  for (const LoadedBank& loaded : banks_) {
    const auto found = loaded.bank->events.find(event);
    if (found == loaded.bank->events.end()) continue;
    for (const SoundAction& action : found->second) {
      // The event name is the bank's own key and not the argument, whose characters may be gone
      // after this call.
      if (Applies(action, object))
        Perform({{}, nullptr, loaded.bank.get(), found->first, &action, object}, *loaded.bank);
    }
    return;
  }
  // The exchange marks the name as reported, so each unknown event is warned about once. Reset
  // does not clear these marks.
  if (!std::exchange(Entry(reported_events_, event), true)) {
    Log::Warning(Format("No loaded sound bank has the event \"{0}\"", event));
  }
}

void AudioEngine::Perform(Playing play, SoundBank& bank) {
  const SoundAction& action = *play.action;
  SoundOutput& output = SoundOutput::Shared();
  // One sweep clears finished sounds and those this action replaces. A waiting sound has no voice
  // yet, so it must not be taken for finished. Replacement stays within one object: an action that
  // stops "Hum" on one machine leaves the hum of another alone.
  StopWhere([&](const Playing& other) {
    if (!other.awaited && !output.IsPlaying(other.voice)) return true;
    // One that still waits gives way to its repetition, or both would start together.
    const bool is_replaced = other.event == action.stop || (other.awaited && other.action == play.action);
    return is_replaced && other.object == play.object;
  });
  // An action without files only stops others.
  if (action.play.empty()) return;
  const std::string& file = action.play[Random::Shared().Range(0, static_cast<int32_t>(action.play.size()))];
  play.awaited = bank.SoundOf(file);
  if (!play.awaited) return;
  playing_.push_back(play);
  // Starts the sound at once if its samples are already decoded, rather than in the next frame.
  StartDecoded();
}

void AudioEngine::StartDecoded() {
  for (Playing& play : playing_) {
    if (!play.awaited || !play.awaited->IsDone()) continue;
    // Clearing awaited here makes each entry start just once. The volume is worked out only now,
    // so parameters set during the wait still count.
    const Samples& samples = std::exchange(play.awaited, nullptr)->Result();
    play.voice = SoundOutput::Shared().Play(samples, play.action->loop, VolumeOf(*play.action, play.object));
  }
}

void AudioEngine::SetSwitch(std::string_view group, std::string_view value, Ref<SceneObject> object) {
  Entry(scopes_[object].values, group) = value;
}

void AudioEngine::SetParameter(std::string_view name, float value, Ref<SceneObject> object) {
  Entry(scopes_[object].parameters, name) = value;
  // All sounds using the parameter are visited, not just this object's, because a global value
  // also governs objects that have none of their own. VolumeOf settles which value counts for
  // each.
  for (const Playing& play : playing_) {
    if (play.action->volume_parameter != name) continue;
    SoundOutput::Shared().SetVolume(play.voice, VolumeOf(*play.action, play.object));
  }
}

void AudioEngine::StopAll(Ref<SceneObject> object) {
  StopWhere([&](const Playing& play) { return play.object == object; });
}

// Every condition must hold, so an action without conditions always applies. A value comes from
// the object, then the global scope, then a bank's initial values; if none has it, the condition
// fails.
bool AudioEngine::Applies(const SoundAction& action, Ref<SceneObject> object) const {
  return std::ranges::all_of(action.when, [&](const auto& condition) {
    const std::string* value = FindInScope(&Scope::values, condition.first, object);
    if (!value) value = FindInBanks(&SoundBank::initial_values, condition.first);
    return value && *value == condition.second;
  });
}

// The parameter's place in its range scales the action's volume: with a range of 0 to 100, a value
// of 25 and a volume of 0.8, the result is 0.2. If no bank describes the parameter, the action's
// volume is used unchanged.
float AudioEngine::VolumeOf(const SoundAction& action, Ref<SceneObject> object) const {
  const SoundParameter* range = FindInBanks(&SoundBank::parameters, action.volume_parameter);
  if (!range) return action.volume;
  const float* value = FindInScope(&Scope::parameters, action.volume_parameter, object);
  return action.volume * Mathf::InverseLerp(range->min, range->max, value ? *value : range->initial);
}

// Runs in the Input phase of each frame. Looping sounds of destroyed objects are removed before
// StartDecoded, so one that was still waiting never starts. Sounds that do not loop play to their
// end, and once the object's scope is dropped their volume follows the global or initial value.
void AudioEngine::Step() {
  DoUnloadBanks();
  StopWhere([](const Playing& play) { return play.action->loop && IsDestroyed(play.object); });
  std::erase_if(scopes_, [](const auto& scope) { return IsDestroyed(scope.first); });
  StartDecoded();
}

}  // namespace Engine
