#include <atomic>
#include <future>

#include <gmock/gmock.h>
#include <httplib.h>

#include "platform/base/deployment.h"
#include "platform/base/format.h"
#include "platform/net/certificate_handler.h"
#include "platform/net/http.h"
#include "platform/net/loopback_listener.h"
#include "tests/support/child_process.h"
#include "tests/support/temp_dir.h"

namespace Engine {
namespace {

struct RefusingHandler : CertificateHandler {
  bool ValidateCertificate(std::string_view der) override {
    seen = der;
    return false;
  }
  std::string seen;
};

// A server for "localhost", whose certificate leads to the root by way of an intermediate.
class Certificates : public testing::Test {
 protected:
  void SetUp() override {
    Issue("root", {});
    Issue("middle", {"-CA", "root.pem", "-CAkey", "root.key"});
    Issue("localhost", {"-CA", "middle.pem", "-CAkey", "middle.key", "-addext", "subjectAltName=DNS:localhost"});
    const std::string chain = folder_.Write("chain.pem", folder_.Read("localhost.pem") + folder_.Read("middle.pem"));
    server_.emplace(chain.c_str(), folder_.Path("localhost.key").c_str());
    server_->Get("/", [](const httplib::Request&, httplib::Response& response) { response.body = "safe"; });
    const auto redirect = [](const httplib::Request& request, httplib::Response& response) {
      response.set_redirect(request.get_param_value("url"), 307);
    };
    server_->Get("/to", redirect).Post("/to", redirect);
    port_ = server_->bind_to_any_port("127.0.0.1");
    listening_ = std::async(std::launch::async, [this] { return server_->listen_after_bind(); });
  }
  void TearDown() override { server_->stop(); }

  void Issue(const std::string& name, std::vector<std::string> command) {
    command.insert(command.begin(), {"openssl", "req", "-x509", "-newkey", "ed25519", "-nodes", "-subj", "/CN=" + name,
                                     "-keyout", name + ".key", "-out", name + ".pem"});
    const auto result = Testing::RunProcess(command, {.directory = folder_.Path()});
    ASSERT_EQ(result.exit_code, 0) << result.output;
  }

  HttpResponse Get(std::string_view host, std::shared_ptr<CertificateHandler> handler = {}) const {
    return Fetch({.url = Format("https://{0}:{1}/", host, port_), .certificate = std::move(handler)});
  }

  Testing::TempDir folder_;
  std::optional<httplib::SSLServer> server_;
  int port_ = 0;
  std::future<bool> listening_;
};

TEST_F(Certificates, NeedATrustedChainTheRightNameAndTheHandlersConsent) {
  const auto standard = std::make_shared<CertificateHandler>();
  EXPECT_EQ(Get("localhost").failure, TransportFailure::Trust);
  EXPECT_EQ(Get("localhost", standard).failure, TransportFailure::Trust);

  const Deployment::Override settings(Format(R"({{"trustedCertificates": "{0}"}})", folder_.Path("root.pem")));
  EXPECT_EQ(Get("localhost").body, "safe");
  EXPECT_EQ(Get("localhost", standard).body, "safe");
  EXPECT_EQ(Get("127.0.0.1").failure, TransportFailure::Trust);
  EXPECT_EQ(Get("127.0.0.1", standard).failure, TransportFailure::Trust);

  const auto refusing = std::make_shared<RefusingHandler>();
  EXPECT_EQ(Get("localhost", refusing).failure, TransportFailure::Trust);
  EXPECT_THAT(refusing->seen, testing::HasSubstr("localhost"));
  EXPECT_FALSE(standard->ValidateCertificate(refusing->seen)) << "outside a handshake the intermediate is unknown";
  EXPECT_FALSE(standard->ValidateCertificate("not a certificate"));
}

TEST_F(Certificates, ARedirectNeverLeadsFromHttpsToHttp) {
  const Deployment::Override settings(Format(R"({{"trustedCertificates": "{0}"}})", folder_.Path("root.pem")));
  std::atomic<int> in_the_clear = 0;
  const LoopbackListener listener(0, [&](const IncomingRequest& request) {
    in_the_clear += request.path != "/to";
    return OutgoingReply{307, "", {{"Location", request.query.GetOr("url")}}};
  });
  const std::string plain = listener.Origin(), secure = Format("https://localhost:{0}", port_);
  const auto via = [](const std::string& origin, const std::string& url) {
    return origin + "/to?" + BuildQuery({{"url", url}});
  };
  EXPECT_EQ(Fetch({.url = via(plain, via(secure, secure))}).body, "safe");
  for (const std::string& url : {via(secure, plain), via(plain, via(secure, plain))}) {
    EXPECT_EQ(Fetch({"GET", url}).failure, TransportFailure::SecureChannel) << url;
    EXPECT_EQ(Fetch({"POST", url, {}, "keys"}).failure, TransportFailure::SecureChannel) << url;
  }
  EXPECT_EQ(in_the_clear, 0);
}

}  // namespace
}  // namespace Engine
