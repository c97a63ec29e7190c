/*
 * Starts the local services, writes the settings that lead to them, and sleeps until a stop signal
 * comes. Serve owns the servers, so its return shuts them down in order before main gives the exit
 * code.
 */
#include <csignal>
#include <iostream>

#include <CLI/CLI.hpp>

#include "platform/base/errors.h"
#include "platform/base/log.h"
#include "tools/servers/local_servers.h"

namespace {

void Serve(const std::string& data_directory, std::string settings_file) {
  // Blocked before any thread starts, so that only the wait below receives them.
  sigset_t stop_signals;
  sigemptyset(&stop_signals);
  for (const int signal : {SIGINT, SIGTERM, SIGHUP}) sigaddset(&stop_signals, signal);
  pthread_sigmask(SIG_BLOCK, &stop_signals, nullptr);

  Servers::LocalServers servers(data_directory);
  Servers::StartAllServices(servers);
  if (settings_file.empty()) settings_file = servers.DataPath("settings.json");
  // Comes after the start, because the services add their hosts and secrets to the settings while
  // they are being made.
  servers.WriteSettings(settings_file);
  Engine::Log::Info("lumo-servers: ready; run lumo with --settings " + settings_file);

  int received = 0;
  // Taking the signal here, rather than dying of it, lets the destructor of servers run.
  sigwait(&stop_signals, &received);
}

}  // namespace

int main(int argc, char** argv) {
  CLI::App app("Runs every outside service of the game on loopback ports, until it is interrupted.");
  std::string data_directory;
  std::string settings_file;
  app.add_option("--data", data_directory, "The folder in which the services keep their data")->required();
  app.add_option("--settings", settings_file,
                 "Where to write, once all is ready, deployment settings that point at these servers "
                 "(default: settings.json in the data folder)");
  try {
    app.parse(argc, argv);
    Serve(data_directory, settings_file);
    return 0;
  } catch (const CLI::Success& help) {
    // CLI11 reports a call for help as an exception too. It must be caught ahead of the general
    // handler, which would turn it into exit code 2.
    return app.exit(help);
  } catch (...) {
    std::cerr << "lumo-servers: " << Engine::ErrorMessage(std::current_exception()) << '\n';
    return 2;
  }
}
