/*
 * Exercises blocking fetches against servers on the loopback interface. The Wire tests use a bare
 * socket server, to see the exact bytes of a request and to send replies that a proper server
 * would not. As Fetch blocks, they run it on another thread while the test plays the server. The
 * Fetching tests use a scripted host that can fail, cut, hold or refuse replies. The last test
 * ends a listener while a half-sent request is still open.
 */
#include <atomic>
#include <future>
#include <thread>

#include <gmock/gmock.h>

#include "platform/base/text.h"
#include "platform/net/handlers.h"
#include "tests/platform/net/bare_server.h"
#include "tests/support/temp_dir.h"
#include "tools/servers/local_servers.h"
#include "tools/servers/replies.h"

namespace Engine {
namespace {

using namespace std::string_literals;
using Servers::Reply;
using Servers::Request;
using testing::ElementsAre;

class Fetching : public testing::Test {
 protected:
  Fetching() {
    host_.Post("/echo", [](const Request& request) { return Reply{200, request.body}; });
    host_.Get("/text", [](const Request&) { return Reply{200, "some text", {{"X-Kind", "plain"}}}; });
  }
  std::string At(std::string_view path) const { return host_.Origin() + std::string(path); }

  // The order of these members matters: the servers are given a path in the folder, and the
  // reference points into the servers, so each needs the one before it.
  Testing::TempDir folder_;
  Servers::LocalServers servers_{folder_.Path("servers")};
  Servers::Host& host_ = servers_.GetHost("game");
};

// What the request looks like on the wire, read from a bare socket.
std::vector<std::string> WireLines(HttpRequest request) {
  Testing::BareServer server;
  request.url = server.Origin() + request.url;
  const auto sending = std::async(std::launch::async, [&] { return Fetch(request); });
  const std::string head = server.AwaitRequest();
  // Closing the connection ends the fetch. Without it the function could not return, since the
  // future of std::async waits for its thread when it is destroyed.
  server.HangUp();
  auto lines = Text::Split(head, "\r\n", Text::Empties::Drop);
  // The host line holds a port that differs from run to run.
  std::erase_if(lines, [](const std::string& line) { return line.starts_with("Host") || line.starts_with("Accept:"); });
  return lines;
}

TEST(Wire, CarriesTheGivenHeadersInOrderAndNoContentType) {
  // Header names ignore case: zeta replaces Zeta in its old place, with the new spelling and
  // value. The space and é are escaped, while the given %2B is not escaped twice. The list must
  // match exactly, so an Expect line, which large bodies can bring, would fail it too.
  EXPECT_THAT(
      WireLines({"POST",
                 "/a b/é?q=%2B",
                 {{"Zeta", "1"}, {"X-Token", ""}, {"Alpha", "2"}, {"zeta", "3"}},
                 Bytes(2'000'000, 'x')}),
      ElementsAre("POST /a%20b/%C3%A9?q=%2B HTTP/1.1", "zeta: 3", "X-Token:", "Alpha: 2", "Content-Length: 2000000"));
  // A PUT without a body still states its length.
  EXPECT_THAT(WireLines({"PUT", "/"}), ElementsAre("PUT / HTTP/1.1", "Content-Length: 0"));
}

TEST(Wire, SilenceAndATrickleTimeOutButASlowReplyDoesNot) {
  // The mute server never accepts, but the system completes connections from its backlog. The
  // clients therefore connect and then wait, one for a reply and one for a TLS handshake.
  Testing::BareServer mute, dripping, slow;
  constexpr int32_t kSecondsForAll = 30;
  const auto started = std::chrono::steady_clock::now();
  const auto start = [](std::string url) {
    // The limit for silence is far below the one for the whole request, so the last check can tell
    // which of them ended the fetches.
    return std::async(std::launch::async,
                      [url] { return Fetch({.url = url, .timeout_seconds = kSecondsForAll, .silence_seconds = 3}); });
  };
  auto unanswered = start(mute.Origin());
  auto unshaken = start(Text::Replace(mute.Origin(), "http", "https"));
  auto dripped = start(dripping.Origin());
  auto trickled = start(slow.Origin());
  for (Testing::BareServer* server : {&dripping, &slow}) {
    server->AwaitRequest();
    server->Send("HTTP/1.1 200 OK\r\nContent-Length: 5000\r\n\r\n");
  }
  // The loop takes at least 4 seconds, longer than the 3 allowed for silence. The slow server
  // sends 100 bytes every 80 milliseconds, 50 * 100 = 5000 in all, and must succeed. The dripping
  // one sends a byte every 400 milliseconds, which must count as silence.
  for (int piece = 0; piece < 50; ++piece) {
    if (piece % 5 == 0) dripping.Send("x");
    slow.Send(Bytes(100, 'x'));
    std::this_thread::sleep_for(std::chrono::milliseconds(80));
  }
  EXPECT_EQ(trickled.get().body.size(), 5000u);
  EXPECT_EQ(dripped.get().failure, TransportFailure::Timeout);
  EXPECT_EQ(unanswered.get().failure, TransportFailure::Timeout);
  EXPECT_EQ(unshaken.get().failure, TransportFailure::Timeout);
  EXPECT_LT(std::chrono::duration<double>(std::chrono::steady_clock::now() - started).count(), kSecondsForAll);
}

TEST(Wire, ARedirectedRequestKeepsItsBodyOrBecomesAGet) {
  // A 303 turns even a PUT into a GET, while 301 and 302 leave PUT alone. POST becomes GET on 302
  // and stays POST on 307. A request that keeps its method must also send its three bytes again.
  const std::tuple<const char*, int, std::string> cases[] = {
      {"PUT", 301, "PUT"}, {"PUT", 302, "PUT"}, {"PUT", 303, "GET"}, {"POST", 302, "GET"}, {"POST", 307, "POST"}};
  for (const auto& [method, status, then] : cases) {
    Testing::BareServer server;
    const HttpRequest request{method, server.Origin(), {}, "abc"};
    const auto sending = std::async(std::launch::async, [&] { return Fetch(request); });
    server.AwaitRequest();
    server.Send(
        Format("HTTP/1.1 {0} Moved\r\nLocation: /new\r\nConnection: close\r\nContent-Length: 0\r\n\r\n", status));
    const std::string head = server.AwaitRequest();
    server.HangUp();
    EXPECT_THAT(head, testing::StartsWith(then + " /new")) << status;
    EXPECT_EQ(Text::Contains(head, "Content-Length: 3"), then != "GET") << method << status;
  }
}

TEST(Wire, AFloodOfHeaderFieldsFailsTheRequest) {
  Testing::BareServer server;
  auto sending = std::async(std::launch::async, [url = server.Origin()] { return Fetch({.url = url}); });
  std::string reply = "HTTP/1.1 200 OK\r\n";
  for (int field = 0; field < 2000; ++field) reply += Format("h{0}: v\r\n", field);
  // Send goes to the connection of the last request taken, so the request has to be awaited first.
  server.AwaitRequest();
  server.Send(reply + "Content-Length: 0\r\n\r\n");
  EXPECT_EQ(sending.get().result, WebResult::DataProcessingError);
}

TEST(Wire, AHugeReplyIsRefusedUnlessItGoesToAFile) {
  const Testing::TempDir folder;
  // Two billion bytes are announced and one is sent. Replies kept in memory must be refused for
  // the announced size. The file handler accepts it, so its fetch fails only because the server
  // hangs up.
  const std::pair<std::shared_ptr<DownloadHandler>, WebResult> cases[] = {
      {nullptr, WebResult::DataProcessingError},
      {std::make_shared<BufferDownloadHandler>(), WebResult::DataProcessingError},
      {std::make_shared<FileDownloadHandler>(folder.Path("file")), WebResult::ConnectionError}};
  for (const auto& [download, result] : cases) {
    Testing::BareServer server;
    auto sending = std::async(std::launch::async,
                              [url = server.Origin(), download] { return Fetch({.url = url, .download = download}); });
    server.AwaitRequest();
    server.Send("HTTP/1.1 200 OK\r\nContent-Length: 2000000000\r\n\r\nx");
    server.HangUp();
    EXPECT_EQ(sending.get().result, result);
  }
}

TEST_F(Fetching, RefusesToForgeHeaderLines) {
  EXPECT_THROW(HttpHeaders().Set("X", "a\r\nEvil: 1"), ArgumentError);
  EXPECT_THROW(HttpHeaders().Set("X: a", "b"), ArgumentError);
  // The method is also written into the request, so line breaks in it could add header lines. The
  // fetch must fail before anything reaches the host.
  EXPECT_EQ(Fetch({"GET /text HTTP/1.1\r\nX:", At("/text")}).result, WebResult::ConnectionError);
  EXPECT_TRUE(host_.Requests().empty());
}

TEST_F(Fetching, RunsOnManyThreadsAtOnce) {
  std::vector<std::future<HttpResponse>> replies;
  for (int i = 0; i < 12; ++i) {
    // Each body begins with a zero byte, which would cut it short if it were handled as a C
    // string. The different numbers show that no reply went to the wrong thread.
    replies.push_back(
        std::async(std::launch::async, [&, i] { return Fetch({"POST", At("/echo"), {}, "\0"s + ToText(i)}); }));
  }
  for (size_t i = 0; i < replies.size(); ++i) EXPECT_EQ(replies[i].get().body, "\0"s + ToText(i));
}

TEST_F(Fetching, TellsTheKindsOfFailureApart) {
  const HttpResponse missing = Fetch({.url = At("/none")});
  EXPECT_EQ(std::tuple(missing.result, missing.status, missing.error, missing.body),
            std::tuple(WebResult::ProtocolError, 404, "HTTP/1.1 404 Not Found", "not found"));

  // The reply breaks off after 4 bytes of its body. The status and the part received are dropped,
  // so a caller cannot take them for a whole reply.
  host_.Tamper("/text", [](Reply& reply) { reply.cut_after = 4; }, 1);
  const HttpResponse cut = Fetch({.url = At("/text")});
  EXPECT_EQ(std::tuple(cut.result, cut.failure, cut.status, cut.body),
            std::tuple(WebResult::ConnectionError, TransportFailure::ConnectionClosed, 0, ""));

  host_.Hold();
  EXPECT_EQ(Fetch({.url = At("/text"), .timeout_seconds = 0.02}).failure, TransportFailure::Timeout);
  // The callback asks for cancellation at once, while the host is still holding its reply.
  EXPECT_EQ(Fetch({.url = At("/text")}, [] { return true; }).failure, TransportFailure::Cancelled);
  host_.SetDown(true);
  EXPECT_EQ(Fetch({.url = At("/text")}).failure, TransportFailure::Connect);
  host_.SetDown(false);
  EXPECT_TRUE(Fetch({.url = At("/text")}).Ok());
}

TEST_F(Fetching, FollowsRedirectsButNeverToAFile) {
  const std::string secret = "file://" + folder_.Write("secret", "secret");
  host_.Get("/to", [](const Request& request) { return Servers::Redirect(request.query.at("url")); });
  host_.Get("/loop", [](const Request&) { return Servers::Redirect("/loop"); });

  const HttpResponse moved = Fetch({.url = At("/to?url=/text")});
  EXPECT_EQ(moved.body, "some text");
  EXPECT_EQ(moved.headers.Get("x-kind"), "plain");
  // Only the headers of the final reply are kept, so the Location of the redirect is gone.
  EXPECT_EQ(moved.headers.Get("Location"), std::nullopt);
  // Permission for files covers the address the caller gives, not one that a server redirects to.
  // Without it even a direct file address fails.
  EXPECT_EQ(Fetch({.url = At("/to?" + BuildQuery({{"url", secret}})), .allow_files = true}).result,
            WebResult::ConnectionError);
  EXPECT_EQ(Fetch({.url = secret}).result, WebResult::ConnectionError);
  EXPECT_EQ(Fetch({.url = At("/loop"), .redirect_limit = 3}).result, WebResult::ConnectionError);
  // The first request and three redirects make 4.
  EXPECT_EQ(host_.Requests("/loop").size(), 4u);
}

TEST_F(Fetching, ReplacesAFileOnlyWithAWholeGoodReply) {
  const std::string path = folder_.Write("out/file", "old");
  const auto download = [&] {
    return Fetch({.url = At("/text"), .download = std::make_shared<FileDownloadHandler>(path)}).result;
  };
  // Both faults last for one request, so the first download meets the 500 and the second the cut
  // reply.
  host_.Fail("/text", 500, 1);
  host_.Tamper("/text", [](Reply& reply) { reply.cut_after = 4; }, 1);
  EXPECT_EQ(download(), WebResult::ProtocolError);
  EXPECT_EQ(download(), WebResult::ConnectionError);
  // The hook makes a file operation fail at the first and then at the second step of the download.
  // Either way the old content must survive, and the listing at the end shows that no partial file
  // is left beside it.
  for (const int32_t step : {1, 2}) {
    const Files::FailureHook hook(step);
    EXPECT_EQ(download(), WebResult::DataProcessingError);
  }
  EXPECT_EQ(Files::Read(path), "old");
  EXPECT_EQ(download(), WebResult::Success);
  EXPECT_EQ(Files::Read(path), "some text");
  EXPECT_THAT(Files::List(folder_.Path("out")), ElementsAre("file"));
}

TEST_F(Fetching, AListenerDoesNotShareItsPort) { EXPECT_THROW(LoopbackListener(host_.Port(), {}), IoError); }

TEST(Listener, EndsWithoutWaitingForPeersThatSendNoRequest) {
  auto listener = std::make_unique<LoopbackListener>(0, [](const IncomingRequest&) { return OutgoingReply(); });
  const sockaddr_in address{
      .sin_family = AF_INET, .sin_port = htons(listener->Port()), .sin_addr = {htonl(INADDR_LOOPBACK)}};
  const int peer = socket(AF_INET, SOCK_STREAM, 0);
  ASSERT_EQ(connect(peer, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
  // The request breaks off in the middle of its first line, so the listener is left waiting for
  // the rest.
  send(peer, "GET / HT", 8, 0);
  // A later connection has been served, so the earlier one is being read.
  EXPECT_TRUE(Fetch({.url = listener->Origin()}).Ok());
  const auto start = std::chrono::steady_clock::now();
  listener.reset();
  EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(2));
  // The peer is closed only after the measurement, so it cannot be its hanging up that lets the
  // listener end.
  close(peer);
}

}  // namespace
}  // namespace Engine
