// An https server for "localhost", whose certificate leads to a root of its own by way of an intermediate.
#pragma once

#include <future>

#include <gtest/gtest.h>
#include <httplib.h>

#include "platform/base/format.h"
#include "tests/support/child_process.h"
#include "tests/support/temp_dir.h"

namespace Testing {

class SecureServer {
 public:
  explicit SecureServer(const std::function<void(httplib::Server& routes)>& add_routes) {
    // Each certificate is signed with files that the call before left in the folder, so the order
    // root, middle, localhost is fixed.
    Issue("root", {});
    Issue("middle", {"-CA", "root.pem", "-CAkey", "root.key"});
    Issue("localhost", {"-CA", "middle.pem", "-CAkey", "middle.key", "-addext", "subjectAltName=DNS:localhost"});
    // The server sends its own certificate first and the intermediate after it, but not the root,
    // which a client has to get from RootFile().
    const std::string chain = folder_.Write("chain.pem", folder_.Read("localhost.pem") + folder_.Read("middle.pem"));
    add_routes(server_.emplace(chain.c_str(), folder_.Path("localhost.key").c_str()));
    port_ = server_->bind_to_any_port("127.0.0.1");
    // The port is bound before this thread starts, so Origin() is right as soon as the constructor
    // returns.
    listening_ = std::async(std::launch::async, [this] { return server_->listen_after_bind(); });
  }
  ~SecureServer() { server_->stop(); }

  std::string Origin(std::string_view host = "localhost") const {
    return Engine::Format("https://{0}:{1}", host, port_);
  }
  std::string RootFile() const { return folder_.Path("root.pem"); }

 private:
  void Issue(const std::string& name, std::vector<std::string> command) {
    command.insert(command.begin(), {"openssl", "req", "-x509", "-newkey", "ed25519", "-nodes", "-subj", "/CN=" + name,
                                     "-keyout", name + ".key", "-out", name + ".pem"});
    const auto result = RunProcess(command, {.directory = folder_.Path()});
    ASSERT_EQ(result.exit_code, 0) << result.output;
  }

  TempDir folder_;
  std::optional<httplib::SSLServer> server_;
  int port_ = 0;
  // Declared last to be destroyed first: the future of std::async waits there for its thread,
  // which still uses server_.
  std::future<bool> listening_;
};

}  // namespace Testing
