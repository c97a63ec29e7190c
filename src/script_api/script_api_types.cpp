/*
 * Describes to the scripts which native types and functions they can reach, and under which names.
 * RegisterScriptApiTypes is the way in: it hands the registry the registration functions of the
 * lower layers and of this directory's other parts, then runs three local functions for audio,
 * vibration and downloads. Those pair strings, the names that a script uses, with native functions
 * and fields. A native function can therefore be renamed without harm, while a changed string
 * breaks the scripts that use it.
 */
#include "script_api/script_api_types.h"

#include "animation/tween/tween_types.h"
#include "core/kit/kit_types.h"
#include "platform/motion/motion_types.h"
#include "platform/net/net_types.h"
#include "platform/reflect/describe.h"
#include "platform/scene/scene_object.h"
#include "platform/scene/world.h"
#include "platform/vendor/audio/audio_engine.h"
#include "platform/vendor/device_types.h"
#include "script_api/audio_ext.h"
#include "script_api/batch_downloader.h"
#include "script_api/vibration.h"

using namespace Engine;
using namespace LumoKit;
using Lua::VibrationAndroid;
using Lua::VibrationIOS;
using Match3::BatchDownloader;

namespace ScriptApi {
namespace {

// A Defaults call names no method, so its place in the chain is what ties it to one; keep it there
// when adding lines. PostEvent is described twice, with one and with two parameters. The lambdas
// fix each signature, because a bare function address carries no default arguments and does not
// choose between overloads.
void DescribeAudio(TypeRegistry& types) {
  types.StaticClass("LumoKit.AudioExt")
      .StaticProperty<&AudioExt::EmitterObject>("EmitterObject")
      .StaticProperty<&AudioExt::Valid>("Valid")
      .Static<&AudioExt::LoadInitBank>("LoadInitBank")
      .Defaults(true)
      .Static<&AudioExt::UnloadInitBank>("UnloadInitBank")
      .Static<&AudioExt::LoadBank>("LoadBank")
      .Defaults(false, false)
      .Static<&AudioExt::LoadBankAsync>("LoadBankAsync")
      .Static<&AudioExt::UnloadBank>("UnloadBank")
      .Static<&AudioExt::DoUnloadBanks>("DoUnloadBanks")
      .Static<&AudioExt::ReloadAllBanks>("ReloadAllBanks")
      .Static<&AudioExt::SetState>("SetState")
      .Static<&AudioExt::SetSwitch>("SetSwitch")
      .Static<[](AudioExt::Name event) { AudioExt::PostEvent(event); }>("PostEvent")
      .Static<[](AudioExt::Name event, AudioExt::Object object) { AudioExt::PostEvent(event, object); }>("PostEvent")
      .Static<&AudioExt::SetRTPCValue>("SetRTPCValue")
      .Static<&AudioExt::SetState_NoGC>("SetState_NoGC")
      .Static<&AudioExt::SetSwitch_NoGC>("SetSwitch_NoGC")
      .Static<&AudioExt::PostEvent_NoGC>("PostEvent_NoGC")
      .Static<&AudioExt::SetRTPCValue_NoGC>("SetRTPCValue_NoGC");
}

using Trial = VibrationExt::TrialValues;

// The member pointer is a template argument, so the two lambdas capture nothing and the unary plus
// can turn them into plain function pointers. Both look the struct up in the World on each access
// and keep no reference to it.
template <float Trial::* kValue>
void AddTrialValue(ClassBuilder<NoInstances>& type, std::string_view name) {
  type.StaticProperty<+[] { return World::Get<Trial>().*kValue; },
                      +[](float value) { World::Get<Trial>().*kValue = value; }>(name);
}

// Binds the kind at compile time, which gives each preset an address of its own and no parameters:
// PresetRigid is the instance for RigidImpact, and the script never has to pass a HapticKind.
template <HapticKind kKind>
void Preset() {
  VibrationExt::Preset(kKind);
}

// Gathers functions of VibrationAndroid, VibrationIOS and VibrationExt under one script class. The
// builder has a name because AddTrialValue takes it by reference before the chain goes on.
// PresetLight and PresetMedium are not instances of Preset, since they play predefined effects and
// not a HapticKind.
void DescribeVibration(TypeRegistry& types) {
  auto vibration = types.StaticClass("LumoKit.VibrationExt");
  AddTrialValue<&Trial::test_intensity>(vibration, "test_intensity");
  AddTrialValue<&Trial::test_intensity_light>(vibration, "test_intensity_light");
  AddTrialValue<&Trial::test_sharpness>(vibration, "test_sharpness");
  AddTrialValue<&Trial::test_duration>(vibration, "test_duration");
  vibration.Field<&VibrationExt::EFFECT_CLICK>("EFFECT_CLICK")
      .Field<&VibrationExt::EFFECT_DOUBLE_CLICK>("EFFECT_DOUBLE_CLICK")
      .Field<&VibrationExt::EFFECT_TICK>("EFFECT_TICK")
      .Field<&VibrationExt::EFFECT_HEAVY_CLICK>("EFFECT_HEAVY_CLICK")
      .Static<&VibrationAndroid::HasVibrator>("HasVibrator")
      .Static<&VibrationAndroid::HasPredefined>("HasPredefined")
      .Static<&VibrationAndroid::HasVibrateEffect>("HasVibrateEffect")
      .Static<&VibrationAndroid::Play>("Play")
      .Static<&VibrationAndroid::CreatePredefinedEffect>("CreatePredefinedEffect")
      .Static<&VibrationAndroid::CreateOneShot>("CreateOneShot")
      .Static<&VibrationIOS::CreateHapticEffect>("CreateHapticEffect")
      .Static<&VibrationIOS::Create>("Create")
      .Static<&VibrationIOS::Destroy>("Destroy")
      .Static<&VibrationExt::SetActive>("SetActive")
      .Static<&Preset<HapticKind::Selection>>("PresetSelection")
      .Static<&Preset<HapticKind::Success>>("PresetSuccess")
      .Static<&Preset<HapticKind::Warning>>("PresetWarning")
      .Static<&Preset<HapticKind::Failure>>("PresetFailure")
      .Static<&Preset<HapticKind::RigidImpact>>("PresetRigid")
      .Static<&Preset<HapticKind::SoftImpact>>("PresetSoft")
      .Static<&Preset<HapticKind::HeavyImpact>>("PresetHeavy")
      .Static<&VibrationExt::PresetLight>("PresetLight")
      .Static<&VibrationExt::PresetMedium>("PresetMedium");
}

void DescribeDownloads(TypeRegistry& types) {
  using Pair = BatchDownloader::UrlFilePair;
  types.Class<BatchDownloader>("Match3.BatchDownloader")
      .Constructor<BatchDownloader::Tasks>()
      .Static<&BatchDownloader::Download>("Download")
      .Method<&BatchDownloader::StartDownload>("StartDownload");
  // The factory fills the pair by position, so its two arguments have to keep the order of the
  // struct's members.
  types.Class<Pair>("Match3.BatchDownloader.UrlFilePair")
      .Factory<[](std::string url, std::string file) { return std::make_shared<Pair>(Pair{url, file}); }>()
      .Field<&Pair::Url>("Url")
      .Field<&Pair::SaveFile>("SaveFile");
}

}  // namespace

void RegisterScriptApiTypes(TypeRegistry& types) {
  for (const auto below : {RegisterKitTypes, RegisterNetTypes, RegisterMotionTypes, RegisterDeviceTypes})
    types.Include(below);
  types.Include(Match3::Animation::RegisterAnimationTweenTypes);
  types.Include(RegisterSetterTypes);
  types.Include(RegisterAnalyticsTypes);
  types.Include(RegisterAgentTypes);
  types.Include(RegisterProxyTypes);
  types.Include(RegisterComponentTypes);
  DescribeAudio(types);
  DescribeVibration(types);
  DescribeDownloads(types);
}

}  // namespace ScriptApi
