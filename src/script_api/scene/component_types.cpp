#include "platform/reflect/describe.h"
#include "platform/render/camera.h"
#include "platform/render/sprite_renderer.h"
#include "platform/ui/canvas.h"
#include "script_api/debug_helper.h"
#include "script_api/scene/debugging_cheat.h"
#include "script_api/scene/dynamic_resolution.h"
#include "script_api/scene/screen_adaptor.h"
#include "script_api/script_api_types.h"

using namespace Engine;
using namespace Match3;

namespace ScriptApi {
namespace {

// Scripts name an enumeration by its class, and the type of a plain value as Lua does.
const Type& OptionType(const Value& type) {
  if (type.Kind() != ValueKind::String) return FromValue<const Type&>(type);
  for (const Type* plain : {&TypeOf<bool>(), &TypeOf<int32_t>(), &TypeOf<float>(), &TypeOf<std::string>()}) {
    if (plain->Name() == type.AsString()) return *plain;
  }
  throw ArgumentError("the type must be \"boolean\", \"integer\", \"number\", \"string\" or an enumeration");
}

void AddProperty(DebuggingCheat& cheat, const std::string& category, const std::string& field, int32_t sort_priority,
                 const Value& type, const std::optional<std::string>& display_name) {
  cheat.AddProperty(category, field, sort_priority, OptionType(type), display_name);
}

void DescribeDebugging(TypeRegistry& types) {
  using Cheat = DebuggingCheat;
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
  types.Class<DebugHelper, Component>("Match3.DebugHelper")
      .Field<&DebugHelper::msg>("msg")
      .Field<&DebugHelper::param1>("param1")
      .Field<&DebugHelper::param1Bak>("param1Bak")
      .Field<&DebugHelper::param2>("param2")
      .Field<&DebugHelper::param2Bak>("param2Bak")
      .Method<&DebugHelper::AddMsg>("AddMsg");
}

void DescribeScreen(TypeRegistry& types) {
  types.StaticClass("Match3.ScreenAdaptor")
      .Static<&ScreenAdaptor::AdaptCameraOrthographicSize>("AdaptCameraOrthographicSize")
      .Static<&ScreenAdaptor::AdaptCanvasSize>("AdaptCanvasSize")
      .Static<&ScreenAdaptor::AdaptBackgroundSpriteRenderer>("AdaptBackgroundSpriteRenderer")
      .Static<&ScreenAdaptor::GetBackgroundScale>("GetBackgroundScale");
  types.Class<DynamicResolution, Component>("Match3.DynamicResolution")
      .Static<&DynamicResolution::Enable>("Enable")
      .Static<&DynamicResolution::Disable>("Disable")
      .Static<&DynamicResolution::IsEnabled>("IsEnabled")
      .Static<&DynamicResolution::IsSupportedOnPlatform>("IsSupportedOnPlatform")
      .Static<&DynamicResolution::GetTargetFramerate>("GetTargetFramerate")
      .Static<&DynamicResolution::SetTargetFramerate>("SetTargetFramerate")
      .Static<&DynamicResolution::ResetScale>("ResetScale");
}

}  // namespace

void RegisterComponentTypes(TypeRegistry& types) {
  DescribeDebugging(types);
  DescribeScreen(types);
}

}  // namespace ScriptApi
