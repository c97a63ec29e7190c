// Install, analytics, consent and push.

#include "platform/base/digest.h"
#include "platform/vendor/sdk/local_backend.h"

namespace Engine {
namespace {

constexpr int kNotificationsNotDetermined = 1;
constexpr int kNotificationsAuthorized = 3;
constexpr int kFormNotDisplayed = 1;
constexpr int kFormAlreadyDisplayed = 2;

// Made on first use. While it cannot be stored, it holds for this run.
std::string DistinctId(LocalBackend& backend) {
  // Looking the member up adds it as null when it is absent, so null means that this run has no id
  // yet.
  Json& id = backend.memory["distinctId"];
  if (id.is_null()) {
    id = NewGuid();
    try {
      // An id that the state already has wins over the new one, which is stored only when there is
      // none. Reading it back afterwards puts the winner in memory, where later calls find it.
      backend.Change([&](Json& state) { state["distinctId"] = state.value("distinctId", id); });
      id = RequiredMember<std::string>(backend.State(), "distinctId");
    } catch (const IoError&) {
      // The new id stays in memory, so later calls give the same one and do not try to save it
      // again.
      return id;
    }
  }
  return id;
}

int NotificationStatus(const SdkCall& call) {
  // A state without an entry means that nobody has asked yet.
  return call.backend.State().value("notifications", kNotificationsNotDetermined);
}

void AddCore(LocalModule core) {
  core.Request("Install", "OnSdkInstallError",
               [](const SdkCall& call) {
                 // Making the id may raise. It comes before `installed` is set, so a failed
                 // install leaves that flag as it was and is answered through OnSdkInstallError.
                 const Json config = {{"production", call.Flag(0)}, {"distinctId", DistinctId(call.backend)}};
                 call.backend.installed = true;
                 call.Answer("OnSdkInstallSuccess", DumpJson(config));
               })
      .Query("IsSdkInstalled", [](const SdkCall& call) { return call.backend.installed; })
      .Facts({"GetCnChannelId"}, 0)
      .Recorded({"startGameServer", "endGameServer", "TraceData", "LogUserInfoUpdate", "LogUserLogin", "LogNewUser",
                 "LogUserLogout", "SetGameUserData", "SetDebug", "setGameLanguage"});
}

// Nobody is there to ask, so a form or a prompt counts as accepted, and is remembered.
void AddConsent(LocalModule consent) {
  // Makes the handler for one form. It keeps a copy of the pointer `callback`, which must
  // therefore be a string literal. If the consent cannot be saved, Change raises before the
  // answer, and Request sends the error through the same callback, so the listener hears once
  // either way.
  const auto accept = [](const char* callback) {
    return [callback](const SdkCall& call) {
      call.backend.Change([](Json& state) { state["consent"] = true; });
      call.Answer(callback, nullptr);
    };
  };
  consent
      .Request("Install", "OnUMPInitialize",
               [](const SdkCall& call) {
                 // With no way to tell the region, the stricter rules apply.
                 const int status =
                     call.backend.State().contains("consent") ? kFormAlreadyDisplayed : kFormNotDisplayed;
                 // The leading null says that there was no error. The status is 1 while no consent
                 // is stored and 2 once a form was accepted, in this run or an earlier one.
                 call.Answer("OnUMPInitialize", nullptr, Json{{"isGdprRegion", true}, {"umpDisplayStatus", status}});
               })
      .Request("DisplayUMPForm", "OnDisplayUMPForm", accept("OnDisplayUMPForm"))
      .Request("LoadAndPresentUMPFormIfRequired", "OnLoadAndPresentUMPFormIfRequired",
               accept("OnLoadAndPresentUMPFormIfRequired"));
}

void AddPush(LocalModule push) {
  push.Command(
          "GetAppNotificationAuthorizationStatus",
          [](const SdkCall& call) { call.Answer("OnGetNotificationAuthorizationStatus", NotificationStatus(call)); })
      .Command("RequestInAppNotificationAuthorization",
               [](const SdkCall& call) {
                 call.Answer("OnNotificationAuthorizationStatus", kNotificationsAuthorized);
                 // Remember and not Change, because the answer has already said that notifications
                 // are authorized. Even when the disk refuses, NotificationStatus agrees with that
                 // answer for the rest of the run.
                 call.backend.Remember([](Json& state) { state["notifications"] = kNotificationsAuthorized; });
               })
      .Query("IsNotificationStatus",
             [](const SdkCall& call) { return NotificationStatus(call) == kNotificationsAuthorized; })
      .Recorded({"ShowNotificationSettings", "ClearApplicationIconBadgeNumber"});
}

}  // namespace

void AddCoreModules(LocalBackend& backend) {
  AddCore({backend, SdkModule::Core});
  AddConsent({backend, SdkModule::Consent});
  AddPush({backend, SdkModule::Push});
  LocalModule(backend, SdkModule::Analytics)
      .Query("GetDistinctId", [](const SdkCall& call) { return DistinctId(call.backend); })
      .Recorded({"TraceEvent", "UserSet"});
  LocalModule(backend, SdkModule::Attribution).Recorded({"trackEvent"});
}

}  // namespace Engine
