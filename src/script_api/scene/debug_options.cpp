/*
 * Puts the host's own switches and buttons into the debug console. Install fills one container
 * with options whose closures call the settings and the functions below, and keeps it in the World
 * so that a later call can take it out again. The experiment text comes from the Rtconf model: a
 * refresh asks for the configuration, an event tells of its arrival, and the variants option is
 * then told to notify. Its getter parses the JSON anew each time it is read.
 */
#include "script_api/scene/debug_options.h"

#include "assets/update/asset_update_controller.h"
#include "core/kit/events/event_dispatcher.h"
#include "core/kit/sdk_values/kq_session.h"
#include "core/kit/settings/applet.h"
#include "core/kit/settings/hot_update.h"
#include "platform/base/files.h"
#include "platform/base/json.h"
#include "platform/base/log.h"
#include "platform/base/text.h"
#include "platform/scene/world.h"
#include "platform/vendor/console/debug_console.h"
#include "services/login/kq_sdk_proxy.h"
#include "services/models/rtconf_model.h"
#include "services/support.h"

using namespace Engine;
using AssetUpdate::HotUpdate;
using Match3::Core::EventDispatcher;
using Supports::RtconfModel;
using Supports::Support;

namespace Match3 {
namespace {

// Both are null until Install has run. The variants option is kept apart from the container so
// that NotifyVariantsChanged can reach it without a search.
struct Installed {
  std::shared_ptr<OptionContainer> container;
  std::shared_ptr<DebugOption> variants;
};

// Takes plain function pointers, so the closures hold nothing that could go out of scope before
// the option does.
DebugOption Switch(DebugOption option, bool (*get)(), void (*set)(bool)) {
  option.type = &TypeOf<bool>();
  option.get = [get] { return Value(get()); };
  option.set = [set](const Value& value) { set(value.AsBool()); };
  return option;
}

// A button has a run action and gets no type, get or set here.
DebugOption Button(DebugOption option, Action<> run) {
  option.run = std::move(run);
  return option;
}

void NotifyVariantsChanged() {
  if (const auto& variants = World::Get<Installed>().variants) variants->NotifyChanged();
}

// A named function, so that Install can unregister the very handler it registered. The arguments
// are not needed, as the getter reads the model itself.
void OnPlatformConfigUpdated(const std::string&, const std::shared_ptr<Supports::EventArgs>&) {
  NotifyVariantsChanged();
}

// Looked up at each use. Null while the hub or its model is not there, so callers check first.
std::shared_ptr<RtconfModel> Rtconf() { return Support::Inst() ? Support::Inst()->Rtconf() : nullptr; }

void RequestPlatformConfig() {
  if (!Rtconf()) return Log::Warning("[Kestrow] 实验刷新失败：Rtconf 未初始化。");
  const auto hub = Support::Inst();
  const auto qvid = hub->SdkSession() ? hub->SdkSession()->Qvid : std::nullopt;
  // A missing proxy or id becomes an empty text, while a missing session leaves qvid without a
  // value. Neither stops the request here; a false result is what gets logged.
  const std::string distinct_id = hub->SdkProxy() ? hub->SdkProxy()->DistinctId().value_or("") : "";
  if (!Rtconf()->PlatformConfigRequestAsync(1, qvid, distinct_id)) {
    Log::Warning("[Kestrow] 实验刷新失败：当前没有可用的 Qvid。");
  }
}

// An absent member gives an empty text, a string comes without its quotes, and another kind comes
// as JSON, so the number 3 gives "3".
std::string MemberText(const Json& object, std::string_view name) {
  if (!object.is_object()) throw FormatError("a variant is no object");
  const Json* member = FindMember(object, name);
  if (!member) return "";
  return member->is_string() ? member->get<std::string>() : DumpJson(*member);
}

}  // namespace

void DebugOptions::Install(Action<> developer_soft_restart) {
  const DebugOption options[] = {
      Switch({"HotUpdateEnabled", "HotUpdate", 0, "热更新"}, Applet::HotUpdateEnable, Applet::SetHotUpdateEnable),
      Switch({"HotUpdateHook", "HotUpdate", 0, "Hook"}, HotUpdateHook, SetHotUpdateHook),
      Button({"TestingHotUpdate", "HotUpdate", 0, "测试热更新"}, TestingHotUpdate),
      Button({"DeveloperSoftRestart", "SoftRestart", 0, "Developer 软重启"}, std::move(developer_soft_restart)),
      Switch({"DebuggerTriggerSingleClick", "1_Common", 11, "Click"}, DebugConsole::SingleClickTrigger,
             DebugConsole::SetSingleClickTrigger),
      Button({"RefreshPlatformConfigExperiment", "1_Common", 998, "实验刷新"}, RefreshPlatformConfigExperiment)};

  Installed& installed = World::Get<Installed>();
  // Puts the new container in place and takes the old one from the console in one step, so a
  // second Install does not show the options twice. On the first call the old pointer is null.
  DebugConsole::RemoveOptionContainer(std::exchange(installed.container, std::make_shared<OptionContainer>()));
  for (const DebugOption& option : options) installed.container->Add(std::make_shared<DebugOption>(option));
  installed.variants =
      std::make_shared<DebugOption>(DebugOption{"PlatformConfigExperimentVariants", "1_Common", 999, "ABTest："});
  // Has a getter and no setter, so the console can show the text but not change it.
  installed.variants->get = [] { return Value(PlatformConfigExperimentVariants()); };
  installed.container->Add(installed.variants);
  DebugConsole::AddOptionContainer(installed.container);

  // Unregistering first keeps a repeated Install from leaving two handlers for one event.
  EventDispatcher::Unregister(RtconfModel::OnPelkRtconf_PlatformConfig, OnPlatformConfigUpdated);
  EventDispatcher::Await(RtconfModel::OnPelkRtconf_PlatformConfig, OnPlatformConfigUpdated);
}

// The file itself is the state; no flag is kept that could disagree with it.
bool DebugOptions::HotUpdateHook() { return Files::Exists(HotUpdate::HookFilepath()); }

void DebugOptions::SetHotUpdateHook(bool hooked) {
  const std::string path = HotUpdate::HookFilepath();
  if (hooked) {
    // Logged before the write, so the log shows the attempt even if the write throws.
    HotUpdate::Log(Format("write hook file {0}\n{1}", path, HotUpdateHookContent));
    Files::Write(path, HotUpdateHookContent);
  } else if (Files::Exists(path)) {
    HotUpdate::Log("delete hook file " + path);
    Files::Delete(path);
  }
}

void DebugOptions::TestingHotUpdate() {
  // Without a current controller the button does nothing.
  if (const auto controller = Assets::AssetUpdateController::Current()) controller->TestingHotUpdate();
}

void DebugOptions::RefreshPlatformConfigExperiment() {
  RequestPlatformConfig();
  // Does not wait for the answer. The handler registered in Install notifies again when the new
  // configuration arrives.
  NotifyVariantsChanged();
}

std::string DebugOptions::PlatformConfigExperimentVariants() {
  if (!Rtconf() || !Rtconf()->PlatformConfigOk()) return "(未请求或暂无数据)";
  // PlatformConfigOk has to be checked before the value is dereferenced.
  return FormatExperimentVariantsFromPlatformConfig(*Rtconf()->PlatformConfigValue());
}

// An Error ends up as text in the result, and one variant that is no object replaces the whole
// list with that message. An experiment_name "exp1" with a variant_name "A组" gives "exp1：组", since
// the filter applies to the variant's name alone.
std::string DebugOptions::FormatExperimentVariantsFromPlatformConfig(std::string_view json) {
  try {
    const Json config = ParseJson(json);
    if (!config.is_object()) throw FormatError("the configuration is no object");
    const Json* variants = FindMember(config, "variant_list");
    if (!variants || !variants->is_array() || variants->empty()) return "(无 variant_list 或为空)";
    std::vector<std::string> lines;
    for (const Json& variant : *variants) {
      lines.push_back(MemberText(variant, "experiment_name") + "：" +
                      KeepOnlyChinese(MemberText(variant, "variant_name")));
    }
    return Text::Join("\n\n", lines);
  } catch (const Error& error) {
    return "(解析失败) " + error.Message();
  }
}

// Works on decoded characters, because dropping single UTF-8 bytes could cut one apart. The range
// is the basic block of CJK ideographs: "A组1" gives "组", and Chinese punctuation goes too.
std::string DebugOptions::KeepOnlyChinese(std::string_view text) {
  std::u32string characters = Text::Decode(text);
  std::erase_if(characters, [](char32_t character) { return character < 0x4E00 || character > 0x9FFF; });
  return Text::Encode(characters);
}

}  // namespace Match3
