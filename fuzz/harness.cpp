/*
 * Sets up the engine with the sample content and hands inputs to the fuzz targets. Inputs collects
 * what a target starts from, and Run passes one input on, taking an Error as a normal outcome
 * while any other exception goes on to the caller.
 */
#include "fuzz/harness.h"

#include "app/registration.h"
#include "config/schemas/table_schema.h"
#include "editor/model/tables/tables.h"
#include "platform/base/errors.h"
#include "platform/base/files.h"
#include "platform/base/log.h"
#include "platform/base/paths.h"
#include "platform/reflect/type_registry.h"
#include "platform/scene/content.h"
#include "platform/vendor/audio/sound_output.h"

namespace Fuzz {

using namespace Engine;

Harness::Harness(std::string source_directory)
    : source_directory_(std::move(source_directory)), was_printing_(Log::SetPrinting(false)) {
  Types().Include(Match3::RegisterAllTypes);
  device_->home_directory = scratch_.Path("home");
  // Optional so that the world starts here and not among the members: by now the types are
  // registered and the home folder is redirected.
  world_.emplace();
  SoundOutput::Shared().SetDevice(nullptr);
  Resources::Library().Mount(std::make_shared<FolderSource>(SourcePath("content")));
  Match3Editor::Tables::Initialize({SampleTable("ItemConf"), SampleTable("LayerConf")});
}

Harness::~Harness() {
  // Ends the world while printing is still off; left to the member's own destruction, it would end
  // after printing is restored.
  world_.reset();
  Log::SetPrinting(was_printing_);
}

std::string Harness::SourcePath(std::string_view relative) const { return Paths::Combine(source_directory_, relative); }

std::shared_ptr<TextAsset> Harness::SampleTable(const std::string& name) const {
  const auto table = std::make_shared<TextAsset>(
      gen::conf::EncodeTable(name, Files::Read(SourcePath("content/config/" + name + ".textproto"))));
  table->SetName(name);
  return table;
}

std::vector<Bytes> Harness::SourceFiles(std::string_view folder, std::string_view ending) const {
  std::vector<Bytes> files;
  for (const std::string& name : Files::ListRecursive(SourcePath(folder))) {
    if (name.ends_with(ending)) files.push_back(Files::Read(Paths::Combine(SourcePath(folder), name)));
  }
  return files;
}

std::vector<Bytes> Harness::Inputs(const Target& target) const {
  std::vector<Bytes> inputs = target.seeds(*this);
  // The empty ending matches any name, so the whole corpus folder is taken. The bytes can be moved
  // out, as the list is a temporary that lives as long as the loop.
  for (Bytes& kept : SourceFiles("fuzz/corpus/" + target.name, "")) inputs.push_back(std::move(kept));
  return inputs;
}

void Harness::Run(const Target& target, const Bytes& input) const {
  try {
    target.run(*this, input);
  } catch (const Error&) {
    // The right answer to bad input.
  }
}

}  // namespace Fuzz
