/*
 * Checks which certificates the HTTP client accepts, how redirects treat encryption, and how often
 * root certificates are read. A local TLS server answers with a chain whose root is trusted only
 * while a test overrides the deployment settings to name its file. Requests go through the
 * blocking Fetch, or through a WebClient stepped on the test's own thread where the bytes which
 * that thread reads are counted. Those two tests skip themselves where the count is of no use.
 */
#include <atomic>
#include <fstream>

#include <gmock/gmock.h>

#include "platform/base/deployment.h"
#include "platform/base/files.h"
#include "platform/base/format.h"
#include "platform/net/certificate_handler.h"
#include "platform/net/http.h"
#include "platform/net/loopback_listener.h"
#include "platform/net/transfer.h"
#include "platform/net/web_client.h"
#include "tests/platform/net/secure_server.h"
#include "tests/support/temp_dir.h"

namespace Engine {
namespace {

// Refuses whatever it is shown and keeps a copy of the certificate, so a test can see that it was
// asked.
struct RefusingHandler : CertificateHandler {
  bool ValidateCertificate(std::string_view der) override {
    seen = der;
    return false;
  }
  std::string seen;
};

// The first entry of this Linux file counts the bytes returned by read calls, including those
// served from the page cache, so reading a file again shows up. The result stays 0 if the file
// cannot be opened.
int64_t BytesReadByThisThread() {
  std::string label;
  int64_t count = 0;
  std::ifstream("/proc/thread-self/io") >> label >> count;
  return count;
}

class Certificates : public testing::Test {
 protected:
  HttpResponse Get(std::string_view host, std::shared_ptr<CertificateHandler> handler = {}) const {
    return Fetch({.url = server_.Origin(host), .certificate = std::move(handler)});
  }
  std::string Trusting() const { return Format(R"({{"trustedCertificates": "{0}"}})", server_.RootFile()); }

  Testing::SecureServer server_{[](httplib::Server& routes) {
    routes.Get("/", [](const httplib::Request&, httplib::Response& response) { response.body = "safe"; });
    // Status 307 keeps the method and the body, so a redirected POST would carry its data to the
    // next address.
    const auto redirect = [](const httplib::Request& request, httplib::Response& response) {
      response.set_redirect(request.get_param_value("url"), 307);
    };
    routes.Get("/to", redirect).Post("/to", redirect);
  }};
};

TEST_F(Certificates, NeedATrustedChainTheRightNameAndTheHandlersConsent) {
  const auto standard = std::make_shared<CertificateHandler>();
  EXPECT_EQ(Get("localhost").failure, TransportFailure::Trust);
  EXPECT_EQ(Get("localhost", standard).failure, TransportFailure::Trust);

  const Deployment::Override settings(Trusting());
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
  const Deployment::Override settings(Trusting());
  std::atomic<int> in_the_clear = 0;
  // Requests for /to are only the redirects themselves. Any other path means that a client
  // followed a redirect from https to this plain listener, which must not happen. The count is
  // atomic because the handler runs while the test's thread is blocked in Fetch.
  const LoopbackListener listener(0, [&](const IncomingRequest& request) {
    in_the_clear += request.path != "/to";
    return OutgoingReply{307, "", {{"Location", request.query.GetOr("url")}}};
  });
  const std::string plain = listener.Origin(), secure = server_.Origin();
  // The target is escaped as a query value, so one such address can be nested in another to make
  // two hops.
  const auto via = [](const std::string& origin, const std::string& url) {
    return origin + "/to?" + BuildQuery({{"url", url}});
  };
  EXPECT_EQ(Fetch({.url = via(plain, via(secure, secure))}).body, "safe");
  // The second address starts on http and passes through https, so the rule has to hold for each
  // hop and not just for the scheme of the first address.
  for (const std::string& url : {via(secure, plain), via(plain, via(secure, plain))}) {
    EXPECT_EQ(Fetch({"GET", url}).failure, TransportFailure::SecureChannel) << url;
    EXPECT_EQ(Fetch({"POST", url, {}, "keys"}).failure, TransportFailure::SecureChannel) << url;
  }
  EXPECT_EQ(in_the_clear, 0);
}

TEST_F(Certificates, TheSystemsRootsAreNotReadAgainForEachConnection) {
  WebClient client;
  const auto bytes_read_by_a_post = [&] {
    const int64_t before = BytesReadByThisThread();
    const auto transfer = std::make_shared<Transfer>(HttpRequest{"POST", server_.Origin()});
    // The transfer is driven on this thread, which is why the count of its reads covers the work
    // of the client.
    for (client.Start(transfer); client.IsBusy(); client.Step()) client.WaitForTraffic(0.1);
    // No override is active, so the handshake fails. That leaves no connection to use again, and
    // the second post must check a chain anew.
    EXPECT_EQ(transfer->Response().failure, TransportFailure::Trust);
    return BytesReadByThisThread() - before;
  };
  const int64_t first = bytes_read_by_a_post();
  if (first < 100'000) GTEST_SKIP() << "this system has few roots, or does not count what a thread reads";
  EXPECT_LT(bytes_read_by_a_post(), first / 4);
}

TEST_F(Certificates, AHandlerUsesTheRootsThatTheConnectionHas) {
  const Testing::TempDir folder;
  const std::string root = Files::Read(server_.RootFile());
  std::string roots;
  while (roots.size() < 300'000) roots += root;
  const Deployment::Override settings(Format(R"({{"trustedCertificates": "{0}"}})", folder.Write("roots.pem", roots)));
  WebClient client;
  const auto bytes_read_by_a_get = [&] {
    const int64_t before = BytesReadByThisThread();
    const auto transfer = std::make_shared<Transfer>(
        HttpRequest{.url = server_.Origin(), .certificate = std::make_shared<CertificateHandler>()});
    for (client.Start(transfer); client.IsBusy(); client.Step()) client.WaitForTraffic(0.1);
    EXPECT_TRUE(transfer->Response().Ok());
    return BytesReadByThisThread() - before;
  };
  // The first request has to read the whole file, so a smaller count means that counting does not
  // work here. The second, with a new handler, must stay below one reading.
  if (bytes_read_by_a_get() < std::ssize(roots)) GTEST_SKIP() << "this system does not count what a thread reads";
  EXPECT_LT(bytes_read_by_a_get(), std::ssize(roots));
}

}  // namespace
}  // namespace Engine
