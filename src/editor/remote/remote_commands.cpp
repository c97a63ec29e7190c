/*
 * Runs the editor's commands for the account and the level server. The longer ones are coroutines:
 * they ask ETServer, deal with the reply, and end in a notification for the rest of the editor or
 * in a message about the failure. Both pushes need a signed-in author, and once the server has
 * accepted they read the local version table again, change it and save it. The first list pull is
 * kept in the World, so that a later one can replace it.
 */
#include "editor/remote/remote_commands.h"

#include "editor/model/level/flat_buffers_help.h"
#include "editor/model/state/level_data_proxy.h"
#include "editor/model/time_stamps.h"
#include "editor/remote/ai/ai_commands.h"
#include "editor/remote/auth_proxy.h"
#include "editor/remote/feedback.h"
#include "editor/remote/levels/level_sync.h"
#include "editor/remote/server/level_upload_object.h"
#include "editor/remote/work_under_overlay.h"
#include "formats/level/server_accessors.h"
#include "platform/base/clock.h"
#include "platform/base/format.h"
#include "platform/base/log.h"
#include "platform/base/text.h"
#include "platform/scene/take_result.h"
#include "platform/scene/waits.h"
#include "platform/scene/world.h"

namespace Match3Editor {

using namespace Engine;
using namespace gen::fbs;

namespace {

using Upload = std::shared_ptr<ETServer::LevelUploadObject>;

// Shows the toast itself, so a caller has only to stop, or to add its own failure notice.
bool RequireAuthor() {
  if (AuthProxy::Get()->IsAuthenticated()) return true;
  Toast("No author, login first..");
  return false;
}

// Points into the reply. Nothing for a failure, which damaged bytes turn the reply into.
std::optional<LevelDataList> ReadList(ServerReply& reply) {
  try {
    if (reply.Ok()) return LevelDataList::GetRootAsLevelDataList(reply.payload);
  } catch (const Error&) {
    reply = ServerReply::OfCurrentError();
  }
  // Reached by a failed reply and by a caught error alike; in both cases `reply` holds the code
  // and the text for the caller to show.
  return std::nullopt;
}

// Unpacks a single record, so that a long list can be worked through in pieces. The index must be
// below ListLength().
std::shared_ptr<LevelDataT> RecordAt(const LevelDataList& list, size_t index) {
  return list.List(static_cast<int32_t>(index)).value().UnPack();
}

// Null when the record holds no level.
std::shared_ptr<const Bytes> FileOf(const LevelDataT& record) {
  try {
    // Reading the level and writing it again finds damaged data here, before anything is stored,
    // and gives the file in the editor's own encoding.
    const LevelPtr level = FlatBuffersHelp::Deserialize(Formats::ViewOf(record.Data));
    return level ? std::make_shared<const Bytes>(FlatBuffersHelp::Serialize(*level)) : nullptr;
  } catch (const Error&) {
    return nullptr;
  }
}

// What the server has stored must be recorded even if the editor was closed, or opened anew, in the meantime.
std::shared_ptr<LevelDataProxy> PresentOr(const std::shared_ptr<LevelDataProxy>& former) {
  const auto present = EditorBus::RetrieveProxy<LevelDataProxy>();
  return present ? present : former;
}

// TakeLevel stands inside the try block, so an Error while the level is taken over is reported in
// the same way as a refusal by the server.
Task<> PullLevel(int32_t id) {
  ServerReply reply = co_await WhileWaiting(ETServer::GetLevel(id));
  try {
    if (reply.Ok()) {
      ETServer::TakeLevel(id, reply.payload);
      co_return Log::Info("PullLevelCommand Succ.");
    }
  } catch (const Error&) {
    reply = ServerReply::OfCurrentError();
  }
  Log::Error(Format("PullLevelCommand Fail. {0} {1}", reply.code, reply.payload));
  ErrorToast(Format("Pull of level {0} failed. {1}", id, reply.payload));
}

// Shows no overlay of its own while the server is silent. PullLevelListCommand wraps the task in
// WhileWaiting, and PullFirstLevelList covers just the first seconds.
Task<> PullLevelList(bool with_meta) {
  Log::Info("PullLevelListCommand Start.");
  ServerReply reply = co_await TakeResult(ETServer::GetList(with_meta));
  const std::optional<LevelDataList> records = ReadList(reply);
  if (!records) {
    Toast(reply.payload);
    co_return Log::Info(Format("PullLevelListCommand Failure: {0}", reply.payload));
  }
  std::vector<RemoteLevelInfo> list;
  // The list grows by push_back, which relies on the records being read one after the other. The
  // lambda may refer to local variables because the task waits here until the work is done.
  co_await WorkUnderOverlay("Reading the list", records->ListLength(),
                            [&](size_t index) { list.push_back(ETServer::InfoOf(*RecordAt(*records, index))); });
  // The size is in whole units of 1024 bytes: 5000 bytes are logged as 4.
  Log::Info(Format("PullLevelListCommand Success: size = {0}", reply.payload.size() / 1024));
  EditorBus::Notify(Notifications::LevelListUpdate, std::move(list));
}

// Lives in the World, so that the next PullFirstLevelList finds the pull that is still running.
struct FirstList {
  TaskHandle pull;
};

// A list that comes soon must not interrupt what the designer has just begun, and a silent server must not keep him
// from the local levels.
Task<> CoverAtFirst(TaskHandle pull) {
  constexpr double kLongestSeconds = 5;
  const WaitingHold hold;
  const double end = Clock::RealSeconds() + kLongestSeconds;
  // After five seconds only the cover goes away. The pull runs on, and its list still arrives by
  // LevelListUpdate.
  co_await Until([&] { return pull.IsDone() || Clock::RealSeconds() >= end; });
}

// This list comes unasked. A later sign-in need not wait for the silence to end.
void PullFirstLevelList() {
  TaskHandle& pull = World::Get<FirstList>().pull;
  // Without the stop, two pulls could both announce a list, and the older one might come last.
  pull.Stop();
  pull = PullLevelList(true);
  CoverAtFirst(pull);
}

Task<> PullSelectedLevels(std::string ids) {
  Log::Info("PullSelectedLevelsCommand/> begin");
  // Held until the coroutine ends, so the early return for a failed reply releases it too.
  const WaitingHold hold;
  ServerReply reply = co_await TakeResult(ETServer::GetSelectedLevels(ids));
  const std::optional<LevelDataList> records = ReadList(reply);
  Log::Info(Format("PullSelectedLevelsCommand/> ret={0} msg={1}", reply.code,
                   records ? Format("{0} bytes", reply.payload.size()) : reply.payload));
  if (!records) co_return ErrorToast("The levels could not be fetched. " + reply.payload);

  Log::Info(Format("PullSelectedLevelsCommand/> levelList.length={0}", records->ListLength()));
  constexpr int32_t kReaders = 4;
  // Has its full size from the start. With several readers each call then writes only its own
  // element, and none is moved by growth.
  std::vector<FetchedLevel> levels(records->ListLength());
  const auto read = [&](size_t index) {
    const auto record = RecordAt(*records, index);
    levels[index] = {ETServer::InfoOf(*record), FileOf(*record)};
  };
  co_await WorkUnderOverlay("Reading levels", levels.size(), read, kReaders);
  // Any other would go over the local one unasked.
  const std::vector<std::string> asked = Text::Split(ids, ",");
  // Ids are compared as text. For "12,15" a level 16 is dropped, and an id written as "015" would
  // not match level 15.
  std::erase_if(levels, [asked = OrderedSet<std::string>(asked.begin(), asked.end())](const FetchedLevel& level) {
    return !asked.contains(ToText(level.id));
  });
  // The ids are gathered before the damaged levels are erased, as they could not be named in the
  // toast afterwards.
  std::vector<int32_t> damaged;
  for (const FetchedLevel& level : levels) {
    if (level.file) continue;
    Log::Info(Format("PullSelectedLevelsCommand/> list{0} is null", level.id));
    damaged.push_back(level.id);
  }
  std::erase_if(levels, [](const FetchedLevel& level) { return !level.file; });
  if (!damaged.empty()) ErrorToast("Damaged on the server, and not fetched: " + Text::Join(",", damaged));
  Log::Info("PullSelectedLevelsCommand/> final");
  // Sent even when no level is left, so a handler must cope with an empty list.
  EditorBus::Notify(Notifications::LevelSetUpdate, std::move(levels));
}

// The task belongs to no window, since the game's picture is taken with the whole editor switched off.
Task<> PushLevel(Upload upload) {
  const int32_t id = upload->LevelId();
  const auto failed = [id](const std::string& why) {
    EditorBus::Notify(Notifications::LevelPushFailed, LevelFailure(id, why));
  };
  if (!RequireAuthor()) co_return failed("Nobody is signed in.");
  Log::Info("PushLevelCommand Start.");
  // Read once before the waits, so that the name sent to the server and the one in the
  // notification agree even if the sign-in changes meanwhile.
  const std::string author = AuthProxy::Get()->AuthName();
  auto proxy = LevelDataProxy::Get();
  LocalLevelInfo pushed;
  try {
    // The file may be one that another editor has saved.
    proxy->RefreshLocalVersion();
    // Remembers which state of the file goes up. After the reply it is compared with the state
    // then present, to tell whether the level was saved again in between.
    pushed = proxy->GetLevelLocalVersion(id);
    upload->LoadLevelMeta();
    upload->LoadEditPreview("log/edit_pic.jpg");
    co_await upload->LoadGamePreviewAsync("log/game_pic.jpg");
  } catch (...) {
    // Nothing has been sent to the server at this point, so an error while the upload is prepared
    // simply ends in LevelPushFailed.
    const std::string why = ErrorMessage(std::current_exception());
    Log::Error(Format("Level {0} cannot be pushed: {1}", id, why));
    co_return failed(why);
  }

  const ServerReply reply = co_await WhileWaiting(ETServer::SetLevel(*upload, author));
  if (!reply.Ok()) {
    Log::Error("PushLevelCommand Fail");
    co_return failed(reply.payload);
  }
  Log::Info("PushLevelCommand Succ");
  proxy = PresentOr(proxy);
  // The server has the version by now. An error in the local table is therefore logged and does
  // not turn the push into a failure.
  CatchAndLog([&] {
    proxy->RefreshLocalVersion();
    const LocalLevelInfo present = proxy->GetLevelLocalVersion(id);
    // Say the server answers with version 8. If the file is still the one pushed, its local
    // version becomes 8. If it has a newer local edit, it keeps its change mark and only notes
    // that it replaces 8. Otherwise its entry stays as it is.
    if (present.IsOfSameFile(pushed)) {
      proxy->SetLocalVersion(id, reply.version, present.saveTime);
    } else if (present.localEditAt > 0) {
      // Another editor has saved it meanwhile, and that is still to be pushed.
      proxy->LocalLevelVersion[id].replaces = reply.version;
    }
    proxy->SaveLocalVersion();
  });

  const std::string key = ETServer::OssKeyOf(id, reply.version);
  // A failed copy to storage shows in the toast and the log only; LevelSyncDone is sent all the
  // same, because the level itself is on the server.
  const bool stored = co_await WhileWaiting(ETServer::OssPut(key, upload->Data()));
  Toast(Format("OSS-Upload  {0} {1}", key, stored));
  Log::Info(Format("OSS-Upload {0} {1}", key, stored));
  EditorBus::Notify(Notifications::LevelSyncDone, RemoteLevelInfo{.id = id,
                                                                  .version = reply.version,
                                                                  .saveTime = TimeStamps::GetUnixTime(),
                                                                  .author = author,
                                                                  .comment = upload->Comment()});
}

Task<> PushComment(int32_t id, std::string comment) {
  if (!RequireAuthor()) co_return;
  // Fetched before the wait, so that PresentOr has a proxy to fall back on if the editor is closed
  // before the reply comes.
  auto proxy = LevelDataProxy::Get();
  Log::Info("PushCommentLevelCommand Start.");
  const ServerReply reply = co_await WhileWaiting(ETServer::SetComment(id, comment));
  if (!reply.Ok()) {
    Log::Error(Format("PushCommentLevelCommand fail, {0}.", reply.payload));
    co_return ErrorToast("Push of the comment failed. " + reply.payload);
  }
  Log::Info("PushCommentLevelCommand Succ.");
  proxy = PresentOr(proxy);
  // Read again after the wait and before the change, so that the comment goes into the table's
  // present state and not into the one from before the request.
  proxy->RefreshLocalVersion();
  proxy->SetLocalComment(id, comment);
  proxy->SaveLocalVersion();
  EditorBus::Notify(Notifications::LevelPushCommentDone, RemoteLevelInfo{.id = id, .comment = comment});
}

}  // namespace

void StartAuthCommand::Execute(const Notification&) { AuthProxy::Get()->Start(); }

void EraseAuthCommand::Execute(const Notification&) { AuthProxy::Get()->Erase(); }

void FirstAuthCommand::Execute(const Notification&) { PullFirstLevelList(); }

void OnEditorStartCommand::Execute(const Notification&) {
  LevelDataProxy::Get()->OnEditorStart();
  // Without a sign-in no list is pulled here; FirstAuthCommand does that later.
  if (!AuthProxy::Get()->IsAuthenticated()) return EditorHost::Current()->ShowWindow("AuthView");
  PullFirstLevelList();
}

void PullLevelCommand::Execute(const Notification& note) { PullLevel(note.Body<int32_t>()); }

void PullLevelListCommand::Execute(const Notification& note) { WhileWaiting(PullLevelList(note.Body<bool>())); }

void PullSelectedLevelsCommand::Execute(const Notification& note) { PullSelectedLevels(note.Body<std::string>()); }

void PushLevelCommand::Execute(const Notification& note) {
  // Checks the pointer before the task begins, since PushLevel uses it in its first line.
  Deref(note.Body<Upload>(), "the level to push");
  PushLevel(note.Body<Upload>());
}

void PushCommentLevelCommand::Execute(const Notification& note) {
  // These refer to the note's body. PushComment takes its own copy of the comment, which it needs
  // after its waits, when the note may be gone.
  const auto& [id, comment] = note.Body<LevelComment>();
  PushComment(id, comment);
}

void RegisterRemoteCommands() {
  EditorBus::RegisterCommand<StartAuthCommand, EraseAuthCommand, FirstAuthCommand, OnEditorStartCommand,
                             PullLevelCommand, PullLevelListCommand, PullSelectedLevelsCommand, PushLevelCommand,
                             PushCommentLevelCommand, AiRobotPlayLevelCommand, AiRobotGetProgressCommand,
                             AiRobotResultCommand, AiRobotResultDetailCommand, DownloadAiDetailFileCommand>();
}

}  // namespace Match3Editor
