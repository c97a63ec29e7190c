/*
 * Runs the packer from the command line: fills Pack::Options, hands them to PackContent and prints
 * one line on the result. Exit code 0 means a finished package, and 2 any failure, be it in the
 * arguments or in the content.
 */
#include <iostream>

#include <CLI/CLI.hpp>

#include "platform/base/errors.h"
#include "platform/base/format.h"
#include "tools/pack/pack.h"

int main(int argc, char** argv) {
  CLI::App app("Turns a content folder into one version of a package, to ship or to publish as an update.");
  Pack::Options options;
  app.add_option("content", options.content, "The content folder")->required();
  app.add_option("--version", options.version, "The version: for the hot update, a number that only grows")->required();
  app.add_option("--out", options.out, "The folder for the package's files; it may hold earlier versions")->required();
  app.add_option("--package", options.package, "The package's name")->capture_default_str();
  app.add_flag("--ship", options.ship,
               "To build into the application: leave out the on-demand bundles, and remove all other bundles and "
               "manifests from the output folder");
  try {
    app.parse(argc, argv);
    // The names bind to the members of Pack::Result by position, so their order must follow that
    // struct.
    const auto [manifest, new_bundles, new_bytes] = Pack::PackContent(options);
    std::cout << Engine::Format("{0} {1}: {2} files in {3} bundles, {4} of them new ({5:N0} bytes)\n", manifest.package,
                                manifest.version, manifest.files.size(), manifest.bundles.size(), new_bundles,
                                new_bytes);
    return 0;
  } catch (const CLI::Success& help) {
    // A request for help arrives as an exception too, and must be caught before the handler below
    // would report it as a failure.
    return app.exit(help);
  } catch (...) {
    std::cerr << "lumo-pack: " << Engine::ErrorMessage(std::current_exception()) << '\n';
    return 2;
  }
}
