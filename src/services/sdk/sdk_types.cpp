/*
 * Enters the SDK's facades, enumerations and records in the type registry, so that scripts can use
 * them by name. RegisterSdkTypes is the way in: it includes the kit's types, then describes each
 * group in turn. Where a script sets a delegate it may give a plain table, which ToDelegate wraps
 * in a TableDelegate. The wrapper turns each SDK answer into a call of the table's method of that
 * name, and once the scripts' tenure has ended it passes the answers on to the host's delegate
 * instead.
 */
#include "services/sdk/sdk_types.h"

#include "core/kit/kit_types.h"
#include "platform/reflect/describe.h"
#include "services/sdk/kq_account.h"
#include "services/sdk/kq_analytics.h"
#include "services/sdk/kq_help.h"
#include "services/sdk/kq_push.h"
#include "services/sdk/kq_script_modules.h"
#include "services/sdk/kq_sdk.h"
#include "services/sdk/kq_sdk_utils.h"
#include "services/sdk/kq_settings.h"
#include "services/sdk/kq_ump.h"
#include "services/sdk/sdk_answers.h"

namespace brisvanegame {

using namespace Engine;

namespace {

// A script's table as a delegate: an answer calls its method of that name, if it has one. When the scripts are gone,
// the answers go to the host's own delegate again, if the table took the place of one.
class TableDelegate final : public ISdkDelegate {
 public:
  // Tenure() must be asked of table_, not of `table`, which has been moved from by then. This
  // relies on table_ being declared before tenure_, since members are initialized in the order of
  // declaration. The tenure is held weakly, so that the wrapper can see it end without prolonging
  // it.
  TableDelegate(std::shared_ptr<Table> table, std::shared_ptr<ISdkDelegate> replaced)
      : table_(std::move(table)), tenure_(table_->Tenure()), hosts_own_(std::move(replaced)) {
    // When a table replaces an earlier table, take over the host's delegate that the earlier
    // wrapper kept, not the wrapper. With a host's delegate H, then table A, then table B: A keeps
    // H, and B is given A's wrapper but keeps H as well. Otherwise each new table would lengthen a
    // chain of wrappers and keep the replaced tables alive.
    if (const auto former = std::dynamic_pointer_cast<TableDelegate>(hosts_own_)) hosts_own_ = former->hosts_own_;
  }

  // Whoever gets the answers now.
  Value Receiver() const { return tenure_.expired() ? ToValue(hosts_own_) : Value(table_); }

  // The tenure is checked at each answer, because the facade may still hold this wrapper after the
  // scripts have gone. A table that lacks a method of the callback's name ignores the answer
  // without an error.
  void OnAnswer(const SdkAnswer& answer) override {
    // With no host's delegate to fall back on, the answer is dropped. The void() only gives both
    // branches the same type.
    if (tenure_.expired()) return hosts_own_ ? hosts_own_->OnAnswer(answer) : void();
    const Value method = table_->Get(answer.callback.name);
    if (method.IsNil()) return;
    // The answer is const, so the arguments are copied before the table is put in front of them as
    // the method's self. An answer with the arguments (a, b) becomes the call method(table, a, b).
    std::vector<Value> arguments = answer.arguments;
    arguments.insert(arguments.begin(), table_);
    method.AsFunction()->Call(arguments);
  }

 private:
  // Held strongly, so the script need not keep its own reference to the table for as long as this
  // delegate is set.
  std::shared_ptr<Table> table_;
  std::weak_ptr<const void> tenure_;
  // Null if nothing was set before the table. It is never another TableDelegate, because the
  // constructor unwraps one.
  std::shared_ptr<ISdkDelegate> hosts_own_;
};

// A table is wrapped together with the delegate that the facade reports at this moment, so call
// this before the new delegate is set. A value of any other kind has to convert to a delegate
// object.
std::shared_ptr<ISdkDelegate> ToDelegate(const SdkFacade& facade, const Value& value) {
  if (value.Kind() == ValueKind::Table)
    return std::make_shared<TableDelegate>(value.AsTable(), facade.CurrentDelegate());
  return FromValue<std::shared_ptr<ISdkDelegate>>(value);
}

// Gives a script back the table it set and not the wrapper around it, or the host's delegate once
// the tenure has ended. With no delegate set, the cast of a null pointer gives null and the null
// delegate itself is converted.
Value UtilDelegateOf(const KQSdkUtils& utils) {
  const std::shared_ptr<ISdkDelegate> delegate = utils.UtilDelegate();
  const auto* of_script = dynamic_cast<const TableDelegate*>(delegate.get());
  return of_script ? of_script->Receiver() : ToValue(delegate);
}

// The argument is evaluated before the facade's own SetDelegate runs, so ToDelegate still sees the
// delegate that is about to be replaced.
template <class F>
F& SetDelegate(F& facade, const Value& delegate) {
  return facade.SetDelegate(ToDelegate(facade, delegate));
}

// Adds what the facades have in common and returns the builder, so that the caller can chain the
// facade's own members.
template <class F>
ClassBuilder<F> DescribeFacade(TypeRegistry& types, const std::string& name) {
  auto facade = types.Class<F>("brisvanegame." + name);
  facade.template StaticProperty<&F::Instance>("Instance");
  // Checked at compile time: a facade type without a SetDelegate member gets no such method in
  // scripts, and the line costs it nothing. The function bound is the free template above, which
  // also accepts tables.
  if constexpr (requires { &F::SetDelegate; }) facade.template Method<&SetDelegate<F>>("SetDelegate");
  return facade;
}

// An enumeration nested in a class carries the class's name in its own, as in
// "brisvanegame.KQAdvertising.KQAdvertisingType".
void DescribeEnumerations(TypeRegistry& types) {
  types.Enum<KQSwitchAccountStatus>("brisvanegame.KQSwitchAccountStatus");
  types.Enum<KQIDFAAuthorizationStatus>("brisvanegame.KQIDFAAuthorizationStatus");
  types.Enum<KQNotificationAuthorizationStatus>("brisvanegame.KQNotificationAuthorizationStatus");
  types.Enum<KQIosCameraAuthorizationStatus>("brisvanegame.KQIosCameraAuthorizationStatus");
  types.Enum<KQNetworkType>("brisvanegame.KQNetworkType");
  types.Enum<KQUserTraceType>("brisvanegame.KQUserTraceType");
  types.Enum<KQSmartHelpViewType>("brisvanegame.KQSmartHelpViewType");
  types.Enum<KQUMPDisplayStatus>("brisvanegame.KQUMPDisplayStatus");
  types.Enum<KQLogLevel>("brisvanegame.KQLogLevel");
  types.Enum<KQThermalState>("brisvanegame.KQThermalState");
  types.Enum<KQLanguage>("brisvanegame.KQLanguage");
  types.Enum<KQRemoteConfig::KQConfigSourceType>("brisvanegame.KQRemoteConfig.KQConfigSourceType");
  types.Enum<KQAdvertising::KQAdvertisingType>("brisvanegame.KQAdvertising.KQAdvertisingType");
  types.Enum<KQAdvertising::KQAdvertisingDuty>("brisvanegame.KQAdvertising.KQAdvertisingDuty");
}

// Each record has an empty constructor, so a script can make one, fill its fields and pass it to a
// facade. The quoted text is the name that scripts see: renaming a C++ member leaves scripts
// working as long as the text stays as it is.
void DescribeRecords(TypeRegistry& types) {
  types.Class<KQSocialInfo>("brisvanegame.KQSocialInfo")
      .Constructor<>()
      .Field<&KQSocialInfo::AccountType>("AccountType")
      .Field<&KQSocialInfo::SnsId>("SnsId")
      .Field<&KQSocialInfo::SnsName>("SnsName");
  types.Class<KQSocialUser>("brisvanegame.KQSocialUser")
      .Constructor<>()
      .Field<&KQSocialUser::Uid>("Uid")
      .Field<&KQSocialUser::Pic>("Pic")
      .Field<&KQSocialUser::Name>("Name")
      .Field<&KQSocialUser::Gender>("Gender")
      .Field<&KQSocialUser::Email>("Email")
      .Field<&KQSocialUser::AccessToken>("AccessToken");
  types.Class<KQFBFriend>("brisvanegame.KQFBFriend")
      .Constructor<>()
      .Field<&KQFBFriend::Id>("Id")
      .Field<&KQFBFriend::Name>("Name")
      .Field<&KQFBFriend::Pic>("Pic")
      .Field<&KQFBFriend::Gender>("Gender");
  types.Class<GameUserData>("brisvanegame.GameUserData")
      .Constructor<>()
      .Field<&GameUserData::zoneName>("zoneName")
      .Field<&GameUserData::balance>("balance")
      .Field<&GameUserData::partyName>("partyName")
      .Field<&GameUserData::currencyName>("currencyName")
      .Field<&GameUserData::exchangeRate>("exchangeRate");
  types.Class<ShowPictureBean>("brisvanegame.ShowPictureBean")
      .Constructor<>()
      .Field<&ShowPictureBean::path>("path")
      .Field<&ShowPictureBean::maximumMagnification>("maximumMagnification")
      .Field<&ShowPictureBean::doubleClickMagnification>("doubleClickMagnification");
  types.Class<CompressedPictureBean>("brisvanegame.CompressedPictureBean")
      .Constructor<>()
      .Field<&CompressedPictureBean::path>("path")
      .Field<&CompressedPictureBean::destPath>("destPath")
      .Field<&CompressedPictureBean::compressionMode>("compressionMode")
      .Field<&CompressedPictureBean::compressSizeProportion>("compressSizeProportion")
      .Field<&CompressedPictureBean::compressMemorySize>("compressMemorySize");
  types.Class<AuthorizeVipMallUserBean>("brisvanegame.AuthorizeVipMallUserBean")
      .Constructor<>()
      .Field<&AuthorizeVipMallUserBean::userId>("userId");
}

void DescribeFacades(TypeRegistry& types) {
  DescribeFacade<KQSdk>(types, "KQSdk")
      .Field<&KQSdk::ALL_NOINCLUDE_ADJUST>("ALL_NOINCLUDE_ADJUST")
      .Property<&KQSdk::Environment>("Environment")
      .Method<&KQSdk::Install>("Install")
      .Method<&KQSdk::startGameServer>("startGameServer")
      .Method<&KQSdk::LogUserInfoUpdate>("LogUserInfoUpdate")
      .Method<&KQSdk::TraceData>("TraceData")
      .Method<&KQSdk::setGameLanguage>("setGameLanguage")
      .Method<[](KQSdk& sdk, Action<> action) {
        // Tested before the action is turned into a std::function, because a std::function made
        // from an empty callable of another type can itself count as set. It would then pass the
        // check in MainThreadEnqueue and fail when run.
        if (action) sdk.MainThreadEnqueue(action);
      }>("MainThreadEnqueue");
  DescribeFacade<KQAccount>(types, "KQAccount")
      .Method<&KQAccount::IsUserLoggedIn>("IsUserLoggedIn")
      .Method<&KQAccount::Login>("Login")
      .Method<&KQAccount::Logout>("Logout")
      .Method<&KQAccount::BindOrLogin>("BindOrLogin")
      .Field<&KQAccount::OnAccountInfo>("OnAccountInfo")
      .Field<&KQAccount::OnEmailVerificationCode>("OnEmailVerificationCode")
      .Field<&KQAccount::OnVerifySocialBinding>("OnVerifySocialBinding");
  DescribeFacade<KQUMP>(types, "KQUMP")
      .Method<&KQUMP::Install>("Install")
      .Method<&KQUMP::DisplayUMPForm>("DisplayUMPForm")
      .Field<&KQUMP::OnUMPInitializeDelegate>("OnUMPInitializeDelegate")
      .Field<&KQUMP::OnDisplayUMPFormDelegate>("OnDisplayUMPFormDelegate")
      .Field<&KQUMP::OnLoadAndPresentUMPFormIfRequiredDelegate>("OnLoadAndPresentUMPFormIfRequiredDelegate");
  DescribeFacade<KQPush>(types, "KQPush")
      .Method<&KQPush::GetAppNotificationAuthorizationStatus>("GetAppNotificationAuthorizationStatus")
      .Method<&KQPush::IsNotificationStatus>("IsNotificationStatus")
      .Method<&KQPush::ShowNotificationSettings>("ShowNotificationSettings")
      .Method<&KQPush::RequestInAppNotificationAuthorization>("RequestInAppNotificationAuthorization")
      .Method<&KQPush::ClearApplicationIconBadgeNumber>("ClearApplicationIconBadgeNumber");
  DescribeFacade<KQHelpshift>(types, "KQHelpshift")
      .Method<&KQHelpshift::RequestUnreadMessagesCount>("RequestUnreadMessagesCount");
  DescribeFacade<KQSmartHelp>(types, "KQSmartHelp")
      .Method<&KQSmartHelp::ShowHelpView>("ShowHelpView")
      .Method<&KQSmartHelp::SetCustomTags>("SetCustomTags")
      .Method<&KQSmartHelp::RequestUnreadMessage>("RequestUnreadMessage")
      .Field<&KQSmartHelp::OnShowSmartHelpView>("OnShowSmartHelpView")
      .Field<&KQSmartHelp::OnCloseSmartHelpView>("OnCloseSmartHelpView")
      .Field<&KQSmartHelp::OnReceiveSmartHelpMessage>("OnReceiveSmartHelpMessage");
  DescribeFacade<KQThinkingGame>(types, "KQThinkingGame")
      .Method<&KQThinkingGame::TraceEvent>("TraceEvent")
      .Method<&KQThinkingGame::UserSet>("UserSet")
      .Method<&KQThinkingGame::GetDistinctId>("GetDistinctId");
  DescribeFacade<KQAdjust>(types, "KQAdjust").Method<&KQAdjust::trackEvent>("trackEvent");
  // The util delegate is read and set through functions of this file instead of the facade's own
  // methods. This lets a script set a table with SetUtilDelegate and read the same table back from
  // UtilDelegate.
  DescribeFacade<KQSdkUtils>(types, "KQSdkUtils")
      .Field<&KQSdkUtils::debugEnable>("debugEnable")
      .Property<&UtilDelegateOf>("UtilDelegate")
      .Method<[](KQSdkUtils& utils, const Value& given) { utils.SetUtilDelegate(ToDelegate(utils, given)); }>(
          "SetUtilDelegate")
      .Method<&KQSdkUtils::GetCountry>("GetCountry")
      .Method<&KQSdkUtils::GetNetworkType>("GetNetworkType")
      .Method<&KQSdkUtils::RequestIDFATrackingAuthorization>("RequestIDFATrackingAuthorization")
      .Method<&KQSdkUtils::CheckSelfPermission>("CheckSelfPermission")
      .Method<&KQSdkUtils::RequestPermissions>("RequestPermissions")
      .Method<&KQSdkUtils::ShouldShowRequestPermissionRationale>("ShouldShowRequestPermissionRationale")
      .Method<&KQSdkUtils::GetStringResource>("GetStringResource")
      .Method<&KQSdkUtils::QueryDeviceLevel>("QueryDeviceLevel")
      .Method<&KQSdkUtils::Log>("Log");
  // This facade and the two after it show scripts only what DescribeFacade adds.
  DescribeFacade<KQFacebook>(types, "KQFacebook");
  DescribeFacade<KQSurvey>(types, "KQSurvey");
  DescribeFacade<KQAppRate>(types, "KQAppRate");
  // Here and on the next line the instance can be reached in two ways: as the property Instance
  // and by calling GetIntance. That spelling is the name scripts must use.
  DescribeFacade<KQRemoteConfig>(types, "KQRemoteConfig").Static<&KQRemoteConfig::Instance>("GetIntance");
  DescribeFacade<KQAdvertising>(types, "KQAdvertising").Static<&KQAdvertising::Instance>("GetIntance");
}

}  // namespace

// Call this through TypeRegistry::Include, as the services' registration does, when other
// registrations may ask for the same types.
void RegisterSdkTypes(TypeRegistry& types) {
  types.Include(LumoKit::RegisterKitTypes);
  types.StaticClass("brisvanegame.KQSettings").StaticProperty<&KQSettings::Environment>("Environment");
  // Component is named as the base class, so the registry knows this type as a component, the way
  // the scene object uses it.
  types.Class<KQSdkMB, Component>("brisvanegame.KQSdkMB");
  DescribeFacades(types);
  DescribeEnumerations(types);
  DescribeRecords(types);
  RegisterScriptOperations(types);
}

}  // namespace brisvanegame
