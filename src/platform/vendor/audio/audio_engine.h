// Sound by name: banks map events to sounds, chosen by global states and by each object's switches, and parameters set
// their volume. An unknown event or bank is a warning, never an error. Once a name and an object have been seen,
// posting and setting allocate nothing. Main thread only.
#pragma once

#include <unordered_map>

#include "platform/base/delegate.h"
#include "platform/base/enum_names.h"
#include "platform/scene/task.h"
#include "platform/vendor/audio/sound_bank.h"

namespace Engine {

class SceneObject;

enum class BankResult { Success, NotFound, Invalid };
LUMO_ENUM_NAMES(BankResult, Success, NotFound, Invalid)

class AudioEngine {
 public:
  // By custom it holds the states, switches and parameters that the other banks share.
  static constexpr std::string_view kInitBank = "Init";

  AudioEngine();
  static AudioEngine& Shared();

  // Loads are counted. Sounds are decoded on another thread: with `decode` from now on, else from when they are first
  // played. One that is posted before it is ready starts when it is.
  BankResult LoadBank(std::string_view name, bool decode = false, bool save_decoded = false);
  // Loads in the next frame, and calls back when all is decoded.
  Task<> LoadBankAsync(std::string name, Action<BankResult> loaded);
  // After its last unload a bank goes, with its sounds, at DoUnloadBanks or when the next frame begins.
  void UnloadBank(std::string_view name);
  void DoUnloadBanks();
  void ReloadAllBanks();
  // Stops every sound and forgets all states, switches and parameters. The banks stay.
  void Reset();

  // No object is the global scope, whose switches and parameters count wherever an object has none of its own.
  // A looping sound ends with its object.
  void PostEvent(std::string_view event, Ref<SceneObject> object);
  void SetState(std::string_view group, std::string_view state) { SetSwitch(group, state, nullptr); }
  void SetSwitch(std::string_view group, std::string_view value, Ref<SceneObject> object);
  void SetParameter(std::string_view name, float value, Ref<SceneObject> object);
  void StopAll(Ref<SceneObject> object);

 private:
  struct LoadedBank {
    std::string name;
    std::unique_ptr<SoundBank> bank;
    int32_t loads;
  };
  struct Scope {
    ByName<std::string> values;
    ByName<float> parameters;
  };
  // It points into its bank, and is stopped before that goes.
  struct Playing {
    Voice voice;
    DecodedSound* awaited;  // Until it can start.
    const SoundBank* bank;
    std::string_view event;
    const SoundAction* action;
    Ref<SceneObject> object;
  };

  template <class Predicate>
  void StopWhere(Predicate predicate);
  template <class T>
  const T* FindInScope(ByName<T> Scope::* table, std::string_view name, Ref<SceneObject> object) const;
  template <class T>
  const T* FindInBanks(ByName<T> SoundBank::* table, std::string_view name) const;
  bool Applies(const SoundAction& action, Ref<SceneObject> object) const;
  float VolumeOf(const SoundAction& action, Ref<SceneObject> object) const;
  void Perform(Playing play, SoundBank& bank);
  void StartDecoded();
  void Step();

  std::vector<LoadedBank> banks_;
  std::unordered_map<Ref<SceneObject>, Scope> scopes_;
  std::vector<Playing> playing_;
  ByName<bool> reported_events_;
};

}  // namespace Engine
