/*
 * Registers the application's types, pairs them with the declarations file and writes the
 * resulting pages to a folder. It exits with 0 on success or after help, and with 2 on any
 * failure.
 */
#include <iostream>

#include <CLI/CLI.hpp>

#include "app/registration.h"
#include "platform/base/errors.h"
#include "platform/base/files.h"
#include "platform/base/paths.h"
#include "platform/reflect/type_registry.h"
#include "tools/reference/reference.h"

using namespace Engine;

int main(int argc, char** argv) {
  CLI::App app("Writes the script reference.");
  std::string declarations, folder;
  app.add_option("declarations", declarations, "The file that declarations.py wrote")->required();
  app.add_option("folder", folder, "Where to write its pages")->required();
  try {
    app.parse(argc, argv);
    // The registry must be filled before WritePages goes through it. The declarations are read
    // before that call as well, so a damaged file stops the run with no page written.
    Types().Include(Match3::RegisterAllTypes);
    for (const auto& [name, page] : Reference::WritePages(Types(), Reference::ReadDeclarations(declarations)))
      Files::Write(Paths::Combine(folder, name), page, {.durable = false});
    return 0;
  } catch (const CLI::Success& help) {
    return app.exit(help);
  } catch (...) {
    std::cerr << "lumo-reference: " << ErrorMessage(std::current_exception()) << '\n';
    return 2;
  }
}
