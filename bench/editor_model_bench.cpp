/*
 * Measures one paint step, sent through the editor's bus, against serialising the level to JSON.
 * The setup goes from tables to bus, commands and proxy, and only then creates a level and fills
 * it, since Fill looks up layers and default properties in the tables. The same comparison runs
 * again after many more steps.
 */
#include "bench/bench.h"
#include "config/schemas/table_schema.h"
#include "editor/model/state/editing_commands.h"
#include "editor/model/state/level_data_proxy.h"
#include "editor/model/tables/tables.h"
#include "platform/base/files.h"
#include "platform/base/log.h"
#include "platform/scene/asset.h"
#include "platform/scene/world.h"

namespace {

using namespace Engine;
using namespace Match3Editor;

// The name serves three times: for the source file, for the table type to encode, and for the
// asset.
std::shared_ptr<TextAsset> TableFile(const std::string& name) {
  const std::string text = Files::ReadText(LUMO_SOURCE_DIR "/content/config/" + name + ".textproto");
  auto file = std::make_shared<TextAsset>(gen::conf::EncodeTable(name, text));
  file->SetName(name);
  return file;
}

// Three pages, with an element in every cell of every grid layer.
void Fill(LevelMeta& level) {
  while (level.PageCount() < 3) level.SetDefaultPage();
  // One number covers 9 columns, 11 rows and 3 pages: cell 200 is column 2, row 0 of page 2, as
  // 200 / 9 is 22 and 22 % 11 is 0.
  for (int32_t cell = 0; cell < 3 * 99; ++cell) {
    for (int32_t id : {1 + cell % 6, 18, 30, 55, 56, 57, 74}) {
      level.Set(cell % 9, cell / 9 % 11, Tables::GetLayerByElement(id)->name, Tables::GetItemDefaultProperty(id),
                cell / 99);
    }
  }
}

}  // namespace

LUMO_BENCH(editor_model, bench) {
  // The initialiser of the capture silences the log at once, and the body puts the earlier setting
  // back when the group ends.
  const ScopeExit print_again([was_printing = Log::SetPrinting(false)] { Log::SetPrinting(was_printing); });
  const World world;
  Tables::Initialize({TableFile("ItemConf"), TableFile("LayerConf")});
  EditorBus::Setup();
  RegisterEditingCommands();
  const auto proxy = std::make_shared<LevelDataProxy>();
  EditorBus::RegisterProxy(proxy);
  proxy->OnEditorStart();
  proxy->CreateLevel(1);
  Fill(*proxy->LevelMeta());

  const auto paint = [] { EditorBus::Notify<PaintOneCommand>(PaintArgs{4, 5, 1}); };
  const auto serialise = [&] { Bench::Keep(proxy->LevelMeta()->SerializeToJson(1)); };
  bench.Compare("paint on a full level of three pages", 3, paint, serialise);
  // If a step grew dearer with the number of steps before it, the second ratio would rise above
  // the first.
  for (int step = 0; step < 5000; ++step) paint();
  bench.Compare("the same after 5,000 more steps", 3, paint, serialise);
}
