#include "platform/vendor/haptics/haptics.h"

#include "platform/base/checked.h"
#include "platform/base/format.h"
#include "platform/scene/world.h"
#include "platform/vendor/call_record.h"
#include "platform/vendor/java/java_bridge.h"

namespace Engine {
namespace {

using JavaArguments = const std::vector<Value>&;

struct Motor {
  int32_t CreateEffect(bool supported, std::string description) {
    if (!abilities.vibrator || !supported) return -1;
    effects.push_back(std::move(description));
    return static_cast<int32_t>(effects.size()) - 1;
  }

  HapticAbilities abilities;
  std::vector<std::string> effects;  // By id.
  CallRecord record;
};

Motor& TheMotor() { return World::Get<Motor>(); }

std::string DescribePredefined(int64_t effect) { return Format("Predefined {0}", effect); }

}  // namespace

HapticAbilities& Haptics::Abilities() { return TheMotor().abilities; }
void Haptics::Play(HapticKind kind) { TheMotor().record.Add(EnumName(kind)); }
void Haptics::PlayPredefined(int32_t effect) { TheMotor().record.Add(DescribePredefined(effect)); }
std::vector<std::string> Haptics::Played() { return TheMotor().record.Calls(); }

std::shared_ptr<JavaObject> Haptics::MakeJavaVibrator() {
  const auto vibrator = std::make_shared<JavaObject>("vibrator");
  for (const auto& [name, ability] : {std::pair("hasVibrator", &HapticAbilities::vibrator),
                                      std::pair("hasAmplitudeControl", &HapticAbilities::amplitude_control),
                                      std::pair("hasPredefined", &HapticAbilities::predefined_effects),
                                      std::pair("hasVibrateEffect", &HapticAbilities::one_shot_effects)}) {
    vibrator->Define(name, [ability](JavaArguments) { return Value(Abilities().*ability); });
  }
  vibrator->Define("createPredefinedEffect", [](JavaArguments arguments) -> Value {
    return TheMotor().CreateEffect(Abilities().predefined_effects, DescribePredefined(At(arguments, 0).AsInteger()));
  });
  vibrator->Define("createOneShot", [](JavaArguments arguments) -> Value {
    return TheMotor().CreateEffect(Abilities().one_shot_effects,
                                   Format("OneShot {0} ms at {1}", At(arguments, 0), At(arguments, 1)));
  });
  vibrator->Define("play", [](JavaArguments arguments) -> Value {
    Motor& motor = TheMotor();
    const int64_t id = At(arguments, 0).AsInteger();
    if (id >= 0 && id < std::ssize(motor.effects)) motor.record.Add(At(motor.effects, id));
    return {};
  });
  return vibrator;
}

}  // namespace Engine
