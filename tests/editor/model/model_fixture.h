// The editor without its windows: the sample tables, the bus, the commands and the proxy.
#pragma once

#include <gmock/gmock.h>

#include "editor/model/editor_host.h"
#include "editor/model/le_path_utility.h"
#include "editor/model/model_types.h"
#include "editor/model/state/editing_commands.h"
#include "editor/model/state/level_data_proxy.h"
#include "editor/model/tables/tables.h"
#include "platform/base/files.h"
#include "tests/support/editor/sample_levels.h"
#include "tests/support/scene/scene_test.h"

namespace Match3Editor {

// Writes notes from the bus and calls to the host into one list of lines, so a test can check
// their order across both.
class Recorder final : public Mediator, public EditorHost {
 public:
  Recorder() : Mediator("Recorder") {}

  std::vector<std::string_view> NotificationInterests() const override {
    using namespace Notifications;
    return {SetElement,  AddElement,  DelElement, CloseDetail, CopyCell,   HistoryChanged,  EditingUnDo,
            EditingReDo, LevelChange, LevelReset, SizeChange,  PageChange, LevelDataLoaded, LevelLocalChanged};
  }

  // A note is recorded by its name alone unless its body matters. The name is tested first because
  // the body has to be read as the type that belongs to that note.
  void HandleNotification(const Notification& note) override {
    std::string line = note.Name();
    if (line == Notifications::HistoryChanged) {
      line = Engine::Format("History {0},{1}", note.Body<IntPair>().first, note.Body<IntPair>().second);
    } else if (line == Notifications::AddElement || line == Notifications::DelElement) {
      const auto& cell = note.Body<UpdateElementArgs>();
      line = Engine::Format("{0} {1} {2},{3}", line.substr(0, 3), cell.Layer, cell.X, cell.Y);
    }
    lines_.push_back(line);
  }
  void ShowToast(std::string_view text, float) override { lines_.push_back(Engine::Format("Toast {0}", text)); }
  void TestLevel(int32_t id) override { lines_.push_back(Engine::Format("Test {0}", id)); }

  // Hands over the lines and leaves the list empty, so each call returns just what came since the
  // last one.
  std::vector<std::string> Take() { return std::exchange(lines_, {}); }

 private:
  std::vector<std::string> lines_;
};

// Each test gets a new fixture, with level 70 created and open on an empty record.
class ModelTest : public Testing::SceneTest {
 protected:
  ModelTest() : SceneTest({&RegisterEditorModelTypes}) {
    // The order matters: the tables and the bus come first, then the commands, the proxy and the
    // recorder, since the command that creates the level needs them in place. The last Take drops
    // the lines from this start.
    Testing::LoadSampleTables();
    EditorBus::Setup();
    RegisterEditingCommands();
    EditorBus::RegisterProxy(proxy = std::make_shared<LevelDataProxy>());
    EditorBus::RegisterMediator(heard);
    EditorHost::Install(heard);
    proxy->OnEditorStart();
    EditorBus::Notify<CreateLevelCommand>(kLevel);
    heard->Take();
  }

  static constexpr int32_t kLevel = 70;

  LevelMeta& Level() { return *proxy->RequireLevel(); }
  // Returns the same object that the command received. A test can therefore still change the
  // brush, as with Pick(37)->hp = 3, and the next Click paints it changed.
  static ItemPtr Pick(int32_t id) {
    ItemPtr brush = Tables::GetItemDefaultProperty(id);
    EditorBus::Notify<SelectElementCommand>(brush);
    return brush;
  }
  // Paints with the brush picked last and saves nothing.
  static void Click(int32_t x, int32_t y, int32_t page = 0) {
    EditorBus::Notify<PaintOneCommand>(PaintArgs{x, y, page});
  }
  // 0 for an empty cell.
  int32_t IdAt(int32_t x, int32_t y, std::string_view layer = "elements") {
    const ItemPtr item = Level().Get(x, y, layer, 0);
    return item ? item->id : 0;
  }
  // Reads from disk, so unsaved changes do not show here.
  static Engine::Bytes FileOf(int32_t id) { return Engine::Files::Read(LEPathUtility::GetBinaryLevelPath(id)); }

  std::shared_ptr<LevelDataProxy> proxy;
  const std::shared_ptr<Recorder> heard = std::make_shared<Recorder>();
};

}  // namespace Match3Editor
