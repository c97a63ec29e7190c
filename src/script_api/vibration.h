// Vibration for the scripts. Effects that are played by id go through the activity's helper object and obey the switch,
// which starts off. The presets go through the haptics layer, whatever the switch says.
#pragma once

#include <cstdint>

#include "platform/vendor/haptics/haptics.h"

namespace Lua {

// The helper object is looked up once. Without it queries answer false and creations -1.
class VibrationAndroid {
 public:
  // Gives the activity a helper that records its effects, for a machine with no Java side. Call it before any use.
  static void InstallRecordingHelper();

  static bool IsAndroid() { return true; }
  static void SetActive(bool active);
  static bool HasVibrator();
  static bool HasAmplitudeControl();
  static bool HasPredefined();
  static bool HasVibrateEffect();
  static int32_t CreatePredefinedEffect(int32_t predefined_id);
  static int32_t CreateOneShot(int64_t milliseconds, int32_t amplitude);
  static void Play(int32_t effect_id);
};

// The iOS layer as an Android build has it: scripts for both systems call it, and it does nothing.
class VibrationIOS {
 public:
  static bool IsIOS() { return false; }
  static bool HasVibrator() { return false; }
  static void SetActive(bool /*active*/) {}
  static void Create() {}
  static void Destroy() {}
  static int32_t CreateHapticEffect(float /*intensity*/, float /*sharpness*/, int32_t /*duration*/) { return 0; }
  static void Play(int32_t /*effect_id*/) {}
};

}  // namespace Lua

namespace LumoKit {

// To the scripts it also has the operations of the two layers, and a preset for each kind; see script_api_types.cpp.
class VibrationExt {
 public:
  // Android's predefined effects.
  static constexpr int32_t EFFECT_CLICK = 0;
  static constexpr int32_t EFFECT_DOUBLE_CLICK = 1;
  static constexpr int32_t EFFECT_TICK = 2;
  static constexpr int32_t EFFECT_HEAVY_CLICK = 5;

  // Values that scripts can set and read. The host does not read them.
  struct TrialValues {
    float test_intensity = 0.7f;
    float test_intensity_light = 0.5f;
    float test_sharpness = 1;
    float test_duration = 0.01f;
  };

  static void SetActive(bool active);
  // These do nothing on a device that cannot play them.
  static void Preset(Engine::HapticKind kind);
  static void PresetLight();
  static void PresetMedium();
};

}  // namespace LumoKit
