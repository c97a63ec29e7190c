// lumo-codegen runs during the build. It links none of the host's libraries, so that a change to one of them does not
// generate everything anew.
#include <filesystem>
#include <fstream>
#include <iostream>

#include <CLI/CLI.hpp>

#include "tools/codegen/generators.h"

namespace Codegen {
namespace {

using Path = std::filesystem::path;

std::string ReadFile(const Path& path) {
  std::ifstream file(path, std::ios::binary);
  return {std::istreambuf_iterator<char>(file), {}};
}

// An unchanged file keeps its date, so that what includes it is not compiled again.
void UpdateFile(const Path& path, const std::string& text) {
  if (ReadFile(path) == text) return;
  std::ofstream file(path, std::ios::binary);
  if (!(file << text).flush()) throw std::runtime_error("cannot write " + path.string());
}

void Generate(const std::string& folder, const std::vector<std::string>& inputs, const Path& out) {
  std::filesystem::create_directories(out);
  std::vector<Schema> schemas;
  for (const Path input : inputs) {
    const std::string stem = input.stem().string();
    const Schema& schema = schemas.emplace_back(ReadSchema(ReadFile(input), folder + "/" + stem));
    UpdateFile(out / (stem + ".h"), ObjectFormsHeader(schema));
    UpdateFile(out / (stem + "_accessors.h"), AccessorsHeader(schema));
  }
  UpdateFile(out / "catalog.h", CatalogHeader(folder));
  UpdateFile(out / "catalog.cpp", CatalogSource(folder, schemas));
  UpdateFile(out / "types.h", TypesHeader(folder));
  UpdateFile(out / "types.cpp", TypesSource(folder, schemas));
}

}  // namespace
}  // namespace Codegen

int main(int argc, char** argv) try {
  CLI::App app("Writes the C++ of one folder of FlatBuffers schemas.", "lumo-codegen");
  app.failure_message([](const CLI::App*, const CLI::Error& error) { return error.what() + std::string("\n"); });
  std::string folder;
  std::string out;
  std::vector<std::string> inputs;
  app.add_option("--folder", folder, "The schemas' folder as it is included, such as formats/save")->required();
  app.add_option("--out", out, "Where to write")->required();
  app.add_option("schemas", inputs, "The .bfbs files from flatc")->required()->check(CLI::ExistingFile);
  CLI11_PARSE(app, argc, argv);
  Codegen::Generate(folder, inputs, out);
  return 0;
} catch (const std::exception& error) {
  std::cerr << "lumo-codegen: " << error.what() << '\n';
  return 1;
}
