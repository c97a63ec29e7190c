// The modules that bring the player something from outside: help desks, social network, survey, rating, remote
// configuration and advertising.

#include "platform/base/files.h"
#include "platform/vendor/sdk/local_backend.h"

namespace Engine {
namespace {

using Call = const SdkCall&;

// No agent ever writes, so nothing is ever unread.
void AddHelpDesks(LocalBackend& backend) {
  // Two operations share this handler because both answer through the same callback.
  const auto none_unread = [](Call c) { c.Answer("qvDidReceiveUnreadMessagesCount", 0); };
  LocalModule(backend, SdkModule::HelpDesk)
      .Command("RequestUnreadMessagesCount", none_unread)
      .Command("RequestAndroidWebChatUnreadMessagesCount", none_unread)
      .Recorded({"ShowConversation", "ShowFAQs", "ShowAndroidWebChatFAQs", "SetCustomTags"});
  LocalModule(backend, SdkModule::SmartHelp)
      .Command("ShowHelpView",
               [](Call c) {
                 // The view is reported as failed and then as closed, so a listener gets both
                 // callbacks in that order although nothing was opened.
                 c.Answer("OnShowSmartHelpView", UnavailableError(c));
                 c.Answer("OnCloseSmartHelpView", nullptr);
               })
      .Command("RequestUnreadMessage", [](Call c) { c.Answer("OnReceiveSmartHelpMessage", 0, nullptr); })
      .Facts({"SetGradualRolloutTag"}, false)
      .Recorded({"SetCustomTags"});
}

// Taken by value: a LocalModule holds no operations itself, only a reference to the backend and
// the name of a module.
void AddSocial(LocalModule social) {
  // AskPermission hands its first argument back ahead of the error, so the listener can tell which
  // request failed.
  social.Facts({"HasPermission", "IsNeedLimitedLogin"}, false)
      .Command("AskPermission", [](Call c) { c.Answer("OnFacebookAskPermissionFail", c[0], UnavailableError(c)); })
      .Unavailable({"GetUserData"}, "OnGetUserDataError")
      .Unavailable({"GetGameFriends"}, "OnGetGameFriendsError")
      .Unavailable({"GetQvUsersByFBFriends"}, "OnGetFacebookGetGameFriendsQvidError")
      .Unavailable({"GetGameInvitableFriends"}, "OnGetGameInvitableFriendsError")
      .Unavailable({"SendGameRequest", "SendGameRequestWithPlatformId"}, "OnSendGameRequestError")
      .Unavailable({"ShareLink", "shareMultipleLink", "ShareImage"}, "OnShareError")
      .Unavailable({"getPayload"}, "onGetPayloadFailed")
      .Recorded({"LogEvent"});
}

// A template is {"defaults": {...}, "values": {...}}. Its defaults hold at once; its values once fetched and activated.
Json ReadTemplate(Call call, std::string_view part) {
  // The name is "default" until SetConfigTemplate has run. The choice is kept in memory, so the
  // next run starts from "default" again.
  const std::string name = call.backend.memory.value("template", "default");
  const std::string path = call.backend.PathOf("config/" + name + ".json");
  const Json document = ParseJson(Files::TryRead(path).value_or("{}"), path);
  // A part that is missing or is not an object gives an empty object, so the callers can look
  // members up in the result without a check.
  const Json* found = FindMember(document, part);
  return found && found->is_object() ? *found : Json::object();
}

// What was activated last. It is kept in the state, so it also holds in later runs; it is empty
// before the first activation.
Json ActiveConfig(Call call) { return call.backend.State().value("remoteConfig", Json::object()); }

// Only puts the values aside in memory. GetConfigParam goes on giving the old ones until
// ActivateConfig copies them into the state.
void FetchConfig(Call call) { call.backend.memory["fetched"] = ReadTemplate(call, "values"); }

void ActivateConfig(Call call) {
  // Without a fetch in this run, the active configuration is written back as it was, so activating
  // then succeeds and changes nothing.
  const Json fetched = call.backend.memory.value("fetched", ActiveConfig(call));
  call.backend.Change([&](Json& state) { state["remoteConfig"] = fetched; });
}

void AddRemoteConfig(LocalModule config) {
  // The handler outlives this function, so it copies `callback` and `work`; `config` is used only
  // while the operations are being declared. One callback carries both outcomes: null after the
  // work is done, or the error when the work raises, in which case the null is never sent.
  const auto request = [&config](const char* operation, const char* callback, LocalModule::Work work) {
    config.Request(operation, callback, [callback, work](Call c) {
      work(c);
      c.Answer(callback, nullptr);
    });
  };
  request("FetchConfig", "OnFetchConfig", FetchConfig);
  request("ActivateConfig", "OnActivateConfig", ActivateConfig);
  // The order matters: ActivateConfig takes what FetchConfig has just put in memory. If the fetch
  // raises, nothing is activated.
  request("FetchAndActivateConfig", "OnFetchAndActivateConfig", [](Call c) {
    FetchConfig(c);
    ActivateConfig(c);
  });
  config.Command("SetConfigTemplate", [](Call c) { c.backend.memory["template"] = c.Text(0); })
      .Query("GetAllConfigParams",
             [](Call c) {
               constexpr int kRemote = 0, kDefault = 1;
               // An absent argument reads as 0 and so asks for the remote values; a number other
               // than 0 and 1 gives "{}".
               if (c.Integer(0) == kRemote) return DumpJson(ActiveConfig(c));
               return DumpJson(c.Integer(0) == kDefault ? ReadTemplate(c, "defaults") : Json::object());
             })
      .Query("GetConfigParam", [](Call c) {
        // The active value wins over the template's default, and a name known to neither gives an
        // empty string. With a default of 3 and an active value of 5, the answer is "5".
        const Json value = ActiveConfig(c).value(c.Text(0), ReadTemplate(c, "defaults").value(c.Text(0), Json("")));
        // Text goes out as it is, since dumping it would put it in quotes; numbers, flags and
        // objects go out as JSON text.
        return value.is_string() ? value : Json(DumpJson(value));
      });
}

void AddAdvertising(LocalModule advertising) {
  advertising.Facts({"IsModuleInstalled", "HasAdLoaded", "HasPreAdLoaded", "IsShouldShowConsentRevocation"}, false)
      .Unavailable({"Install"}, "OnInstall")
      .Unavailable({"LoadRewardAd", "LoadAd", "PreLoadAd"}, "OnAdLoaded")
      .Unavailable({"ShowRewardAd", "ShowAd", "ShowPreAd"}, "OnAdClosed")
      .Recorded({"UseOpenAd", "ShowConsentRevocation", "ShowMaxDebuggerTool"});
}

}  // namespace

void AddContentModules(LocalBackend& backend) {
  AddHelpDesks(backend);
  AddSocial({backend, SdkModule::Social});
  AddRemoteConfig({backend, SdkModule::RemoteConfig});
  AddAdvertising({backend, SdkModule::Advertising});
  LocalModule(backend, SdkModule::Survey).Unavailable({"showSurvey"}, "OnSurveySubmitFail");
  // showAppRate answers at once through its close callback, without showing a prompt.
  LocalModule(backend, SdkModule::AppRate)
      .Command("showAppRate", [](Call c) { c.Answer("OnAppRateClickClose", ""); })
      .Recorded({"setTheme", "gotoAppStore", "inAppReview"});
}

}  // namespace Engine
