// The vibration motor. There is none here: what a phone would play is recorded instead. Main thread only.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/base/enum_names.h"

namespace Engine {

class JavaObject;

enum class HapticKind { Selection, Success, Warning, Failure, RigidImpact, SoftImpact, HeavyImpact };
LUMO_ENUM_NAMES(HapticKind, Selection, Success, Warning, Failure, RigidImpact, SoftImpact, HeavyImpact)

// Change them to try the game on a lesser phone.
struct HapticAbilities {
  bool haptics = true;
  bool vibrator = true;
  bool amplitude_control = true;
  bool predefined_effects = true;
  bool one_shot_effects = true;
};

class Haptics {
 public:
  static HapticAbilities& Abilities();

  static void Play(HapticKind kind);
  // By Android's number for the effect.
  static void PlayPredefined(int32_t effect);
  // The latest effects, such as "Success", "Predefined 5" and "OneShot 20 ms at 255".
  static std::vector<std::string> Played();

  // The same motor as an activity's helper object offers it: effects are created once and then played by their id.
  static std::shared_ptr<JavaObject> MakeJavaVibrator();
};

}  // namespace Engine
