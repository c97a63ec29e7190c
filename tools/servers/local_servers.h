// The outside services, on loopback ports and on threads of their own, since some of their callers block.
//
// A service is a class in a file of its own, made from the LocalServers, that adds its routes to a host:
//
//   Webhook::Webhook(LocalServers& servers) : secret_(servers.Secret("webhook")) {
//     servers.GetHost("webhook").Post("/send", [this](const Request& request) { return Receive(request); });
//   }
//
// All handlers run one at a time, so a service needs no lock of its own. all_services.cpp lists those that lumo-servers
// runs; a test starts only those it needs, and then points the host at them:
//
//   LocalServers servers(folder.Path());
//   auto& webhook = servers.Start<Webhook>();
//   const Engine::Deployment::Override settings(servers.Settings());
#pragma once

#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/json_fwd.h"
#include "platform/base/ordered_map.h"
#include "tools/servers/host.h"

namespace Servers {

class LocalServers {
 public:
  // Services keep their data below this folder. Secrets and ports are kept there too, and so last from run to run.
  explicit LocalServers(std::string_view data_directory);
  ~LocalServers();

  // The service lives as long as the servers do.
  template <class Service, class... Args>
  Service& Start(Args&&... arguments) {
    const auto lock = Lock();
    const auto service = std::make_shared<Service>(*this, std::forward<Args>(arguments)...);
    services_.push_back(service);
    return *service;
  }

  // Starts the host on first use, and names it in the settings as "hosts.<name>".
  Host& GetHost(std::string_view name);
  // For a service with a listener of its own: the port that it had in the last run, or 0; and the one that it has now.
  uint16_t FormerPort(std::string_view name) const;
  void KeepPort(std::string_view name, uint16_t port) const;
  // Random letters and digits, named in the settings as "secrets.<name>".
  std::string Secret(std::string_view name, size_t length = 16);
  // Any other deployment setting, by its dotted key.
  void SetSetting(std::string_view key, const Engine::Json& value);
  // The JSON text of deployment settings that point at these servers.
  std::string Settings() const;
  void WriteSettings(std::string_view path) const;

  // ArgumentError if it would leave the data folder.
  std::string DataPath(std::string_view relative) const;
  // Keeps handlers out while a test looks at a service's state.
  [[nodiscard]] std::unique_lock<std::recursive_mutex> Lock() const { return std::unique_lock(mutex_); }

 private:
  std::string data_directory_;
  mutable std::recursive_mutex mutex_;
  std::unique_ptr<Engine::Json> settings_;
  std::vector<std::shared_ptr<void>> services_;
  Engine::OrderedMap<std::string, std::unique_ptr<Host>> hosts_;
};

void StartAllServices(LocalServers& servers);

}  // namespace Servers
