// Sound for the scripts and the farm: a thin facade over the audio engine. An absent name is one that no bank has. The
// _NoGC forms take indices of OptimizeLuaGC in place of texts, and allocate nothing.
#pragma once

#include <optional>
#include <string>

#include "platform/base/delegate.h"

namespace Engine {
class AudioEmitter;
class SceneObject;
enum class BankResult;
}  // namespace Engine

namespace LumoKit {

class AudioExt {
 public:
  using Name = std::optional<std::string_view>;
  using Object = Engine::Ref<Engine::SceneObject>;

  // The default emitter, which the launch finds in the first scene.
  static void SetEmitter(Engine::Ref<Engine::AudioEmitter> emitter);
  static Object EmitterObject();
  static bool Valid() { return static_cast<bool>(EmitterObject()); }

  static void LoadInitBank(bool reset);
  static void UnloadInitBank();
  static void LoadBank(Name name, bool decode, bool save_decoded);
  static void LoadBankAsync(Name name, Engine::Action<Engine::BankResult> callback);
  static void UnloadBank(Name name);
  static void DoUnloadBanks();
  static void ReloadAllBanks();

  static void SetState(Name group, Name state);
  static void SetSwitch(Name group, Name state, Object object);
  static void PostEvent(Name event, Object object);
  // On the default emitter; nothing without one.
  static void PostEvent(Name event);
  static void SetRTPCValue(Name parameter, float value, Object object);

  static void SetState_NoGC(int32_t group, int32_t state);
  static void SetSwitch_NoGC(int32_t group, int32_t state, Object object);
  static void PostEvent_NoGC(int32_t event, Object object);
  static void SetRTPCValue_NoGC(int32_t parameter, float value, Object object);
};

}  // namespace LumoKit
