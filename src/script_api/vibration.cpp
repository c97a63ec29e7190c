/*
 * Plays vibrations by two routes. VibrationAndroid calls a Java helper object that it finds in a
 * field of the activity class, and answers with a fixed value when there is none. VibrationExt
 * plays its presets through Haptics, after checking what the device can do, and passes SetActive
 * on to both platform classes.
 */
#include "script_api/vibration.h"

#include "platform/scene/application.h"
#include "platform/scene/world.h"
#include "platform/vendor/java/java_bridge.h"

using namespace Engine;

namespace Lua {
namespace {

constexpr const char* kHelperField = "vibrator";

std::shared_ptr<JavaObject> ActivityClass() { return JavaBridge::Class(Application::Identifier() + ".Match3Activity"); }

struct AndroidState {
  // Read once, when this state is built, so InstallRecordingHelper has to set the field before
  // that to have an effect.
  const std::shared_ptr<JavaObject> vibrator = ActivityClass()->Field(kHelperField);
  bool enabled = false;
};

AndroidState& State() { return World::Get<AndroidState>(); }

// The type of `without_helper` also picks the type of the Java result: false asks for a bool, -1
// for an int.
template <class R, class... Args>
R Ask(std::string_view method, R without_helper, Args... args) {
  return State().vibrator ? State().vibrator->Call<R>(method, ToValues(args...)) : without_helper;
}

}  // namespace

void VibrationAndroid::InstallRecordingHelper() {
  ActivityClass()->SetField(kHelperField, Haptics::MakeJavaVibrator());
}

void VibrationAndroid::SetActive(bool active) { State().enabled = active; }
bool VibrationAndroid::HasVibrator() { return Ask("hasVibrator", false); }
bool VibrationAndroid::HasAmplitudeControl() { return Ask("hasAmplitudeControl", false); }
bool VibrationAndroid::HasPredefined() { return Ask("hasPredefined", false); }
bool VibrationAndroid::HasVibrateEffect() { return Ask("hasVibrateEffect", false); }

int32_t VibrationAndroid::CreatePredefinedEffect(int32_t predefined_id) {
  return Ask("createPredefinedEffect", -1, predefined_id);
}

int32_t VibrationAndroid::CreateOneShot(int64_t milliseconds, int32_t amplitude) {
  return Ask("createOneShot", -1, milliseconds, amplitude);
}

// Only this call heeds the enabled flag, which starts as false; effects can be created before
// SetActive(true).
void VibrationAndroid::Play(int32_t effect_id) {
  if (State().enabled && State().vibrator) State().vibrator->Call("play", {effect_id});
}

}  // namespace Lua

namespace LumoKit {
namespace {

void PlayPredefined(int32_t effect) {
  // Predefined effects need all three abilities, whereas Preset asks only for haptics.
  const HapticAbilities& device = Haptics::Abilities();
  if (device.haptics && device.vibrator && device.amplitude_control) Haptics::PlayPredefined(effect);
}

}  // namespace

void VibrationExt::SetActive(bool active) {
  Lua::VibrationAndroid::SetActive(active);
  Lua::VibrationIOS::SetActive(active);
}

void VibrationExt::Preset(HapticKind kind) {
  if (Haptics::Abilities().haptics) Haptics::Play(kind);
}

void VibrationExt::PresetLight() { PlayPredefined(EFFECT_CLICK); }
void VibrationExt::PresetMedium() { PlayPredefined(EFFECT_HEAVY_CLICK); }

}  // namespace LumoKit
