/*
 * Tells the type registry which scene components and debug classes the scripts can use, and under
 * which names. RegisterComponentTypes is the way in and runs one describer for each group of
 * types. A describer ties C++ members to name strings, and the strings are what scripts depend on:
 * a C++ member can be renamed freely, a string cannot without changing the scripts that use it.
 * Small lambdas and one free function adapt members whose overloads or parameters do not fit as
 * they are.
 */
#include "animation/tween/anim_remapper.h"
#include "platform/reflect/describe.h"
#include "platform/render/camera.h"
#include "platform/render/material.h"
#include "platform/render/sprite.h"
#include "platform/render/sprite_renderer.h"
#include "platform/ui/canvas.h"
#include "script_api/debug_helper.h"
#include "script_api/scene/animal_controll.h"
#include "script_api/scene/curve_tween.h"
#include "script_api/scene/debugging_cheat.h"
#include "script_api/scene/dynamic_resolution.h"
#include "script_api/scene/earth.h"
#include "script_api/scene/open_hyperlinks.h"
#include "script_api/scene/screen_adaptor.h"
#include "script_api/scene/test_anim_remapper.h"
#include "script_api/scene/ui_mesh_renderer.h"
#include "script_api/scene/ui_outline_ex.h"
#include "script_api/scene/video_preloader.h"
#include "script_api/script_api_types.h"

using namespace Engine;
using namespace Match3;

namespace ScriptApi {
namespace {

// Scripts name an enumeration by its class, and the type of a plain value as Lua does.
const Type& OptionType(const Value& type) {
  // An enumeration arrives as its type object and is unwrapped as it stands. Only strings go
  // through the search below.
  if (type.Kind() != ValueKind::String) return FromValue<const Type&>(type);
  // Pointers, because an initializer list cannot hold references. The match is exact and against
  // the registered names, so "integer" finds int32_t while "Integer" ends in the ArgumentError.
  for (const Type* plain : {&TypeOf<bool>(), &TypeOf<int32_t>(), &TypeOf<float>(), &TypeOf<std::string>()}) {
    if (plain->Name() == type.AsString()) return *plain;
  }
  throw ArgumentError("the type must be \"boolean\", \"integer\", \"number\", \"string\" or an enumeration");
}

// Stands in for the member function of the same name, because scripts hand over the type as a
// Value and the class wants a Type. The cheat is the first parameter so that this can be
// registered like a method.
void AddProperty(DebuggingCheat& cheat, const std::string& category, const std::string& field, int32_t sort_priority,
                 const Value& type, const std::optional<std::string>& display_name) {
  // The type is resolved before the call, so an unknown one throws before an option has been made
  // or replaced.
  cheat.AddProperty(category, field, sort_priority, OptionType(type), display_name);
}

void DescribeDebugging(TypeRegistry& types) {
  using Cheat = DebuggingCheat;
  // Scripts build this one themselves from a Lua table, hence the constructor. OnNotification has
  // two overloads, so its bare address would be ambiguous; each lambda settles on one, and both
  // share a name and differ in the number of arguments. The three Opt functions are static and can
  // be called while there is no instance, in which case they return the caller's fallback.
  types.Class<Cheat>("Match3.DebuggingCheat")
      .Constructor<std::shared_ptr<Table>>()
      .StaticProperty<&Cheat::Inst>("Inst")
      .Method<&Cheat::Dispose>("Dispose")
      .Method<&AddProperty>("AddProperty")
      .Method<&Cheat::AddNotify>("AddNotify")
      .Method<&Cheat::SetPropertyChanged>("SetPropertyChanged")
      .Method<&Cheat::OnValueChanged>("OnValueChanged")
      .Method<[](Cheat& cheat, const std::string& name) { cheat.OnNotification(name); }>("OnNotification")
      .Method<[](Cheat& cheat, const std::string& name, const Value& arg) { cheat.OnNotification(name, arg); }>(
          "OnNotification")
      .Method<&Cheat::Output>("Output")
      .Static<&Cheat::OptInt>("OptInt")
      .Static<&Cheat::OptBool>("OptBool")
      .Static<&Cheat::OptProp>("OptProp");
  // Has Component as its base and lists no constructor, unlike the cheat above.
  types.Class<DebugHelper, Component>("Match3.DebugHelper")
      .Field<&DebugHelper::msg>("msg")
      .Field<&DebugHelper::param1>("param1")
      .Field<&DebugHelper::param1Bak>("param1Bak")
      .Field<&DebugHelper::param2>("param2")
      .Field<&DebugHelper::param2Bak>("param2Bak")
      .Method<&DebugHelper::AddMsg>("AddMsg");
}

void DescribeScreen(TypeRegistry& types) {
  // Registered as a static class: scripts get functions to call and no object to hold.
  types.StaticClass("Match3.ScreenAdaptor")
      .Static<&ScreenAdaptor::AdaptCameraOrthographicSize>("AdaptCameraOrthographicSize")
      .Static<&ScreenAdaptor::AdaptCanvasSize>("AdaptCanvasSize")
      .Static<&ScreenAdaptor::AdaptBackgroundSpriteRenderer>("AdaptBackgroundSpriteRenderer")
      .Static<&ScreenAdaptor::GetBackgroundScale>("GetBackgroundScale");
  // A component by type, yet just static functions are published, so scripts steer it without a
  // reference to an instance.
  types.Class<DynamicResolution, Component>("Match3.DynamicResolution")
      .Static<&DynamicResolution::Enable>("Enable")
      .Static<&DynamicResolution::Disable>("Disable")
      .Static<&DynamicResolution::IsEnabled>("IsEnabled")
      .Static<&DynamicResolution::IsSupportedOnPlatform>("IsSupportedOnPlatform")
      .Static<&DynamicResolution::GetTargetFramerate>("GetTargetFramerate")
      .Static<&DynamicResolution::SetTargetFramerate>("SetTargetFramerate")
      .Static<&DynamicResolution::ResetScale>("ResetScale");
}

void DescribeVideo(TypeRegistry& types) {
  // Also used through static functions alone. Stop appears twice under one name, without an
  // argument and with a file, and each lambda picks the matching call. Keep both entries, or
  // scripts lose one of the two forms.
  types.Class<VideoPreloader, Component>("Match3.VideoPreloader")
      .Static<&VideoPreloader::Preload>("Preload")
      .Static<&VideoPreloader::PreloadLoop>("PreloadLoop")
      .Static<&VideoPreloader::PlayOn>("PlayOn")
      .Static<&VideoPreloader::PlayLoopOn>("PlayLoopOn")
      .Static<&VideoPreloader::PlayOnWithCallback>("PlayOnWithCallback")
      .Static<&VideoPreloader::PreloadSequence>("PreloadSequence")
      .Static<&VideoPreloader::PlaySequenceOn>("PlaySequenceOn")
      .Static<&VideoPreloader::StopSequence>("StopSequence")
      .Static<&VideoPreloader::PrepareForOverwrite>("PrepareForOverwrite")
      .Static<&VideoPreloader::Release>("Release")
      .Static<[] { VideoPreloader::Stop(); }>("Stop")
      .Static<[](const std::string& file) { VideoPreloader::Stop(file); }>("Stop");
}

void DescribeUi(TypeRegistry& types) {
  // The method is published as "_Refresh", with an underscore that the C++ name does not have.
  types.Class<UIOutlineEx, MeshEffect>("Match3.UIOutlineEx")
      .Field<&UIOutlineEx::OutlineColor>("OutlineColor")
      .Field<&UIOutlineEx::OutlineWidth>("OutlineWidth")
      .Method<&UIOutlineEx::Refresh>("_Refresh");
  // "_mesh" is a property and not a field, so that an assignment from a script goes through
  // SetMesh.
  types.Class<UIMeshRenderer, MaskableGraphic>("Match3.UIMeshRenderer")
      .Property<&UIMeshRenderer::Mesh, &UIMeshRenderer::SetMesh>("_mesh");
  // Requires records that the component depends on a RichText.
  types.Class<OpenHyperlinks, UiComponent>("Match3.OpenHyperlinks")
      .Requires<RichText>()
      .Field<&OpenHyperlinks::richText>("richText")
      .Field<&OpenHyperlinks::camera>("camera");
}

void DescribeSmallComponents(TypeRegistry& types) {
  // The leading underscores belong to the published names here, as they do in the C++ members.
  types.Class<Earth, Component>("Match3.Earth")
      .Field<&Earth::root>("root")
      .Field<&Earth::sprites>("sprites")
      .Field<&Earth::_spriteRenderers>("_spriteRenderers")
      .Field<&Earth::_template>("_template")
      .Method<&Earth::GenerateEarth>("GenerateEarth");
  // Publishes the public members; the cloned eyes, the measured scales and the key handling stay
  // private. When a written field takes effect depends on where it is read. extraEyesScale is read
  // in OnCreate and BabyScale in Start, so later changes to them do nothing. A new Age shows once
  // a key changes the age again, and SetGrowth changes the look at once without touching Age.
  // AnimationsCount and eyeShapeChangingSpeed are read afresh at each update.
  types.Class<AnimalControll, Component>("Match3.AnimalControll")
      .Field<&AnimalControll::Age>("Age")
      .Field<&AnimalControll::BabyScale>("BabyScale")
      .Field<&AnimalControll::AnimationsCount>("AnimationsCount")
      .Field<&AnimalControll::extraEyesScale>("extraEyesScale")
      .Field<&AnimalControll::eyeShapeChangingSpeed>("eyeShapeChangingSpeed")
      .Field<&AnimalControll::creatureTransform>("creatureTransform")
      .Field<&AnimalControll::creatureRenderer>("creatureRenderer")
      .Field<&AnimalControll::material>("material")
      .Field<&AnimalControll::Eye>("Eye")
      .Field<&AnimalControll::headBone>("headBone")
      .Field<&AnimalControll::youngLeftEye>("youngLeftEye")
      .Field<&AnimalControll::youngRightEye>("youngRightEye")
      .Field<&AnimalControll::oldLeftEye>("oldLeftEye")
      .Field<&AnimalControll::oldRightEye>("oldRightEye")
      .Field<&AnimalControll::creatureState>("creatureState")
      .Field<&AnimalControll::eyeShape>("eyeShape")
      .Field<&AnimalControll::Water>("Water")
      .Method<&AnimalControll::SetGrowth>("SetGrowth")
      .Method<&AnimalControll::SwitchEyeShape>("SwitchEyeShape")
      .Method<&AnimalControll::SwitchAnimation>("SwitchAnimation")
      .Method<&AnimalControll::FieldsFix>("FieldsFix");
  // The whole vector is published. It starts with four points, but the type does not hold it to
  // that length.
  types.Class<CurveTween, Component>("Match3.CurveTween").Field<&CurveTween::points>("points");
  // OnGroupClick takes the clicked object alone, so the lambda accepts the Arguments that follow
  // it and drops them.
  types.Class<TestAnimRemapper, Component>("Match3.TestAnimRemapper")
      .Field<&TestAnimRemapper::flyAnimRemap>("flyAnimRemap")
      .Field<&TestAnimRemapper::flyBegin>("flyBegin")
      .Field<&TestAnimRemapper::flyEnd>("flyEnd")
      .Method<[](TestAnimRemapper& test, SceneObject& clicked, Arguments) { test.OnGroupClick(clicked); }>(
          "OnGroupClick");
}

}  // namespace

// The describers are local to this source, so a new one has no effect until it is called from
// here.
void RegisterComponentTypes(TypeRegistry& types) {
  DescribeDebugging(types);
  DescribeScreen(types);
  DescribeVideo(types);
  DescribeUi(types);
  DescribeSmallComponents(types);
}

}  // namespace ScriptApi
