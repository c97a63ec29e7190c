// The sample game's element tables and levels, for tests of the editor.
#pragma once

#include <cstdint>
#include <string_view>

#include "platform/base/bytes.h"

namespace Testing {

// The file of "ItemConf" or "LayerConf", as the packer would encode it.
Engine::Bytes SampleTable(std::string_view name);
// Fills the editor's Tables from them.
void LoadSampleTables();

// The level file of content/editor/levels/<id>.json.
Engine::Bytes SampleLevel(int32_t id);
// Puts it into the editor's level folder.
void InstallSampleLevel(int32_t id);

}  // namespace Testing
