/*
 * Publishes the host to the scripts as one reflected class, "LumoKit.Bridge". RegisterBridgeTypes
 * opens a builder and passes it by reference through six describing functions, each of which
 * chains its group of static functions and properties onto the same class. An entry names an
 * existing function where its signature suits the scripts, and otherwise a small lambda that fills
 * in defaults, finds a singleton or tests the platform. Those lambdas capture nothing and look
 * things up when they run, so no state is kept here. The quoted names are what the scripts see,
 * apart from the C++ names behind them.
 */
#include "app/bridge.h"
#include "app/game_entry.h"
#include "app/registration.h"
#include "app/soft_restart/native_cleanup.h"
#include "app/soft_restart/soft_restart_manager.h"
#include "core/kit/settings/scene_entry_values.h"
#include "core/kit/utilities/optimize_lua_gc.h"
#include "core/lua/bridges/gesture_bridge.h"
#include "core/lua/bridges/mono_bridge.h"
#include "core/lua/bridges/physic2d_bridge.h"
#include "core/lua/event_system_ext.h"
#include "core/lua/lua_notifications.h"
#include "editor/model/le_path_utility.h"
#include "editor/shell/level_editor.h"
#include "platform/base/clock.h"
#include "platform/base/device.h"
#include "platform/base/language.h"
#include "platform/input/input.h"
#include "platform/input/touch_screen.h"
#include "platform/reflect/describe.h"
#include "platform/render/camera.h"
#include "platform/ui/layout/layout_rebuilder.h"
#include "platform/ui/rect_transform.h"
#include "platform/vendor/crash/crash_log.h"
#include "script_api/scene/debugging_cheat.h"
#include "services/sdk/kq_analytics.h"
#include "services/sdk/kq_push.h"
#include "services/sdk/kq_sdk.h"
#include "services/sdk/kq_sdk_utils.h"
#include "services/sdk/kq_settings.h"
#include "services/support.h"

namespace Match3 {
namespace {

using namespace Engine;
using namespace LumoKit;
using namespace LumoKit::Bridges;
using namespace brisvanegame;
using Builder = ClassBuilder<Bridge>;

// Asked inside the lambdas, so the platform is tested when a script calls, and the same names are
// registered on every platform.
bool Is(RuntimePlatform platform) { return Device::Platform() == platform; }

// Wraps TypeOf in a plain function, because StaticProperty takes a function as its template
// argument. Each T makes a function of its own.
template <class T>
const Type* TypeObject() {
  return &TypeOf<T>();
}

// For what only an iPhone can do.
void Ignore(const Value& /*argument*/) {}

// The scene entries are lambdas over SceneEntryValues::Get() and not values copied at
// registration, so a script that reads GameCamera gets the camera held there at that moment.
void DescribePlacesAndFacts(Builder& bridge) {
  bridge.StaticProperty<&Bridge::TemporaryRoot>("TemporaryRoot")
      .StaticProperty<&Bridge::HotPatchRoot>("HotPatchRoot")
      .StaticProperty<&Bridge::WritableRoot>("WritableRoot")
      .StaticProperty<&Match3Editor::LEPathUtility::GetEditorRootPath>("LevelEditRoot")
      .StaticProperty<&Bridge::ArchiveDirectory>("ArchiveDirectory")
      .StaticProperty<&Bridge::CacheDirectory>("CacheDirectory")
      .Static<&Bridge::JoinPaths>("JoinPaths")
      .Static<[](std::string first, Arguments more) {
        // The second form of JoinPaths takes separate strings instead of a list: ("a", "b", "c")
        // becomes {"a", "b", "c"} and goes through the same joining. The first part is a parameter
        // of its own, so the list is never empty.
        std::vector<std::string> paths{std::move(first)};
        for (const Value& part : more.ToVector()) paths.emplace_back(part.AsString());
        return Bridge::JoinPaths(paths);
      }>("JoinPaths")
      .Static<&Bridge::JoinWritePath>("JoinWritePath")
      .StaticProperty<&TypeObject<bool>>("BooleanType")
      .StaticProperty<&TypeObject<int32_t>>("IntType")
      .StaticProperty<&TypeObject<float>>("FloatType")
      .StaticProperty<&TypeObject<std::string>>("StringType")
      .StaticProperty<&TypeObject<Value>>("ObjectType")
      .StaticProperty<&DeviceCountry>("Country")
      .StaticProperty<&KQSettings::Environment>("SDKProductionEnvironment")
      .StaticProperty<&SystemLanguage>("SystemLanguage")
      .StaticProperty<[] { return SceneEntryValues::Get().GameCamera; }>("GameCamera")
      .StaticProperty<[] { return SceneEntryValues::Get().SceneCamera; }>("SceneCamera")
      .StaticProperty<[] { return SceneEntryValues::Get().HasError(); }>("SceneEntryHasError")
      .StaticProperty<[] { return SceneEntryValues::Get().LastError; }>("SceneEntryLastError")
      .Static<[] { SceneEntryValues::Get().ClearLastError(); }>("ClearSceneEntryLastError")
      .StaticProperty<&GameEntry::AudioSceneObject>("AudioGameObject")
      .Static<[](const Value& context) { return Deref(context.GetType(), "the object").Name(); }>("GetTypeFullName")
      .Static<&Clock::RealSeconds>("GetAppMonotonicSeconds")
      .Static<&Bridge::GetBootMonotonicSeconds>("GetBootMonotonicSeconds")
      .Static<&Bridge::TruncateString>("TruncateString");
}

// TouchDown and TouchUp do not share a source: the first asks EventSystemExt and the second
// Bridge, so a change to one does not reach the other. The names bound to Ignore take one argument
// and do nothing, which lets a script call them without testing the platform itself.
void DescribeInputAndScreen(Builder& bridge) {
  bridge.StaticProperty<&EventSystemExt::TouchDown>("TouchDown")
      .StaticProperty<&Bridge::TouchUp>("TouchUp")
      .Static<&EventSystemExt::IsTouchOnObjectOrItsChildren>("IsTouchOnObjectOrItsChildren")
      .Static<&Bridge::Overlaps>("Overlaps")
      .Static<&Bridge::ScreenPointToLocalPointInRectangle>("ScreenPointToLocalPointInRectangle")
      .Static<&Bridge::ScreenPointToWorldPointInRectangle>("ScreenPointToWorldPointInRectangle")
      .Static<&LayoutRebuilder::ForceRebuildLayoutImmediate>("ForceRebuildLayoutImmediate")
      .Static<&Bridge::HideCanvas>("HideCanvas")
      .Static<&Bridge::ShowCanvas>("ShowCanvas")
      .Static<&Gestures::SetUICompatibility>("SetUICompatibility")
      .Static<&Gestures::UICompatibility>("GetUIComptability")
      .Static<&Gestures::SetEnableTwist>("SetEnableTwist")
      .Static<&Gestures::SetEnable2FingersGesture>("SetEnable2FingersGesture")
      .Static<&Input::SetMultiTouchEnabled>("SetMultiTouchEnabled")
      .Static<[](const Gesture& gesture) { return gesture.TouchCount; }>("GetTouchCount")
      .Static<&GameEntry::HideLaunchLoading>("CloseLaunchLoading")
      .Static<&Ignore>("DelayCloseLaunchLoading")
      .Static<&Clipboard::SetText>("CopyToClipboard")
      .StaticProperty<&TouchScreen::HasKeyboard>("Keyboard_isSupported")
      // Text is always edited in the game's own field, so a keyboard never shows one of its own.
      .StaticProperty<&TouchScreen::HasKeyboard>("Keyboard_isInPlaceEditingAllowed")
      .StaticProperty<&TouchScreen::HasKeyboard>("Keyboard_hideInput")
      .StaticProperty<&TouchScreen::IsKeyboardVisible>("Keyboard_visible")
      .StaticProperty<&Bridge::Keyboard_area>("Keyboard_area")
      .StaticProperty<&Bridge::Keyboard_height>("Keyboard_height")
      .Static<&Ignore>("EnableScreenMoveUpWhenKeyboardShow")
      .Static<&Ignore>("Native_SetAlternateIconName");
}

// DebuggingCheat is the one entry here with a setter as well as a getter; HasDebuggingCheat tests
// the same pointer, so it turns false once that is null. NotifyToLua accepts a missing list and
// passes on an empty one. DetachPhysic2d takes a table as second argument but finds what to detach
// by the object alone.
void DescribeScriptLinks(Builder& bridge) {
  using OptionalList = std::optional<std::vector<Value>>;
  bridge.Static<&LuaNotifications::SetNotifyToLua>("SetNotifyToLua")
      .Static<&LuaNotifications::ClearNotifyToLua>("ClearNotifyToLua")
      .StaticProperty<&LuaNotifications::HasNotifyToLua>("HasNotifyToLua")
      .Static<[](OptionalList args) { LuaNotifications::NotifyToLua(args.value_or(std::vector<Value>())); }>(
          "NotifyToLua")
      .Static<&Bridge::ClearLuaReferences>("ClearLuaReferences")
      .StaticProperty<&Bridge::DebuggingCheat, &Bridge::SetDebuggingCheat>("DebuggingCheat")
      .Static<&Bridge::SetupDebuggingCheat>("SetupDebuggingCheat")
      .StaticProperty<[] { return Bridge::DebuggingCheat() != nullptr; }>("HasDebuggingCheat")
      .Static<&MonoBridge::Attach>("AttachMono")
      .Static<&GestureBridge::Attach>("AttachGesture")
      .Static<&Physic2dBridge::Attach>("AttachPhysic2d")
      .Static<[](SceneObject& object, const Value& /*table*/) { Physic2dBridge::Detach(object); }>("DetachPhysic2d")
      .Static<&SoftRestartManager::RequestFromLua>("RequestSoftRestart")
      .Static<&CollectLuaCallbackReferences>("GCCollect")
      .Static<&Bridge::IsDelayedQuitEnabled>("IsDelayedQuitEnabled")
      .Static<&Bridge::QuitApplication>("QuitApplication");
}

// TraceEvent and TraceEventByIndex turn missing texts into empty ones before they call Support.
// The other entries hand their SdkText on unchanged, so there a missing text reaches the SDK as
// missing.
void DescribeTracing(Builder& bridge) {
  // One lambda serves both TraceAdjustByIndex and AdjustTraceEvent, which keeps the two names
  // alike. It captures nothing and is constexpr, as a template argument must be.
  constexpr auto kAdjustByIndex = [](int32_t index) {
    KQAdjust::Instance().trackEvent(OptimizeLuaGC::GetString(index));
  };
  bridge
      .Static<[](SdkText name, SdkText json) { Supports::Support::TraceEvent(name.value_or(""), json.value_or("")); }>(
          "TraceEvent")
      .Static<[](int32_t index, SdkText json) {
        // The index stands for the event's name, looked up through OptimizeLuaGC, so the script
        // passes a number instead of a string. An index without a text still sends an event, under
        // an empty name.
        Supports::Support::TraceEvent(OptimizeLuaGC::GetString(index).value_or(""), json.value_or(""));
      }>("TraceEventByIndex")
      .Static<[](SdkText json) { KQThinkingGame::Instance().UserSet(KQUserTraceType::USER_SET, json); }>("TraceUserSet")
      .Static<[](SdkText server_id, SdkText user_id, SdkText user_name, SdkText level, SdkText vip_level,
                 bool is_paid_user) {
        KQSdk::Instance().LogUserInfoUpdate(server_id, user_id, user_name, level, vip_level, is_paid_user);
      }>("TraceUserInfoUpdate")
      .Static<[](SdkText token) { KQAdjust::Instance().trackEvent(token); }>("TraceAdjust")
      .Static<kAdjustByIndex>("TraceAdjustByIndex")
      .Static<kAdjustByIndex>("AdjustTraceEvent")
      .Static<&CrashLog::Add>("CrashReportLog")
      .Static<&CrashLog::SetUserId>("SetCrashReportUserId");
}

// Calls that suit one platform test it first and are harmlessly skipped elsewhere: those without a
// result do nothing, those with one return false. ShowNotificationSettings and
// IsNotificationStatus have no such test and reach KQPush on every platform.
void DescribePhone(Builder& bridge) {
  bridge
      .Static<[] {
        if (Is(RuntimePlatform::IPhonePlayer)) KQPush::Instance().GetAppNotificationAuthorizationStatus();
      }>("GetAppNotificationAuthorizationStatus")
      .Static<[] {
        if (Is(RuntimePlatform::IPhonePlayer)) KQPush::Instance().RequestInAppNotificationAuthorization();
      }>("RequestInAppNotificationAuthorization")
      .Static<[] { KQPush::Instance().ShowNotificationSettings(); }>("ShowNotificationSettings")
      .Static<[] { return KQPush::Instance().IsNotificationStatus(); }>("IsNotificationStatus")
      .Static<[](SdkText permission) {
        // The platform is tested first, and && stops there, so KQSdkUtils is not touched off
        // Android. On an iPhone the answer is false for every permission, which a script cannot
        // tell from a refusal.
        return Is(RuntimePlatform::Android) && KQSdkUtils::Instance().CheckSelfPermission(permission);
      }>("CheckSelfPermission")
      .Static<[](SdkText permission) {
        if (Is(RuntimePlatform::Android)) KQSdkUtils::Instance().RequestPermissions(permission);
      }>("RequestPermissions")
      .Static<[](SdkText permission) {
        return Is(RuntimePlatform::Android) && KQSdkUtils::Instance().ShouldShowRequestPermissionRationale(permission);
      }>("ShouldShowRequestPermissionRationale")
      .StaticProperty<&Bridge::AndroidActivityName, &Bridge::SetAndroidActivityName>("AndroidActivityName")
      .Static<&Bridge::AndroidCallStatic>("AndroidCallStatic")
      .Static<[](SdkText faq_id) {
        // The activity name is read at each call, so a name that a script has set through
        // AndroidActivityName counts from the next call on.
        Bridge::AndroidCallStatic(Bridge::AndroidActivityName(), "Helpshift_ShowSingleFAQ", ToValues(faq_id));
      }>("Helpshift_ShowSingleFAQ")
      .Static<[](SdkText title, SdkText message, SdkText ok, SdkText terms, SdkText terms_url, SdkText privacy,
                 SdkText privacy_url, SdkText callback_event) {
        // The texts travel as a plain list, and only their position tells them apart. The eight
        // values must stay in the order of the parameters, from the title to the callback event.
        return Bridge::ShowPrivacyDialog(
            ToValues(title, message, ok, terms, terms_url, privacy, privacy_url, callback_event));
      }>("ShowPrivacyDialog")
      .Static<[] { Bridge::AndroidCallStatic(Bridge::AndroidActivityName(), "Quit", {}); }>("ExitApplication");
}

void DescribeEditorHooks(Builder& bridge) {
  using Match3Editor::LevelEditor;
  // The lambda fixes what a script passes to a single level id; the other two hooks are bound as
  // they are.
  bridge.Static<[](int32_t level_id) { LevelEditor::OnTestLevel(level_id); }>("OnTestLevel")
      .Static<&LevelEditor::OnTestLevel_Recover>("OnTestLevel_Recover")
      .Static<&LevelEditor::OnReturnEditor>("OnReturnEditor");
}

}  // namespace

// The only way into the describing functions, which are local to this file. A new group must be
// called here too, or its names never reach the scripts.
void RegisterBridgeTypes(TypeRegistry& types) {
  Builder bridge = types.Class<Bridge>("LumoKit.Bridge");
  DescribePlacesAndFacts(bridge);
  DescribeInputAndScreen(bridge);
  DescribeScriptLinks(bridge);
  DescribeTracing(bridge);
  DescribePhone(bridge);
  DescribeEditorHooks(bridge);
}

}  // namespace Match3
