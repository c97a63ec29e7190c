/*
 * Describes the services to scripts: the support hub, the startup flow, the SDK proxy, chat,
 * consent, push and the platform configuration. RegisterServicesTypes is the way in; it includes
 * the types of the kit, the chat and the SDK, then runs one function for each area, and these all
 * add to the same registry. The entries bind to the C++ members themselves, except where a small
 * function or lambda stands between to give scripts a simpler form, such as an error as text or a
 * list as a vector.
 */
#include "services/services_types.h"

#include "core/kit/kit_types.h"
#include "platform/reflect/describe.h"
#include "platform/vendor/chat/chat_types.h"
#include "services/models/push_model.h"
#include "services/models/rtconf_model.h"
#include "services/models/ump_model.h"
#include "services/sdk/sdk_types.h"
#include "services/startup/init_flow.h"
#include "services/startup_remote_gate_operation.h"
#include "services/support.h"

namespace Supports {

using namespace Engine;
using brisvanegame::SdkText;

namespace {

// A script has no C++ exception to hand over, so it gives the error as text, which is wrapped in
// an Error here. Only presence counts: without a text the diagnostic gets a null exception
// pointer, while an empty text still makes an Error.
void ReportFromScript(std::string_view stage, std::string_view detail, const SdkText& error) {
  Support::ReportDiagnostic(stage, detail, error ? std::make_exception_ptr(Error(*error)) : nullptr);
}

// Builds a new vector at each call, so whoever receives the list can change it without touching
// the model's own collection.
std::vector<std::string> UnionCountries() {
  return {UMPModel::EuropeanUnionCountries.begin(), UMPModel::EuropeanUnionCountries.end()};
}

// Copies the proxy's message types in the same way. Scripts see the result as RtmProxy.MTypes.
std::vector<int32_t> QueriedMessageTypes() { return {RtmProxy::MTypes.begin(), RtmProxy::MTypes.end()}; }

// Static entries are called on the type itself, while Method and Property entries need an object,
// which scripts get from the static property Inst.
void DescribeHub(TypeRegistry& types) {
  // Registered under Match3, its own namespace, while the classes of this file go under Supports.
  types.Enum<Match3::SoftRestartReason>("Match3.SoftRestartReason");
  // Defaults applies to the entry just before it, so it must stay directly after TraceEvent. A
  // script may leave out the last two arguments of TraceEvent, and they are then empty texts.
  // ReportDiagnostic is bound to ReportFromScript and not to Support's own function, which takes
  // an exception pointer.
  types.Class<Support>("Supports.Support")
      .Field<&Support::M3LoginSessionStoreKey>("M3LoginSessionStoreKey")
      .StaticProperty<&Support::Inst>("Inst")
      .Static<&Support::Initialize>("Initialize")
      .Static<&Support::Destroy>("Destroy")
      .Static<&Support::Notify>("Notify")
      .Static<&ReportFromScript>("ReportDiagnostic")
      .Static<&Support::IsNetworkOk>("IsNetworkOk")
      .Static<&Support::TraceEvent>("TraceEvent")
      .Defaults("", "")
      .Static<&Support::SetUMPCheckCallback>("SetUMPCheckCallback")
      .Method<&Support::Reset>("Reset")
      .Method<&Support::ResetForSoftRestart>("ResetForSoftRestart")
      .Property<&Support::SdkProxy>("SdkProxy")
      .Property<&Support::RtmProxy>("RtmProxy")
      .Property<&Support::InitFlow>("InitFlow")
      .Property<&Support::UMP>("UMP")
      .Property<&Support::Push>("Push")
      .Property<&Support::Rtconf>("Rtconf")
      .Property<&Support::SdkSession>("SdkSession")
      .Property<&Support::LoginData>("LoginData")
      .Property<&Support::TokenData>("TokenData");
}

// Describes the flow and the operations of the startup. OperationBase is named as the base of each
// operation, so only the members that an operation adds are listed here.
void DescribeFlow(TypeRegistry& types) {
  // The session, login data and token data can be read here and on Support as well. They have no
  // setter, so scripts can look at the results of the flow but not replace them.
  types.Class<InitFlow>("Supports.InitFlow")
      .Method<&InitFlow::InitializeAsync>("InitializeAsync")
      .Method<&InitFlow::InitializeSdkAsync>("InitializeSdkAsync")
      .Method<&InitFlow::InitializeRtmAsync>("InitializeRtmAsync")
      .Method<&InitFlow::TriggerBegin>("TriggerBegin")
      .Method<&InitFlow::TriggerErase>("TriggerErase")
      .Method<&InitFlow::Reset>("Reset")
      .Method<&InitFlow::CancelRuntimeOperationsButKeepSdkLogin>("CancelRuntimeOperationsButKeepSdkLogin")
      .Property<&InitFlow::SdkSession>("SdkSession")
      .Property<&InitFlow::LoginData>("LoginData")
      .Property<&InitFlow::TokenData>("TokenData");
  // Adds no members of its own: to a script it is an operation like any other, known by this name.
  types.Class<InitializeSupportOperation, OperationBase>("Supports.InitializeSupportOperation");
  types.Class<InitializeSdkOperation, OperationBase>("Supports.InitializeSdkOperation")
      .Property<&InitializeSdkOperation::TovikSession>("TovikSession")
      .Property<&InitializeSdkOperation::LoginData>("LoginData");
  // SetSession is the one entry of this operation that takes something in; the token data and the
  // client are read from it.
  types.Class<InitializeRtmOperation, OperationBase>("Supports.InitializeRtmOperation")
      .Property<&InitializeRtmOperation::TokenData>("TokenData")
      .Property<&InitializeRtmOperation::Client>("Client")
      .Method<&InitializeRtmOperation::SetSession>("SetSession");
  // Has a constructor, unlike the three operations above, so a script can create this one itself.
  types.Class<StartupRemoteGateOperation, OperationBase>("Supports.StartupRemoteGateOperation").Constructor<>();
}

// An operation with Constructor<> can be created by a script. The others, such as the logins, have
// none described, so a script can only use those it is given.
void DescribeSdkOperations(TypeRegistry& types) {
  // Can be made from a text or through the static TryParse. Its members are bound as fields, not
  // as properties with a getter.
  types.Class<M3LoginData>("Supports.M3LoginData")
      .Constructor<std::string_view>()
      .Static<&M3LoginData::TryParse>("TryParse")
      .Field<&M3LoginData::Openid>("Openid")
      .Field<&M3LoginData::Uid>("Uid")
      .Field<&M3LoginData::TimeStamp>("TimeStamp")
      .Field<&M3LoginData::Session>("Session")
      .Field<&M3LoginData::Iq>("Iq");
  types.Class<GameLoginOperation, OperationBase>("Supports.GameLoginOperation")
      .Property<&GameLoginOperation::LoginData>("LoginData");
  types.Class<TovikInitOperation, OperationBase>("Supports.TovikInitOperation").Constructor<>();
  // The session is a property with a getter only, so a script can read the result but cannot put
  // another in its place.
  types.Class<TovikLoginOperation, OperationBase>("Supports.TovikLoginOperation")
      .Property<&TovikLoginOperation::Session>("Session");
  types.Class<TovikLogoutOperation, OperationBase>("Supports.TovikLogoutOperation");
  types.Class<TovikBindOperation, OperationBase>("Supports.TovikBindOperation")
      .Property<&TovikBindOperation::AccountType>("AccountType")
      .Property<&TovikBindOperation::Session>("Session");
  types.Class<RequestIdfaTrackingOperation, OperationBase>("Supports.RequestIdfaTrackingOperation").Constructor<>();
  types.Class<RequestNotificationOperation, OperationBase>("Supports.RequestNotificationOperation").Constructor<>();
  // The only one of the three operations created with no arguments here that also gives a result
  // to read, the UnreadCount.
  types.Class<HelpshiftUnreadOperation, OperationBase>("Supports.HelpshiftUnreadOperation")
      .Constructor<>()
      .Property<&HelpshiftUnreadOperation::UnreadCount>("UnreadCount");
}

void DescribeSdkProxy(TypeRegistry& types) {
  // With ISdkDelegate as its base, the proxy can be passed where a script sets a facade's
  // delegate: it is no table, so ToDelegate converts it to a delegate object. The members come in
  // families, but not each family is complete. KQLogin has Async, Erase, Ok and Failure; KQBind
  // has no Failure, and KQLogout has only Async. UMPCheckCompleted is bound as a field, the others
  // as methods or as properties with a getter only.
  types.Class<KQSdkProxy, brisvanegame::ISdkDelegate>("Supports.KQSdkProxy")
      .Method<&KQSdkProxy::RegisterCallbacks>("RegisterCallbacks")
      .Method<&KQSdkProxy::UnregisterCallbacks>("UnregisterCallbacks")
      .Method<&KQSdkProxy::Notify>("Notify")
      .Method<&KQSdkProxy::TraceEvent>("TraceEvent")
      .Method<&KQSdkProxy::InstallAsync>("InstallAsync")
      .Method<&KQSdkProxy::InstallErase>("InstallErase")
      .Method<&KQSdkProxy::UMPCheckAsync>("UMPCheckAsync")
      .Method<&KQSdkProxy::UMPDisplayFormAsync>("UMPDisplayFormAsync")
      .Method<&KQSdkProxy::KQLoginAsync>("KQLoginAsync")
      .Method<&KQSdkProxy::KQLoginErase>("KQLoginErase")
      .Method<&KQSdkProxy::KQLogoutAsync>("KQLogoutAsync")
      .Method<&KQSdkProxy::KQBindAsync>("KQBindAsync")
      .Method<&KQSdkProxy::KQBindErase>("KQBindErase")
      .Method<&KQSdkProxy::M3LoginAsync>("M3LoginAsync")
      .Method<&KQSdkProxy::M3LoginErase>("M3LoginErase")
      .Method<&KQSdkProxy::SmartHelpUnreadAsync>("SmartHelpUnreadAsync")
      .Method<&KQSdkProxy::SmartHelpUnreadErase>("SmartHelpUnreadErase")
      .Method<&KQSdkProxy::HelpshiftUnreadAsync>("HelpshiftUnreadAsync")
      .Method<&KQSdkProxy::HelpshiftUnreadErase>("HelpshiftUnreadErase")
      .Method<&KQSdkProxy::SmartHelpShowConversation>("SmartHelpShowConversation")
      .Method<&KQSdkProxy::SmartHelpShowFAQs>("SmartHelpShowFAQs")
      .Method<&KQSdkProxy::SmartHelpSetCustomTags>("SmartHelpSetCustomTags")
      .Property<&KQSdkProxy::DistinctId>("DistinctId")
      .Property<&KQSdkProxy::InstallOk>("InstallOk")
      .Property<&KQSdkProxy::InstallFailure>("InstallFailure")
      .Property<&KQSdkProxy::KQLoginOk>("KQLoginOk")
      .Property<&KQSdkProxy::KQLoginFailure>("KQLoginFailure")
      .Property<&KQSdkProxy::KQBindOk>("KQBindOk")
      .Property<&KQSdkProxy::M3LoginOk>("M3LoginOk")
      .Property<&KQSdkProxy::M3LoginFailure>("M3LoginFailure")
      .Property<&KQSdkProxy::HelpshiftUnreadOk>("HelpshiftUnreadOk")
      .Property<&KQSdkProxy::HelpshiftUnreadCount>("HelpshiftUnreadCount")
      .Property<&KQSdkProxy::SmartHelpUnreadOk>("SmartHelpUnreadOk")
      .Property<&KQSdkProxy::SmartHelpUnreadCount>("SmartHelpUnreadCount")
      .Property<&KQSdkProxy::LoginSession>("LoginSession")
      .Property<&KQSdkProxy::BindSession>("BindSession")
      .Property<&KQSdkProxy::M3LoginData>("M3LoginData")
      .Field<&KQSdkProxy::UMPCheckCompleted>("UMPCheckCompleted");
}

// Describes the chat token, the operations that fetch it and log in, and the proxy that scripts
// use to send and fetch messages.
void DescribeChat(TypeRegistry& types) {
  // Like M3LoginData, this is made from a text or through TryParse, and its parts are bound as
  // fields.
  types.Class<M3TokenData>("Supports.M3TokenData")
      .Constructor<std::string_view>()
      .Static<&M3TokenData::TryParse>("TryParse")
      .Field<&M3TokenData::Id>("Id")
      .Field<&M3TokenData::Token>("Token")
      .Field<&M3TokenData::IsProfanity>("IsProfanity")
      .Field<&M3TokenData::Content>("Content")
      .Field<&M3TokenData::Profanity>("Profanity");
  types.Class<RtmTokenOperation, OperationBase>("Supports.RtmTokenOperation")
      .Property<&RtmTokenOperation::TokenData>("TokenData");
  // The outcome is spread over four properties, so a script that finds no client can look at
  // ResultAuth and ResultError as well.
  types.Class<RtmLoginOperation, OperationBase>("Supports.RtmLoginOperation")
      .Property<&RtmLoginOperation::Client>("Client")
      .Property<&RtmLoginOperation::ResultUid>("ResultUid")
      .Property<&RtmLoginOperation::ResultAuth>("ResultAuth")
      .Property<&RtmLoginOperation::ResultError>("ResultError");
  // SendGroupMessage and SendMessage are each followed by their own Defaults, so a script may
  // leave out the last argument and an empty text is sent for it. SendGroupChat has none and needs
  // all its arguments. MTypes goes through QueriedMessageTypes to become a vector. Close and
  // Shutdown go through lambdas because the C++ calls take no argument, while the optional one
  // lets scripts give it or leave it out.
  types.Class<RtmProxy>("Supports.RtmProxy")
      .StaticProperty<&RtmProxy::K_END_POINT>("K_END_POINT")
      .StaticProperty<&RtmProxy::K_PROJECT_ID>("K_PROJECT_ID")
      .StaticProperty<&QueriedMessageTypes>("MTypes")
      .Property<&RtmProxy::LoginOk>("LoginOk")
      .Property<&RtmProxy::LoginUserId>("LoginUserId")
      .Property<&RtmProxy::LoginError>("LoginError")
      .Property<&RtmProxy::ClientOk>("ClientOk")
      .Property<&RtmProxy::Client>("Client")
      .Field<&RtmProxy::ConnectionLost>("ConnectionLost")
      .Method<&RtmProxy::TokenAsync>("TokenAsync")
      .Method<&RtmProxy::TokenErase>("TokenErase")
      .Method<&RtmProxy::LoginAsync>("LoginAsync")
      .Method<&RtmProxy::LoginErase>("LoginErase")
      .Method<&RtmProxy::Reset>("Reset")
      .Method<&RtmProxy::Destroy>("Destroy")
      // Scripts may say whether to wait for a connection under way, which makes no difference.
      .Method<[](RtmProxy& proxy, std::optional<bool> /*wait_connecting_cancelled*/) { proxy.Close(); }>("Close")
      .Method<[](RtmProxy& proxy, std::optional<bool> /*wait_connecting_cancelled*/) { proxy.Shutdown(); }>("Shutdown")
      .Method<&RtmProxy::SendGroupChat>("SendGroupChat")
      .Method<&RtmProxy::SendGroupMessage>("SendGroupMessage")
      .Defaults("")
      .Method<&RtmProxy::SendMessage>("SendMessage")
      .Defaults("")
      .Method<&RtmProxy::FetchGroupChats>("FetchGroupChats")
      .Method<&RtmProxy::FetchGroupUnread>("FetchGroupUnread")
      .Method<&RtmProxy::FetchGroupOnlineCount>("FetchGroupOnlineCount");
}

// Describes the consent model with its form operation, then the push model.
void DescribeConsentAndPush(TypeRegistry& types) {
  // HasBeenDisplayed names a getter and a setter, so scripts can change it through
  // SetHasBeenDisplayed. Enable and ShouldWaitUMPDisplay name only a getter and are read-only. The
  // list of countries is a fresh copy at each read.
  types.Class<UMPModel>("Supports.UMPModel")
      .StaticProperty<&UnionCountries>("EuropeanUnionCountries")
      .Property<&UMPModel::HasBeenDisplayed, &UMPModel::SetHasBeenDisplayed>("HasBeenDisplayed")
      .Property<&UMPModel::Enable>("Enable")
      .Property<&UMPModel::ShouldWaitUMPDisplay>("ShouldWaitUMPDisplay")
      .Field<&UMPModel::IsInitialized>("IsInitialized")
      .Field<&UMPModel::IsGdprRegion>("IsGdprRegion");
  types.Class<UMPDisplayFormOperation, OperationBase>("Supports.UMPDisplayFormOperation").Constructor<>();
  // Its base makes this model usable as a facade's delegate, like the SDK proxy. The event names
  // have the form that SdkCallback::EventName gives: the facade KQPush, "_" and the callback, as
  // in "KQPush_OnReceiveNotificationMessage". They are written out here twice, as the value and as
  // the property's name, and the compiler does not compare the two, so change both together.
  types.Class<PushModel, brisvanegame::ISdkDelegate>("Supports.PushModel")
      .Property<&PushModel::LastNotificationAuthorizationStatus>("LastNotificationAuthorizationStatus")
      .Method<&PushModel::RegisterCallbacks>("RegisterCallbacks")
      .Method<&PushModel::UnregisterCallbacks>("UnregisterCallbacks")
      .Method<&PushModel::GetAppNotificationAuthorizationStatusAsync>("GetAppNotificationAuthorizationStatusAsync")
      .Method<&PushModel::GetAppNotificationAuthorizationStatus>("GetAppNotificationAuthorizationStatus")
      .Method<&PushModel::IsNotificationStatus>("IsNotificationStatus")
      .Method<&PushModel::ShowNotificationSettings>("ShowNotificationSettings")
      .Method<&PushModel::RequestInAppNotificationAuthorization>("RequestInAppNotificationAuthorization")
      .Method<&PushModel::ClearApplicationIconBadgeNumber>("ClearApplicationIconBadgeNumber")
      .StaticProperty<[] { return std::string("KQPush_OnReceiveNotificationMessage"); }>(
          "KQPush_OnReceiveNotificationMessage")
      .StaticProperty<[] { return std::string("KQPush_OnPushNotificationClickBack"); }>(
          "KQPush_OnPushNotificationClickBack")
      .StaticProperty<[] { return std::string("KQPush_OnNotificationAuthorizationStatus"); }>(
          "KQPush_OnNotificationAuthorizationStatus")
      .StaticProperty<[] { return std::string("KQPush_OnSdkPushRegisterReadyMessage"); }>(
          "KQPush_OnSdkPushRegisterReadyMessage")
      .StaticProperty<[] { return std::string("KQPush_OnGetNotificationAuthorizationStatus"); }>(
          "KQPush_OnGetNotificationAuthorizationStatus");
}

void DescribePlatformConfig(TypeRegistry& types) {
  using State = RtconfModel::ConfigState;
  using Fetch = std::shared_ptr<OperationBase>;
  using Text = const SdkText&;
  // PlatformConfigRequestAsync has two overloads, so its address alone would be ambiguous and a
  // cast picks each one by its exact signature. Both go under one script name: the first takes a
  // number and two texts, the second a number and four. If a parameter or the return type changes
  // in the model, the cast no longer compiles and the aliases above must follow. The event name is
  // read from the model's constant, so it is not repeated here as a value.
  types.Class<RtconfModel>("Supports.RtconfModel")
      .StaticProperty<[] { return std::string(RtconfModel::OnPelkRtconf_PlatformConfig); }>(
          "OnPelkRtconf_PlatformConfig")
      .Field<&RtconfModel::ConfigStateCached>("ConfigStateCached")
      .Field<&RtconfModel::ConfigStateRequestFailure>("ConfigStateRequestFailure")
      .Field<&RtconfModel::ConfigStateTimeout>("ConfigStateTimeout")
      .Field<&RtconfModel::ConfigStateSkipped>("ConfigStateSkipped")
      .Property<&RtconfModel::PlatformConfigState>("PlatformConfigState")
      .Property<&RtconfModel::PlatformConfigOk>("PlatformConfigOk")
      .Property<&RtconfModel::PlatformConfigValue>("PlatformConfigValue")
      .Property<&RtconfModel::PlatformConfigMd5>("PlatformConfigMd5")
      .Property<&RtconfModel::PlatformConfigTime>("PlatformConfigTime")
      .Method<static_cast<Fetch (RtconfModel::*)(int32_t, Text, Text)>(&RtconfModel::PlatformConfigRequestAsync)>(
          "PlatformConfigRequestAsync")
      .Method<static_cast<Fetch (RtconfModel::*)(int32_t, Text, Text, Text, Text)>(
          &RtconfModel::PlatformConfigRequestAsync)>("PlatformConfigRequestAsync")
      .Method<&RtconfModel::UpdatePlatformParameters>("UpdatePlatformParameters")
      .Method<&RtconfModel::MarkPlatformConfigTimeout>("MarkPlatformConfigTimeout")
      .Method<&RtconfModel::MarkPlatformConfigSkipped>("MarkPlatformConfigSkipped")
      .Method<&RtconfModel::PlatformConfigErase>("PlatformConfigErase")
      .Method<&RtconfModel::ResetPlatformConfigGateState>("ResetPlatformConfigGateState")
      .Static<&RtconfModel::DescribeState>("DescribeState");
  // SetText is overloaded as well: one form takes a text and a number, the other also the further
  // values in one call. These overloads take SdkText by value, so the casts spell the type out, as
  // the alias Text is a reference and would not match. The four Is properties have only a getter,
  // while the fields they stand beside are bound directly.
  types.Class<State>("Supports.RtconfModel.ConfigState")
      .Constructor<>()
      .Field<&State::Text>("Text")
      .Field<&State::Hash>("Hash")
      .Field<&State::Time>("Time")
      .Field<&State::Stat>("Stat")
      .Field<&State::Error>("Error")
      .Property<&State::IsCached>("IsCached")
      .Property<&State::IsSuccess>("IsSuccess")
      .Property<&State::IsFailure>("IsFailure")
      .Property<&State::IsValid>("IsValid")
      .Method<static_cast<void (State::*)(SdkText, int32_t)>(&State::SetText)>("SetText")
      .Method<static_cast<void (State::*)(SdkText, SdkText, int64_t, int32_t, SdkText)>(&State::SetText)>("SetText");
}

}  // namespace

// The single entry point for the services. A new Describe function does nothing for scripts until
// it is called from here.
void RegisterServicesTypes(TypeRegistry& types) {
  // RegisterSdkTypes includes the kit's types as well, so they are asked for more than once. Keep
  // these three as Include: a direct call would run a whole registration again.
  types.Include(LumoKit::RegisterKitTypes);
  types.Include(RegisterChatTypes);
  types.Include(brisvanegame::RegisterSdkTypes);
  // From here on the functions only add entries to the registry. None of them takes a result from
  // another, so the data passes between them through `types` alone.
  DescribeHub(types);
  DescribeFlow(types);
  DescribeSdkOperations(types);
  DescribeSdkProxy(types);
  DescribeChat(types);
  DescribeConsentAndPush(types);
  DescribePlatformConfig(types);
}

}  // namespace Supports
