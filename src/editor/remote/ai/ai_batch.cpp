/*
 * Takes a batch of AI jobs from level ids to reports. Import makes the entries, Submit starts a
 * job for each and stores the batch file, Poll updates the statuses, Download and Redownload fetch
 * the result files into a folder per level, and Analyze turns those into reports. Entries are
 * shared pointers, so a running request and the history can see the same state. The coroutines
 * work on a copy of the list, because entries_ may be replaced while they wait. Submit and Poll
 * also keep the batch alive through shared_from_this, so it must be owned by a shared_ptr.
 */
#include "editor/remote/ai/ai_batch.h"

#include <algorithm>

#include "editor/model/level/flat_buffers_help.h"
#include "editor/model/level/level_repository.h"
#include "editor/model/state/level_data_proxy.h"
#include "editor/remote/ai/ai_analysis.h"
#include "editor/remote/ai/ai_commands.h"
#include "editor/remote/ai/ai_robot_feishu_notifier.h"
#include "editor/remote/ai/concurrent_request_queue.h"
#include "editor/remote/auth_proxy.h"
#include "editor/remote/feedback.h"
#include "editor/remote/server/et_server.h"
#include "platform/base/clock.h"
#include "platform/base/digest.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "platform/base/paths.h"
#include "platform/base/text.h"

namespace Match3Editor {

using namespace Engine;
using enum AiRequestStatus;

namespace {

constexpr int32_t kSubmissionsAtOnce = 10;
constexpr int32_t kPollsAtOnce = 5;
constexpr std::string_view kBatchFile = "lvs_data.json";
constexpr std::string_view kDateFile = "date.txt";
// Submit writes the date in this pattern and BatchDate accepts no other, so changing it would make
// the stored dates read as empty.
constexpr std::string_view kDatePattern = "yyyy-MM-dd";

using Ids = std::vector<int32_t>;

// A damaged file does not count against a level: it is the server's copy that is played.
bool IsOrderLevel(int32_t id) {
  int32_t type = 0;
  CatchAndLog([&] {
    if (const auto file = LevelRepository::ReadBinary(id)) type = FlatBuffersHelp::DeserializeLevelType(*file);
  });
  return type == LevelConfig::kOrderLevel;
}

void RemoveOrderLevels(Ids& ids) {
  // Keeps the typed order on both sides: if only 8 is an order level, 5 8 9 becomes 5 9 followed
  // by 8, and the tail is listed and cut off.
  const auto first = std::stable_partition(ids.begin(), ids.end(), std::not_fn(IsOrderLevel));
  const Ids rest(first, ids.end());
  if (rest.empty()) return;
  const std::string message = Format("已剔除 {0} 个订单关(LevelType==3): {1}", rest.size(), Text::Join(", ", rest));
  ids.erase(first, ids.end());
  Log::Info(message);
  Toast(message);
}

void ReportUnpushed(const Ids& not_submitted, const Ids& modified) {
  if (not_submitted.empty() && modified.empty()) return;
  std::string message = "输入的关卡中有未提交的关卡, 请先提交关卡再进行AI批量处理";
  if (!not_submitted.empty()) message += "\n未提交的关卡: " + Text::Join(", ", not_submitted);
  if (!modified.empty()) message += "\n修改的关卡: " + Text::Join(", ", modified);
  Toast(message);
  Log::Error(message);
}

void WriteOnce(const std::string& path, std::string_view text) {
  if (!Files::Exists(path)) Files::Write(path, text);
}

// Replaces the whole file. Submit calls it once the job ids are known, and Poll again with the new
// statuses.
void SaveBatch(std::string_view folder, const AiBatchList& entries) {
  Files::Write(Paths::Combine(folder, kBatchFile), WriteAiJson(entries));
}

// Empty when the file is missing or holds anything but a date.
std::string BatchDate(std::string_view folder) {
  const Bytes file = Files::TryRead(Paths::Combine(folder, kDateFile)).value_or("");
  const std::string text(Text::Trim(Text::WithoutByteOrderMark(file)));
  const std::optional<DateTime> date = DateTime::TryParse(text);
  // The parsed date must print as the same text, so a month of one digit or a time after the date
  // gives an empty result even if it parses.
  return date && date->ToString(kDatePattern) == text ? text : "";
}

// The name may have come from a batch file that was passed on.
std::string LevelFolder(std::string_view folder, const AiBatchRequest& entry) {
  return Paths::Inside(folder, entry.levelName);
}

// For a job whose progress says that it failed, or cannot be had: its metadata file may know better.
Task<bool> UpdateByDetail(std::shared_ptr<AiBatchRequest> entry, std::string folder, std::string date) {
  // Each exit through this leaves the entry untouched, so it keeps the failed status that PollOne
  // gave it.
  const auto fail = [&](std::string_view what, std::string_view value) {
    Log::Error(Format("UpdateByDetail failed. item:{0} {1}:{2}", entry->levelName, what, value));
    return false;
  };
  const ServerReply reply = co_await ETServer::AiRobotGetResultDetail(*entry->jobId, date);
  if (!reply.Ok()) Log::Error(Format("AiRobotGetResultDetail Fail. jobId:{0} err:{1}", entry->jobId, reply.code));
  const auto detail = TryReadAiJson<AiJobResultDetailResponse>(reply.Ok() ? reply.payload : "");
  if (!detail || detail->metadata_url.empty()) co_return fail("detailInfo", detail ? WriteAiJson(*detail) : "");

  const std::string path = Paths::Combine(LevelFolder(folder, *entry), AiAnalysis::kMetadataFile);
  const ServerReply file = co_await ETServer::DownloadFileToLocal(detail->metadata_url, path);
  if (!file.Ok()) {
    Log::Error(
        Format("Download metadata failed. url:{0} err:{1} msg:{2}", detail->metadata_url, file.code, file.payload));
    co_return fail("metadataPath", path);
  }
  const std::string text = Files::ReadText(path);
  const auto metadata = TryReadAiJson<AiJobProgressResponse>(text);
  if (!metadata || metadata->status.empty()) co_return fail(text.empty() ? "metadataJson" : "metadata", text);
  // The entry changes only here, after all checks. True means that the metadata had a status,
  // whatever it says.
  entry->resultInfo = metadata;
  entry->status = StatusOfText(metadata->status);
  co_return true;
}

// The entry leaves `missing` when both its files have arrived.
Task<> DownloadOne(std::shared_ptr<AiBatchRequest> entry, std::string folder, std::shared_ptr<AiBatchList> missing) {
  const ServerReply reply = co_await ETServer::AiRobotGetResultDetail(*entry->jobId);
  if (!reply.Ok()) {
    co_return Log::Error(Format("AiRobotGetResultDetail Fail. lv:{0} err:{1}", entry->levelName, reply.code));
  }
  const auto detail = TryReadAiJson<AiJobResultDetailResponse>(reply.payload);
  if (!detail || (detail->metadata_url.empty() && detail->tasks_url.empty())) co_return;
  // With no command to answer, nothing would set the result below and the wait would never end.
  if (!EditorBus::HasCommand(ClassName<DownloadAiDetailFileCommand>())) co_return;  // The editor has been closed.
  // Turns the command's callback into something to wait for. The request turns the command's own
  // waiting view off, as DownloadAll already shows one around the whole run.
  const CompletionSource<bool> done;
  EditorBus::Notify<DownloadAiDetailFileCommand>(
      DownloadAiDetailRequest{*detail, LevelFolder(folder, *entry), false, [done](bool ok) { done.SetResult(ok); }});
  const bool arrived = co_await done.GetTask();
  // The command reports success when each file it was given an address for has arrived. A reply
  // with only one address can therefore succeed and still leave the entry missing.
  if (arrived && !detail->metadata_url.empty() && !detail->tasks_url.empty()) std::erase(*missing, entry);
}

}  // namespace

void AiBatch::Show(AiBatchList entries, std::optional<std::string> folder) {
  entries_ = std::move(entries);
  folder_ = std::move(folder);
  // Comes last, so that listeners find the entries and their folder already matching.
  Changed.Invoke();
}

bool AiBatch::RequireEntries() const {
  if (entries_.empty()) Toast("请先导入关卡");
  return !entries_.empty();
}

std::optional<std::string> AiBatch::TitleFolder() const {
  // The title becomes part of a path, so it is checked before it is joined to the results folder.
  if (Paths::IsPlainName(Title)) return Paths::Combine(AiResultsPath(), Title);
  Toast(Title.empty() ? "请先输入标题" : "标题不能包含/符号");
  return std::nullopt;
}

void AiBatch::Import(std::string_view text) {
  if (text.empty()) return Toast("Please input level ids");
  Ids ids;
  for (const std::string& piece : Text::SplitAny(text, " ,\n\r", Text::Empties::Drop)) {
    const std::optional<int32_t> id = TryParse<int32_t>(piece);
    // One bad piece ends the whole import, and the entries shown before stay.
    if (!id) return Toast("Not a level id: " + piece);
    ids.push_back(*id);
  }
  RemoveOrderLevels(ids);
  // When order levels were all that was given, the present entries stay too.
  if (ids.empty()) return;

  AiBatchList entries;
  Ids not_submitted, modified;
  std::ranges::reverse(ids);
  for (const int32_t id : ids) {
    const LocalLevelInfo local = LevelDataProxy::Get()->GetLevelLocalVersion(id);
    // A version of -1 marks a level that was not submitted, and an edit time above 0 one that was
    // changed here since. Only a level with neither becomes an entry, named by its id and version.
    if (local.version == -1) {
      not_submitted.push_back(id);
    } else if (local.localEditAt > 0) {
      modified.push_back(id);
    } else {
      entries.push_back(std::make_shared<AiBatchRequest>(AiBatchRequest{AiLevelName(id, local.version)}));
    }
  }
  ReportUnpushed(not_submitted, modified);
  // The rest is shown even if some levels were left out. Without a folder, a poll before
  // submission saves nothing, so it cannot overwrite the file of the batch shown before.
  Show(std::move(entries), std::nullopt);
}

void AiBatch::ReloadHistory() {
  // Starts again from the placeholder, so batches whose folders are gone drop out.
  history_ = {{std::string(kHistoryPlaceholder), {}}};
  for (const std::string& title : Files::ListDirectories(AiResultsPath())) {
    const std::string path = Paths::Combine(AiResultsPath(), title, kBatchFile);
    if (!Files::Exists(path)) continue;
    try {
      history_.Add(title, Deref(ReadAiJson<AiBatchList>(Files::ReadText(path)), "the batch"));
    } catch (const Error& error) {
      Log::Warning(Format("{0} is left out of the history: {1}", path, error.Message()));
    }
  }
}

void AiBatch::SelectHistory(const std::string& title) {
  Title = title;
  // The list is copied but its entries are shared, so polling the shown batch updates the history
  // as well.
  Show(history_.at(title), Paths::Combine(AiResultsPath(), title));
  Log::Info(Format("OnDropdownHistoryValueChanged: {0}, {1}", title, entries_.size()));
}

bool AiBatch::MaySubmit() const {
  const auto refuse = [](std::string_view toast) {
    Toast(toast);
    return false;
  };
  if (Title.empty()) return refuse("请输入标题");
  if (!RequireEntries()) return false;
  // The disk is asked too, so that a batch that the history had to leave out is not overwritten.
  const bool stored = Paths::IsPlainName(Title) && Files::Exists(Paths::Combine(AiResultsPath(), Title, kBatchFile));
  // The placeholder is a key of the history too, which is what keeps it from becoming a title.
  if (stored || history_.contains(Title)) return refuse("标题已存在，请重新输入");
  if (!AuthProxy::Get()->IsAuthenticated()) return refuse("请先登录");
  // Comes last and toasts for itself. Submit relies on this result when it takes the folder
  // without checking.
  return TitleFolder().has_value();
}

Task<> AiBatch::Submit() {
  if (!MaySubmit()) co_return;
  // Nothing waits between the check and this line, so Title is still the one that was checked.
  const std::string folder = *TitleFolder();
  // Better to fail now than with jobs running whose ids cannot be stored.
  Files::CreateDirectories(folder);
  folder_ = folder;
  const AiBatchList entries = entries_;
  // Filled in on a copy, so the Request of the window takes on nothing from this batch.
  AiRequestInfo request = Request;
  request.customer_id = AuthProxy::Get()->AuthName();
  request.group_id = NewGuid();
  request.jobs_group = Title;

  const auto submit = [self = shared_from_this(), request](Entry entry) { return self->SubmitOne(entry, request); };
  co_await WhileWaiting(ConcurrentRequestQueue::ExecuteAsync(entries, submit, kSubmissionsAtOnce));
  // Saved after the requests have been answered, so that the file holds the job ids. Refused
  // entries are stored with the others.
  SaveBatch(folder, entries);
  WriteOnce(Paths::Combine(folder, "group_id.txt"), request.group_id);
  WriteOnce(Paths::Combine(folder, kDateFile), Clock::Now().ToString(kDatePattern));
  AiBatchList refused = entries;
  std::erase_if(refused, [](const Entry& entry) { return entry->status != Failed; });
  refused.empty() ? Toast("全部提交完成") : ErrorToast("Not submitted: " + Text::Join(", ", refused));
  // Uses the title kept in the request, as Title may have been edited during the wait.
  AiRobotFeishuNotifier::SendBatchSubmitted(request.jobs_group, entries, request.task_total);
  // Reads new entry objects from the disk, which is why the list of this submission has to be put
  // back into the history afterwards.
  ReloadHistory();
  // Shared with the history, so that polling updates both.
  history_[request.jobs_group] = entries;
}

Task<> AiBatch::SubmitOne(Entry entry, AiRequestInfo request) {
  // The request is this job's own copy, so jobs submitted at the same time do not overwrite each
  // other's level name or strength.
  request.SetLevelName(entry->levelName);
  request.request_params.strength = entry->customParams;
  const ServerReply reply = co_await ETServer::AiRobotPlayLevel(WriteAiJson(request));
  // An entry from the history has its former job.
  entry->jobId.reset();
  entry->resultInfo.reset();
  try {
    if (const auto job = ReadAiJson<AiRequestInfoResponse>(reply.payload)) {
      entry->jobId = job->job_id;
      Log::Info(Format("AiRobotPlayLevelCommand Succ. lv:{0} job_id:{1} ", entry->levelName, reply.payload));
    } else {
      Log::Info(Format("AiRobotPlayLevelCommand fail. lv:{0} ", entry->levelName));
    }
  } catch (const FormatError&) {
    Log::Error("AiRobotPlayLevelCommand fail. lv:" + entry->levelName + " response:" + reply.payload);
  }
  // Both conditions count: a good reply may hold no job, and a job id may be read from a reply
  // that is not Ok.
  entry->status = reply.Ok() && entry->HasJob() ? Running : Failed;
  Changed.Invoke();
}

Task<> AiBatch::Poll() {
  if (!RequireEntries()) co_return;
  const AiBatchList entries = entries_;
  const auto polling = std::make_shared<Polling>();
  // Fixed for the whole poll, so choosing another batch meanwhile changes neither the folder that
  // is saved to nor the date that is sent.
  if (folder_) *polling = {*folder_, BatchDate(*folder_)};

  const auto poll = [self = shared_from_this(), polling](Entry entry) { return self->PollOne(entry, polling); };
  // Tells the listeners after each entry, not just at the end.
  const auto changed = [self = shared_from_this()](Entry, bool) { self->Changed.Invoke(); };
  co_await WhileWaiting(ConcurrentRequestQueue::ExecuteAsync(entries, poll, kPollsAtOnce, changed));
  Toast(
      Format("获取结果完成：{0} / {1}，失败：{2} / {1}", polling->successCount, entries.size(), polling->failedCount));
  if (!polling->folder.empty()) SaveBatch(polling->folder, entries);
}

Task<> AiBatch::PollOne(Entry entry, std::shared_ptr<Polling> polling) {
  // A completed job is final and is not asked about again.
  if (entry->status == Completed) co_return;
  if (!entry->HasJob()) {
    entry->status = Failed;
    co_return;
  }
  const ServerReply reply = co_await ETServer::AiRobotGetProgress(*entry->jobId);
  if (reply.Ok()) {
    Log::Info("AiRobotGetProgressCommand Succ. response=" + reply.payload);
    const auto progress = TryReadAiJson<AiJobProgressResponse>(reply.payload);
    // Progress that cannot be read counts as pending, not as failed, so it does not lead to the
    // detail request below.
    entry->status = progress ? StatusOfText(progress->status) : Pending;
    // The result is stored only on completion; figures of a job still running are dropped.
    if (entry->status == Completed) entry->resultInfo = progress;
  } else {
    Log::Warning(Format("AiRobotGetProgressCommand Fail. {0} {1}", reply.code, entry->levelName));
    entry->status = Failed;
  }
  // The detail is asked for only when the status is failed, which includes a progress request that
  // got no good reply.
  const bool known = entry->status != Failed || co_await UpdateByDetail(entry, polling->folder, polling->date);
  // Entries that returned early are in neither count. Of 10 entries, with 4 completed before and 1
  // without a job, the two counts add up to 5.
  ++(known ? polling->successCount : polling->failedCount);
}

Task<> AiBatch::Download() {
  if (!RequireEntries()) co_return;
  AiBatchList entries = entries_;
  // Thins out the copy only. An entry needs a job id here, but no completed status.
  std::erase_if(entries, std::not_fn(&AiBatchRequest::HasJob));
  if (entries.empty()) co_return Toast("没有可下载的完成结果");
  if (const auto folder = TitleFolder()) co_await DownloadAll(entries, *folder, "下载完成");
}

Task<> AiBatch::Redownload() {
  // Comes first because IncompleteDownloads gives an empty list for a bad title, which would then
  // be reported as nothing left to fetch.
  const auto folder = TitleFolder();
  if (!folder) co_return;
  const AiBatchList entries = IncompleteDownloads();
  if (entries.empty()) co_return Toast("没有需要重新下载的关卡");
  co_await DownloadAll(entries, *folder, "重新下载完成");
}

Task<> AiBatch::DownloadAll(AiBatchList entries, std::string folder, std::string done_toast) {
  // Starts with all entries, and DownloadOne removes those that arrive, so each way of failing is
  // reported without being recorded.
  const auto missing = std::make_shared<AiBatchList>(entries);
  const auto download = [folder, missing](Entry entry) { return DownloadOne(entry, folder, missing); };
  // Takes one level at a time, though the two files of a level may load together.
  co_await WhileWaiting(ConcurrentRequestQueue::ExecuteAsync(entries, download, 1));
  missing->empty() ? Toast(done_toast) : ErrorToast("下载失败的文件为：" + Text::Join(", ", *missing));
}

AiBatchList AiBatch::IncompleteDownloads() const {
  if (!Paths::IsPlainName(Title)) return {};
  AiBatchList incomplete;
  bool begun = false;
  for (const Entry& entry : entries_) {
    const std::string folder = Paths::Combine(AiResultsPath(), Title, entry->levelName);
    const bool metadata = Files::Exists(Paths::Combine(folder, AiAnalysis::kMetadataFile));
    const bool tasks = Files::Exists(Paths::Combine(folder, AiAnalysis::kTasksFile));
    // Looks at entries without a job as well, since a file of theirs also shows that a download
    // was made.
    begun = begun || metadata || tasks;
    if (entry->HasJob() && !(metadata && tasks)) incomplete.push_back(entry);
  }
  // With three jobs and no file on disk the list is empty; once one of them has both files, the
  // other two are listed.
  return begun ? incomplete : AiBatchList();
}

void AiBatch::Analyze() const {
  const auto folder = TitleFolder();
  if (!folder) return;
  if (!Files::DirectoryExists(*folder)) return Toast("结果目录不存在");
  const auto [levels, damaged_levels] = AiAnalysis::ExportCompletion(*folder);
  // Ends before the summary is made. The completion report has been written by then, with its
  // header alone.
  if (levels == 0) return Toast("没有可分析的结果");
  const std::vector<std::string> left_out = AiAnalysis::ExportTasksResultToCsv(*folder);
  // These levels are counted and exported like the others; only their step is replaced by 0.
  if (!damaged_levels.empty()) ReportError("Unreadable, so listed with 0 moves: " + Text::Join(", ", damaged_levels));
  if (!left_out.empty()) ErrorToast("Unreadable, so left out of the summary: " + Text::Join(", ", left_out));
  Log::Info(Format("AnalyzeResult: 共导出 {0} 个关卡", levels));
  Toast(Format("导出完成：{0} 个关卡", levels));
}

}  // namespace Match3Editor
