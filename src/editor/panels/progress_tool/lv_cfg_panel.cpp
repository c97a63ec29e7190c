/*
 * Carries levels between the server, the shared LvCfgListData store and CSV files. The buttons
 * start tasks that check the sign-in, wait for the server, write the outcome to the store and
 * report it by toast and log. The list and the curves learn of changes through notifications, not
 * from this panel directly. An import parses a file, joins it to the stored curves unless a clean
 * import is chosen, and hands the result on as a notification. Start has to initialise the store
 * before the first pull.
 */
#include "editor/panels/progress_tool/lv_cfg_panel.h"

#include <algorithm>

#include "editor/remote/progress/cfg_auth.h"
#include "editor/remote/progress/cfg_const.h"
#include "editor/remote/progress/cfg_notification.h"
#include "editor/remote/progress/curve_csv.h"
#include "editor/remote/progress/lv_cfg_list_data.h"
#include "editor/remote/progress/lv_cfg_net_work.h"
#include "platform/base/files.h"
#include "platform/base/format.h"
#include "platform/base/log.h"
#include "platform/base/numbers.h"
#include "platform/base/text.h"

namespace Match3Editor {

using namespace Engine;

namespace {

LvCfgListData& Store() { return LvCfgListData::Instance(); }

void Toast(const std::string& text) { CfgNotification::Send<std::string>(CfgConst::Toast, text); }

// The editor may have signed in since the last time.
bool IsSignedIn() {
  CfgAuth::Instance().LoadAuthentication();
  return CfgAuth::Instance().IsAuthenticated();
}

// The check for actions that need an account: unlike IsSignedIn, it also tells the user why
// nothing happens.
bool IsAuthenticated() {
  if (IsSignedIn()) return true;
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
  // For level 12 and code 0 the toast reads "PullLevel success: 12" and the log "PullLevel
  // success: 0".
  const std::string text = Format("{0} {1}: ", flow, code == 0 ? "success" : "failed");
  Toast(text + lv);
  Log::Write(code == 0 ? LogType::Log : LogType::Error, text + ToText(code));
}

VersionData VersionOf(const ConfigData& record) {
  return {.version = record.version, .author = record.author, .time = record.saveTime, .comment = record.comment};
}

void TakeLevel(const std::string& lv, const ConfigData& record) {
  // Both checks stand before the first write, so a refused record leaves the store as it was. Pull
  // catches the error and reports a failure.
  if (TryParse<uint32_t>(lv) != record.id)
    throw FormatError(Format("the server sent level {0} in place of {1}", record.id, lv));
  if (!record.progressData) throw FormatError("the server's record of level " + lv + " holds no curves");
  Store().UpdateRemoteVersion(lv, VersionOf(record));
  Store().UpdateLocalVersion(lv, VersionOf(record));
  Store().UpdateData(lv, record.progressData, true);
  Store().SaveLocalVersion();
}

// A level that has been changed here keeps its curves and its version.
void MergeLevels(const std::vector<ConfigData>& records) {
  for (const ConfigData& record : records) {
    const std::string lv = std::to_string(record.id);
    // Recorded even for a level that is skipped below, so the store knows the server's version of
    // it.
    Store().UpdateRemoteVersion(lv, VersionOf(record));
    const VersionData* local = Store().GetLocalVersionData(lv);
    // With no local edit, local version 8 against the server's 7 is kept, while 7 against 7 is
    // taken again. A level without a local version is always taken.
    if (local && (local->localEditAt > 0 || local->version > record.version)) continue;
    Store().UpdateLocalVersion(lv, VersionOf(record));
    Store().UpdateData(lv, record.progressData, false);
  }
  Store().NoteListPulled();
  // One notification for the whole list, after all levels are in, instead of one for each.
  if (!records.empty()) CfgNotification::Send(CfgConst::ConfigListUpdated);
  Store().SaveLocalVersion();
}

bool OnPushLevelEnd(const std::string& lv, const ServerReply& reply) {
  Report("PushLevel", lv, reply.code);
  // After a failure the store is left untouched, so the level still counts as changed and can be
  // pushed again.
  if (!reply.Ok()) return false;
  // The new version number is the one the server's reply gives, not one counted up here.
  Store().UpdateByPush(lv, static_cast<uint32_t>(reply.version), std::string(LvCfgNetWork::kPushComment));
  Store().SaveLocalVersion();
  CfgNotification::Send<std::string>(CfgConst::UpdateItemData, lv);
  return true;
}

void ReportLostImports(const std::vector<std::string>& lost) {
  if (lost.empty()) return;
  Log::Warning("Imported curves were not pushed, and are lost: " + Text::Join(", ", lost));
  Toast(Format("The curves imported for {0} level(s) were not pushed. Import them again.", lost.size()));
}

StepProgressPtr JoinedToPresent(const std::string& lv, const StepProgressData& imported) {
  // A push would otherwise drop the curves that the server has.
  if (!Store().IsPulled(lv)) {
    throw InvalidOperationError(Format("level {0} has not been pulled; pull it, or choose Clean", lv));
  }
  const StepProgressPtr present = Store().GetData(lv);
  // A new record, so the stored one stays unchanged while the import can still fail.
  const auto joined = std::make_shared<StepProgressData>(present ? *present : StepProgressData());
  for (const StepProgressItem& curve : imported.progress) {
    // Curves are matched by step_offset. Present offsets 0 and 5 joined with imported 5 and 10
    // give 0, the imported 5, and 10 at the end.
    const auto same = std::ranges::find(joined->progress, curve.step_offset, &StepProgressItem::step_offset);
    (same != joined->progress.end() ? *same : joined->progress.emplace_back()) = curve;
  }
  return joined;
}

}  // namespace

void LvCfgImportPanel::OnCreate() {
  inputPath->OnValueChanged.Add(Guarded(this, [this](const std::string& text) { filePath = Text::Trim(text); }));
  inputPath->Submitted.Add(Guarded(this, [this](const std::string&) { OnOk(); }));
  btnCancel->OnClick.Add(Guarded(this, [this] { GetObject().SetActive(false); }));
  toggleClean->OnValueChanged.Add(Guarded(this, [this](bool on) { clean = on; }));
  btnOK->OnClick.Add(Bind<&LvCfgImportPanel::OnOk>(this));
}

void LvCfgImportPanel::OnOk() {
  if (filePath.empty()) {
    const std::string text = "请先选择 CSV 文件";
    Log::Warning(text);
    return Toast(text);
  }
  // Closed before the import, so the dialog is gone whether that succeeds or fails. The path is
  // kept for another try.
  GetObject().SetActive(false);
  try {
    Import();
  } catch (const Error& error) {
    Log::Error(Format("CSV 解析失败：{0}\n{1}", filePath, error.Message()));
    Toast("CSV 解析失败：" + error.Message());
    CfgNotification::Send<std::string>(CfgConst::CsvImportFailed, error.Message());
  }
}

void LvCfgImportPanel::Import() const {
  CurvesByLevel levels = ParseCurveCsv(Files::Read(filePath));
  if (!clean) {
    // All levels are joined before anything is announced. If one of three has not been pulled, the
    // error leaves this method and none of the three is imported.
    for (auto& [lv, curves] : levels) curves = JoinedToPresent(lv, *curves);
  }
  CfgNotification::Send<CurvesByLevel>(CfgConst::CsvImportCompleted, levels);
  Toast(Format("Imported {0} level(s). Push them before closing the tool.", levels.size()));
}

void LvCfgPanel::OnCreate() {
  btnImport->OnClick.Add(Guarded(this, [this] {
    importPanel->SetActive(true);
    importPanel->GetComponent<LvCfgImportPanel>()->inputPath->ActivateInputField();
  }));
  btnPull->OnClick.Add(Guarded(this, [this] { Pull(selectedLevelId); }));
  btnPush->OnClick.Add(Guarded(this, [this] { Push(selectedLevelId); }));
  btnPullAll->OnClick.Add(Guarded(this, [this] { PullAll(); }));
  btnPushAll->OnClick.Add(Guarded(this, [this] { PushAll(); }));
  CfgNotification::Register<std::string>(CfgConst::ClickLvCfgListItem, Bind<&LvCfgPanel::OnClickLvCfgListItem>(this));
}

void LvCfgPanel::Start() {
  Store().Init();
  // Comes after Init and before the pull, so the user hears of lost imports first.
  ReportLostImports(Store().ForgetLostImports());
  // Pull and push wait for a level to be clicked, and pushing all waits for a successful reply to
  // the list pull.
  SetButtonState(false);
  btnPushAll->SetInteractable(false);
  PullAll();
}

void LvCfgPanel::OnDestroy() {
  // Both instances end with the tool, so the next opening starts from fresh ones.
  LvCfgListData::ClearInstance();
  CfgAuth::ClearInstance();
}

void LvCfgPanel::SetButtonState(bool enabled) {
  btnPull->SetInteractable(enabled);
  btnPush->SetInteractable(enabled);
}

void LvCfgPanel::OnClickLvCfgListItem(const std::string& lv) {
  Log::Info("OnClickLvCfgListItem: " + lv);
  // The sign-in is looked up at each click, so clicking a level after signing in is enough to
  // enable the buttons.
  SetButtonState(IsSignedIn());
  selectedLevelId = lv;
}

// The id is taken by value: another level may be selected while the reply is on its way.
Task<> LvCfgPanel::Pull(std::string lv) {
  if (!IsAuthenticated()) co_return;
  ServerReply reply = co_await LvCfgNetWork::PullLevel(lv);
  if (reply.Ok() && !CatchAndLog([&] { TakeLevel(lv, LCEFlatBufferHelper::DeserializeResp(reply.payload)); })) {
    // A reply that arrived but could not be used must not be reported as a success.
    reply.code = ServerReply::kUnreadable;
  }
  Report("PullLevel", lv, reply.code);
}

Task<> LvCfgPanel::Push(std::string lv) {
  if (!IsAuthenticated()) co_return;
  const VersionData* local = Store().GetLocalVersionData(lv);
  // A localEditAt of 0 or less means no local edit, and so nothing to push.
  if (!local || local->localEditAt <= 0) co_return Toast("没有修改！");
  OnPushLevelEnd(lv, co_await LvCfgNetWork::PushLevel(lv, false));
}

Task<> LvCfgPanel::PullAll() {
  if (!IsAuthenticated()) co_return;
  const ServerReply reply = co_await LvCfgNetWork::PullAllLevel();
  if (reply.Ok()) btnPushAll->SetInteractable(true);
  const auto merge = [&] { MergeLevels(LCEFlatBufferHelper::DeserializeRespList(reply.payload)); };
  // The merge runs only for a good reply, as the && stops before it otherwise. An error in it
  // turns the report into a failure.
  Report("PullAllLevel", reply.Ok() && CatchAndLog(merge));
}

Task<> LvCfgPanel::PushAll() {
  if (!IsAuthenticated()) co_return;
  CfgNotification::Send(CfgConst::WaitingShow);
  bool all_pushed = true;
  for (const std::string& lv : Store().GetChangedLevelIds()) {
    // Levels go one after another, and a failure does not stop the rest. If 1 of 5 fails, the
    // other 4 are stored as pushed and the final report says failed.
    if (!OnPushLevelEnd(lv, co_await LvCfgNetWork::PushLevel(lv, true))) all_pushed = false;
  }
  CfgNotification::Send(CfgConst::WaitingHide);
  Report("PushAllLevel", all_pushed);
}

}  // namespace Match3Editor
