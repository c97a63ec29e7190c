/*
 * Brings levels of the outside game into the editor. The operation downloads a single level and
 * imports it into the open one, keeping its progress in result_. For many levels,
 * ConvForeignToPrepare writes numbered level files and ConvForeignToEditor reads those same files.
 * PullForeignStep writes to the same folder but puts "ql_" before the number, so
 * ConvForeignToEditor does not pick up what it downloads.
 */
#include "editor/remote/levels/foreign_levels.h"

#include "editor/model/level/flat_buffers_help.h"
#include "editor/model/state/level_data_proxy.h"
#include "editor/remote/feedback.h"
#include "platform/base/deployment.h"
#include "platform/base/files.h"
#include "platform/base/log.h"
#include "platform/base/random.h"
#include "platform/base/text.h"
#include "platform/net/web_request.h"
#include "platform/scene/waits.h"

namespace Match3Editor {

using namespace Engine;

namespace {

constexpr int32_t kLastNumber = 950;
constexpr std::string_view kDownloadFolder = "../quillet_levels";
constexpr std::string_view kSourceFolder = "../ql2m3/m3";

// The number may be text that the designer typed, so it is encoded before it goes into the
// address.
std::shared_ptr<WebRequest> RequestLevel(std::string_view folder, std::string_view number) {
  const std::string host = Deployment::Host("static");
  return WebRequest::Get(Format("{0}/static/m3/{1}/{2}.json", host, folder, Text::PercentEncode(number)))->Send();
}

// As it was read: building the runtime form would set the computed targets' counts to 0.
void WriteAsLevelFile(std::string_view json, std::string_view path) {
  FlatBuffersHelp::Serialize(Deref(LevelMeta::Deserialize(json, false), "the level"), path);
}

std::string PreparedPath(int32_t number) { return Format("{0}/{1}.bytes", kDownloadFolder, number); }

}  // namespace

namespace ViewOperations {

Task<> ImportForeignLevelOperation::Invoke(Prompt prompt) {
  result_ = EResult::Running;
  const std::string answer = (co_await prompt("Input QL level id (1-950)\n(0:random)", "0")).value_or("");
  // Cancelling and an empty answer both count as Abolish.
  if (answer.empty()) {
    result_ = EResult::Abolish;
    co_return;
  }
  // Only the exact text "0" draws a number; any other answer goes to the server as it was typed,
  // with no check of its range.
  co_await Import(answer == "0" ? ToText(Random::Shared().Range(1, kLastNumber + 1)) : answer);
}

Task<> ImportForeignLevelOperation::Import(std::string import_id) {
  result_ = EResult::Running;
  import_id_ = std::move(import_id);
  try {
    const auto request = RequestLevel("qn-level", import_id_);
    co_await request;
    if (request->ResponseCode() != 200) throw IoError(request->ErrorText());
    // Stored before the import, so Json() still has the text when ImportLevel throws.
    json_ = request->Text();
    LevelDataProxy::Get()->ImportLevel(json_);
    result_ = EResult::Success;
  } catch (const Engine::Error& error) {
    result_ = EResult::Failure;
    error_ = error.Message();
  }
}

}  // namespace ViewOperations

Task<> PullForeignStep(int32_t c, int32_t e) {
  const WaitingHold hold;
  for (; c < e; ++c) {
    const auto request = RequestLevel("ql-level", ToText(c));
    co_await request;
    const int32_t status = request->ResponseCode();
    const std::string path = Format("{0}/ql_{1}.bytes", kDownloadFolder, c);
    // A download that cannot be turned into a level file is not stored either, and its toast then
    // reads "failure - 200".
    const bool stored = status == 200 && CatchAndLog([&] { WriteAsLevelFile(request->Text(), path); });
    Toast(stored ? Format("Get QL Lv.{0} success", c) : Format("Get QL Lv.{0} failure - {1}", c, status), 1);
  }
}

void ConvForeignToPrepare(int32_t c, int32_t e) {
  const WaitingHold hold;
  for (; c < e; ++c) {
    // An error ends the run here, and the files written before it stay.
    WriteAsLevelFile(Files::ReadText(Format("{0}/{1}.json", kSourceFolder, c)), PreparedPath(c));
    Log::Info(Format("Conv Quillet Level - {0}.json", c));
  }
}

void ConvForeignToEditor(int32_t c, int32_t e) {
  const WaitingHold hold;
  FilesById files;
  // The offset turns number 7 into level 2007, and the log below shows the id with the offset.
  for (; c < e; ++c) files.insert_or_assign(c + kForeignIdOffset, Files::Read(PreparedPath(c)));
  LevelDataProxy::Get()->SaveChanges(files);
  for (const int32_t id : files.Keys()) Log::Info(Format("Conv Quillet Level - {0}.json", id));
}

}  // namespace Match3Editor
