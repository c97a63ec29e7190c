/*
 * Builds the editor's binary tables and levels from the text files in the source tree, encoding
 * them afresh at each call. LoadSampleTables hands the results to Tables, and InstallSampleLevel
 * saves one through LevelRepository.
 */
#include "tests/support/editor/sample_levels.h"

#include "config/schemas/table_schema.h"
#include "editor/model/level/flat_buffers_help.h"
#include "editor/model/level/level_json.h"
#include "editor/model/level/level_repository.h"
#include "editor/model/tables/tables.h"
#include "platform/base/files.h"
#include "platform/scene/asset.h"
#include "tests/support/paths.h"

namespace Testing {

using namespace Engine;
using namespace Match3Editor;

Bytes SampleTable(std::string_view name) {
  return gen::conf::EncodeTable(name, Files::ReadText(SourcePath(Format("content/config/{0}.textproto", name))));
}

void LoadSampleTables() {
  std::vector<std::shared_ptr<TextAsset>> files;
  for (const char* name : {"ItemConf", "LayerConf"}) {
    // Each asset carries its table's name, because Tables receives them as a plain list.
    files.emplace_back(std::make_shared<TextAsset>(SampleTable(name)))->SetName(name);
  }
  Tables::Initialize(files);
}

Bytes SampleLevel(int32_t id) {
  const std::string json = Files::ReadText(SourcePath(Format("content/editor/levels/{0}.json", id)));
  // The JSON passes through a LevelMeta, so the bytes follow the editor's own model of a level.
  return FlatBuffersHelp::Serialize(*FromJson<LevelMeta>(json));
}

void InstallSampleLevel(int32_t id) { LevelRepository::SaveBinary(id, SampleLevel(id)); }

}  // namespace Testing
