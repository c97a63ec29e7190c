#include "editor/panels/progress_tool/lv_cfg_panel.h"

#include "editor/remote/progress/cfg_auth.h"
#include "editor/remote/progress/cfg_const.h"
#include "editor/remote/progress/cfg_notification.h"
#include "editor/remote/progress/lv_cfg_list_data.h"
#include "editor/remote/progress/lv_cfg_net_work.h"
#include "platform/base/format.h"
#include "platform/base/log.h"

namespace Match3Editor {

using namespace Engine;

namespace {

LvCfgListData& Store() { return LvCfgListData::Instance(); }

void Toast(const std::string& text) { CfgNotification::Send<std::string>(CfgConst::Toast, text); }

bool IsAuthenticated() {
  if (CfgAuth::Instance().IsAuthenticated()) return true;
  const std::string text = "No author, login first..";
  Log::Error(text);
  Toast(text);
  return false;
}

void Report(std::string_view flow, bool ok) {
  const std::string text = Format("{0} {1}", flow, ok ? "success" : "failed");
  Toast(text);
  Log::Write(ok ? LogType::Log : LogType::Error, text);
}

// The designer is told the level, and the log the code.
void Report(std::string_view flow, const std::string& lv, int32_t code) {
  const std::string text = Format("{0} {1}: ", flow, code == 0 ? "success" : "failed");
  Toast(text + lv);
  Log::Write(code == 0 ? LogType::Log : LogType::Error, text + ToText(code));
}

// What is in memory is right all the same, and the flow must still end and take its overlay away.
void SaveVersions() {
  CatchAndLog([] { Store().SaveLocalVersion(); });
}

VersionData VersionOf(const ConfigData& record) {
  return {.version = record.version, .author = record.author, .time = record.saveTime, .comment = record.comment};
}

void TakeLevel(const std::string& lv, const ConfigData& record) {
  if (!record.progressData) throw FormatError("the server's record of level " + lv + " holds no curves");
  Store().UpdateRemoteVersion(lv, VersionOf(record));
  Store().UpdateLocalVersion(lv, VersionOf(record));
  Store().UpdateData(lv, record.progressData, true);
  SaveVersions();
}

// A level that has been changed here keeps its curves and its version.
void MergeLevels(const std::vector<ConfigData>& records) {
  for (const ConfigData& record : records) {
    const std::string lv = std::to_string(record.id);
    Store().UpdateRemoteVersion(lv, VersionOf(record));
    const VersionData* local = Store().GetLocalVersionData(lv);
    if (local && (local->localEditAt > 0 || local->version > record.version)) continue;
    Store().UpdateLocalVersion(lv, VersionOf(record));
    Store().UpdateData(lv, record.progressData, false);
  }
  if (!records.empty()) CfgNotification::Send(CfgConst::ConfigListUpdated);
  SaveVersions();
}

bool OnPushLevelEnd(const std::string& lv, const ServerReply& reply) {
  Report("PushLevel", lv, reply.code);
  if (!reply.Ok()) return false;
  Store().UpdateByPush(lv, static_cast<uint32_t>(reply.version), std::string(LvCfgNetWork::kPushComment));
  SaveVersions();
  CfgNotification::Send<std::string>(CfgConst::UpdateItemData, lv);
  return true;
}

}  // namespace

void LvCfgImportPanel::OnCreate() {
  btnSelectFile->OnClick.Add(Guarded(this, [this] { filePath.clear(); }));
  btnCancel->OnClick.Add(Guarded(this, [this] { GetObject().SetActive(false); }));
  toggleClean->OnValueChanged.Add(Guarded(this, [this](bool on) { clean = on; }));
  btnOK->OnClick.Add(Bind<&LvCfgImportPanel::OnOk>(this));
}

void LvCfgImportPanel::OnOk() {
  if (filePath.empty()) return Log::Warning("请先选择 CSV 文件");
  Log::Warning("此功能仅在编辑器模式下可用");
  GetObject().SetActive(false);
}

void LvCfgPanel::OnCreate() {
  btnImport->OnClick.Add(Guarded(this, [this] { importPanel->SetActive(true); }));
  btnPull->OnClick.Add(Guarded(this, [this] { Pull(selectedLevelId); }));
  btnPush->OnClick.Add(Guarded(this, [this] { Push(selectedLevelId); }));
  btnPullAll->OnClick.Add(Guarded(this, [this] { PullAll(); }));
  btnPushAll->OnClick.Add(Guarded(this, [this] { PushAll(); }));
  CfgNotification::Register<std::string>(CfgConst::ClickLvCfgListItem, Bind<&LvCfgPanel::OnClickLvCfgListItem>(this));
}

void LvCfgPanel::Start() {
  Store().Init();
  SetButtonState(false);
  SetAllButtonState(false);
  PullAll();
}

void LvCfgPanel::OnDestroy() {
  CfgNotification::Unregister<std::string>(CfgConst::ClickLvCfgListItem, Bind<&LvCfgPanel::OnClickLvCfgListItem>(this));
  LvCfgListData::ClearInstance();
  CfgAuth::ClearInstance();
}

void LvCfgPanel::SetButtonState(bool enabled) {
  btnPull->SetInteractable(enabled);
  btnPush->SetInteractable(enabled);
}

void LvCfgPanel::SetAllButtonState(bool enabled) {
  btnPullAll->SetInteractable(enabled);
  btnPushAll->SetInteractable(enabled);
}

void LvCfgPanel::OnClickLvCfgListItem(const std::string& lv) {
  Log::Info("OnClickLvCfgListItem: " + lv);
  SetButtonState(CfgAuth::Instance().IsAuthenticated());
  selectedLevelId = lv;
}

Task<> LvCfgPanel::Pull(std::string lv) {
  if (!IsAuthenticated()) co_return;
  ServerReply reply = co_await LvCfgNetWork::PullLevel(lv);
  if (reply.Ok() && !CatchAndLog([&] { TakeLevel(lv, LCEFlatBufferHelper::DeserializeResp(reply.payload)); })) {
    reply.code = ServerReply::kUnreadable;
  }
  Report("PullLevel", lv, reply.code);
}

Task<> LvCfgPanel::Push(std::string lv) {
  if (!IsAuthenticated()) co_return;
  const VersionData* local = Store().GetLocalVersionData(lv);
  if (!local || local->localEditAt <= 0) co_return Toast("没有修改！");
  OnPushLevelEnd(lv, co_await LvCfgNetWork::PushLevel(lv, false));
}

Task<> LvCfgPanel::PullAll() {
  if (!IsAuthenticated()) co_return;
  const ServerReply reply = co_await LvCfgNetWork::PullAllLevel();
  if (reply.Ok()) SetAllButtonState(true);
  const auto merge = [&] { MergeLevels(LCEFlatBufferHelper::DeserializeRespList(reply.payload)); };
  Report("PullAllLevel", reply.Ok() && CatchAndLog(merge));
}

Task<> LvCfgPanel::PushAll() {
  if (!IsAuthenticated()) co_return;
  CfgNotification::Send(CfgConst::WaitingShow);
  bool all_pushed = true;
  for (const std::string& lv : Store().GetChangedLevelIds()) {
    if (!OnPushLevelEnd(lv, co_await LvCfgNetWork::PushLevel(lv, true))) all_pushed = false;
  }
  CfgNotification::Send(CfgConst::WaitingHide);
  Report("PushAllLevel", all_pushed);
}

}  // namespace Match3Editor
