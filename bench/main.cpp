/*
 * Runs the benchmark groups that match a filter and turns the outcome into the exit code.
 */
#include <iostream>

#include <CLI/CLI.hpp>

#include "bench/bench.h"
#include "platform/base/errors.h"

int main(int argc, char** argv) {
  CLI::App app("Measures the speed goals, each against a floor timed in the same run. Exits with 1 if one is missed.");
  std::string filter;
  app.add_option("--filter", filter, "Run only the groups whose names match this regular expression");
  try {
    app.parse(argc, argv);
    return Bench::RunGroups(filter) == 0 ? 0 : 1;
  } catch (const CLI::Success& help) {
    // CLI11 throws for --help too; the catch-all below would turn that into exit code 2.
    return app.exit(help);
  } catch (...) {
    std::cerr << "lumo-bench: " << Engine::ErrorMessage(std::current_exception()) << '\n';
    return 2;
  }
}
