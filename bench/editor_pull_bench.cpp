/*
 * Times a pull of 20,000 levels from a local server into the level list window, against merely
 * decoding the same reply and writing its files. One reply is built beforehand and serves both
 * sides. Each round moves to an empty home, then either runs world frames until the levels have
 * arrived or does the bare work. The pull also records its longest frame, which the last measure
 * reads, so that measure has to come after the timed rounds.
 */
#include <fstream>
#include <thread>

#include <fcntl.h>
#include <unistd.h>

#include "bench/bench.h"
#include "editor/model/le_path_utility.h"
#include "editor/model/level/flat_buffers_help.h"
#include "editor/model/level/level_json.h"
#include "editor/model/state/level_data_proxy.h"
#include "editor/panels/level_list/le_level_list_panel.h"
#include "editor/panels/level_list/level_list_types.h"
#include "editor/remote/auth_proxy.h"
#include "editor/remote/levels/level_repo.h"
#include "editor/remote/remote_commands.h"
#include "formats/level/server.h"
#include "platform/base/deployment.h"
#include "platform/base/device.h"
#include "platform/base/files.h"
#include "platform/base/log.h"
#include "platform/reflect/type_registry.h"
#include "platform/scene/content.h"
#include "platform/scene/world.h"
#include "tools/servers/local_servers.h"
#include "tools/servers/sample_levels.h"

namespace {

using namespace Engine;
using namespace gen::fbs;
using namespace Match3Editor;

constexpr int32_t kLevels = 20'000;

// The server's answer both to the list and to the set of all levels: the samples, by turns.
Bytes ReplyWithAllLevels() {
  std::vector<Bytes> samples;
  for (const std::string_view json : Servers::SampleLevels()) {
    samples.push_back(FlatBuffersHelp::Serialize(*FromJson<LevelMeta>(json)));
  }
  const LevelDataListT list{MakeList<std::shared_ptr<LevelDataT>>()};
  for (uint32_t id = 1; id <= kLevels; ++id) {
    const auto record = list.List->emplace_back(std::make_shared<LevelDataT>());
    record->Id = id;
    record->Version = 1;
    record->Author = "designer";
    record->Data = Formats::ToByteList(samples[id % samples.size()]);
  }
  // The list is serialised first and then wrapped as bytes in the response, so DecodeAndWrite has
  // to unpack it in two steps as well.
  return Formats::Serialize(LevelDataRespT{.Data = Formats::ToByteList(Formats::Serialize(list))});
}

// Flushes the whole file system that holds the folder; the descriptor only tells syncfs which one.
// MoveToNewHome calls it untimed, so that a round does not pay for earlier writes, while
// DecodeAndWrite calls it as part of the work that is timed.
void SyncDisk() {
  const int folder = open(LEPathUtility::GetLevelRootPath().c_str(), O_RDONLY);
  syncfs(folder);
  close(folder);
}

// A home of its own for each round: a file system is slow to make files where many have just been deleted.
void MoveToNewHome(const std::string& parent) {
  // Static, so that each call in the process gets a new directory: parent/1, then parent/2 and so
  // on.
  static int32_t homes = 0;
  Device::Settings().home_directory = Format("{0}/{1}", parent, ++homes);
  Files::CreateDirectories(LEPathUtility::GetLevelRootPath());
  SyncDisk();
}

void DecodeAndWrite(std::string_view reply) {
  const std::string folder = LEPathUtility::GetLevelRootPath();
  const auto envelope = Formats::Deserialize<LevelDataRespT>(reply);
  const auto list = Formats::Deserialize<LevelDataListT>(Formats::ViewOf(envelope->Data));
  for (const auto& record : *list->List) {
    // A view into the record, so the floor decodes and writes the bytes without another copy.
    const std::string_view file = Formats::ViewOf(record->Data);
    Bench::Keep(FlatBuffersHelp::Deserialize(file));
    std::ofstream(Format("{0}/{1}.bytes", folder, record->Id), std::ios::binary) << file;
  }
  SyncDisk();
}

struct PullTimes {
  // Both fields are in seconds.
  double whole = 0;
  double longest_frame = 0;
};

// From asking for the list until the window has its rows.
PullTimes PullIntoWindow() {
  const World world;
  Resources::Library().Mount(std::make_shared<FolderSource>(LUMO_SOURCE_DIR "/content"));
  const auto canvas = Instantiate(Resources::Library().LoadTemplate("ui/canvas"));
  const auto window =
      Instantiate(Resources::Library().LoadTemplate("editor/windows/LELevelListPanel"), canvas->GetTransform())
          ->GetComponent<LELevelListPanel>();
  EditorBus::Setup();
  RegisterRemoteCommands();
  EditorBus::RegisterProxy(std::make_shared<AuthProxy>());
  EditorBus::RegisterProxy(std::make_shared<LevelDataProxy>());
  EditorBus::RegisterMediator(std::make_shared<LELevelListPanelMediator>("list", window));

  PullTimes times;
  // The world, the window and the proxies are ready by now, so only the pull itself is timed.
  times.whole = Bench::Seconds([&] {
    EditorBus::Notify<PullLevelListCommand>(true);
    // Stops after 100,000 frames if no level arrives, which with the pauses is at least 200
    // seconds. The pause counts towards the whole time but not towards the longest frame, as it
    // lies outside the inner timing.
    for (int32_t frame = 0; LevelRepo::Count() == 0 && frame < 100'000; ++frame) {
      times.longest_frame = std::max(times.longest_frame, Bench::Seconds(World::RunFrame));
      std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
  });
  // The reply gives every level version 1, so asking for the highest id tells a finished pull from
  // one that ran into the frame limit or stopped short.
  if (LevelDataProxy::Get()->GetLevelLocalVersion(kLevels).version != 1) throw IoError("the pull has failed");
  return times;
}

}  // namespace

LUMO_BENCH(editor_pull, bench) {
  Types().Include(RegisterEditorLevelListTypes);
  const ScopeExit print_again([was_printing = Log::SetPrinting(false)] { Log::SetPrinting(was_printing); });
  // Taken before the rounds change the setting, so that their homes lie side by side in the
  // group's directory and not inside one another.
  const std::string home = Device::HomeDirectory();
  const Bytes reply = ReplyWithAllLevels();
  Servers::LocalServers servers(home + "/servers");
  std::vector<Bytes> ready;  // Copied beforehand, which is the server's work and not ours.
  // Hands out one prepared copy for each request by moving it, so `ready` must hold as many copies
  // as a round makes requests.
  servers.GetHost("tool").Post("*", [&](const Servers::Request&) {
    Servers::Reply answer{.body = std::move(ready.back())};
    ready.pop_back();
    return answer;
  });
  const Deployment::Override settings(servers.Settings());

  // Starts at a time that any real pull beats.
  PullTimes best{.whole = 1e9};
  const auto pull = [&] {
    // One copy for the list and one for the set of all levels. Assigning also drops a copy that an
    // earlier round left over.
    ready.assign(2, reply);
    MoveToNewHome(home);
    const PullTimes times = PullIntoWindow();
    // Whole time and longest frame are kept together, so the second measure compares two figures
    // of the same pull.
    if (times.whole < best.whole) best = times;
    return times.whole;
  };
  const auto floor = [&] {
    MoveToNewHome(home);
    return Bench::Seconds([&] { DecodeAndWrite(reply); });
  };
  bench.CompareTimes("pull 20,000 levels, against decoding and writing them", 2, pull, floor, 3);
  // Turns seconds into milliseconds. The goal lets the longest frame take up to a fifth of the
  // fastest pull.
  bench.CompareFigures("its longest frame, against the whole pull", 0.2, best.longest_frame * 1000, best.whole * 1000,
                       "ms");
}
