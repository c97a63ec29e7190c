/*
 * Sends web requests to an echoing host, to local files and to a server driven by hand, and checks
 * what comes back and in which frame. The fixture puts /echo on a host of its own; a test makes a
 * request, steps frames until it is done and reads the result. Time-outs are reached by stepping
 * the clock, not by sleeping.
 */
#include "platform/net/web_request.h"

#include "platform/base/files.h"
#include "platform/net/handlers.h"
#include "platform/net/net_types.h"
#include "platform/net/web_client.h"
#include "platform/scene/waits.h"
#include "tests/platform/net/bare_server.h"
#include "tests/support/scene/scene_test.h"
#include "tools/servers/local_servers.h"

namespace Engine {
namespace {

using Servers::Reply;
using Servers::Request;

class WebRequests : public Testing::SceneTest {
 protected:
  WebRequests() : SceneTest({RegisterNetTypes}) {
    host_.Post("/echo", [](const Request& request) {
      return Reply{200, request.body, {{"Content-Type", request.headers.Get("Content-Type").value_or("none")}}};
    });
  }
  // Steps frames until the request ends. Send must leave it unfinished, so even an address that is
  // wrong from the start has to fail in a later frame.
  std::shared_ptr<WebRequest> Finished(const std::shared_ptr<WebRequest>& request) {
    EXPECT_FALSE(request->Send()->IsDone());
    EXPECT_TRUE(StepUntil([&] { return request->IsDone(); }));
    return request;
  }
  std::string Echo() const { return host_.Origin() + "/echo"; }

  Servers::LocalServers servers_{home.Path("servers")};
  Servers::Host& host_ = servers_.GetHost("game");
};

TEST_F(WebRequests, ATaskAwaitsALargeReply) {
  const Bytes large(3'000'000, 'x');
  // The request is a parameter and not a capture: a coroutine keeps its parameters, whereas this
  // lambda and its captures would be gone after the statement.
  const auto task = [](std::shared_ptr<WebRequest> request) -> Task<Bytes> {
    co_await request->Send();
    co_return request->Data();
  }(WebRequest::Post(Echo(), large));
  ASSERT_TRUE(StepUntil([&] { return task.IsDone(); }));
  EXPECT_TRUE(task.Result() == large);
}

TEST_F(WebRequests, TextIsDecodedFromTheRepliesCharacterSet) {
  EXPECT_EQ(Finished(WebRequest::Post(Echo(), "caf\xE9", "text/plain; charset=ISO-8859-1"))->Text(), "café");
  // The unknown character set is read as UTF-8: the byte order mark is dropped, and the stray byte
  // FF becomes U+FFFD.
  EXPECT_EQ(Finished(WebRequest::Post(Echo(),
                                      "\xEF\xBB\xBF"
                                      "é\xFF",
                                      "text/plain; charset=unknown"))
                ->Text(),
            "é\uFFFD");
}

TEST_F(WebRequests, LocalFilesAndBadAddressesEndInALaterFrameToo) {
  const std::string path = home.Write("a+b#c", "local");
  // The path goes in unescaped, so + is no space and # begins no fragment. The jar address below
  // names the same file with %2B and %23, which are decoded.
  EXPECT_EQ(Finished(WebRequest::Get("file://" + path))->Text(), "local");
  EXPECT_TRUE(Finished(WebRequest::GetFile("jar:file://" + home.Path("a%2Bb%23c"), home.Path("new/copy")))->Ok());
  EXPECT_EQ(home.Read("new/copy"), "local");
  EXPECT_EQ(Finished(WebRequest::Get("file://" + home.Path("none")))->ResponseCode(), 404);
  EXPECT_EQ(Finished(WebRequest::Get(""))->Result(), WebResult::ConnectionError);

  const auto from_a_reply = WebRequest::Get("file://" + path);
  from_a_reply->remote_only = true;
  EXPECT_EQ(Finished(from_a_reply)->Result(), WebResult::ConnectionError);
}

TEST_F(WebRequests, ALocalFileIsReadOnceAlsoWhenTheProgramWaitsForTraffic) {
  const auto request = WebRequest::Get("file://" + home.Write("file", "local"))->Send();
  WebClient::OfWorld()->WaitForTraffic(0);
  Step();
  EXPECT_EQ(request->Text(), "local");
}

TEST_F(WebRequests, ALargeLocalFileIsReadOverSeveralFramesAsItWas) {
  const Bytes large(3'000'000, 'x');
  const std::string path = home.Write("large", large);
  const auto request = WebRequest::GetFile("file://" + path, home.Path("copy"))->Send();
  Step();
  EXPECT_FALSE(request->IsDone());
  // The path gets other content halfway through; the copy must still be the 3,000,000 bytes that
  // were there at the start.
  home.Write("large", "in its place");
  ASSERT_TRUE(StepUntil([&] { return request->IsDone(); }));
  EXPECT_TRUE(request->Ok() && home.Read("copy") == large);
}

TEST_F(WebRequests, TimeOutByTheHostsClockAndCanBeAbortedOrDropped) {
  host_.Hold();
  const auto timed = WebRequest::Post(Echo(), "");
  timed->timeout = 60;
  timed->Send();
  const auto aborted =
      std::make_shared<WebRequest>(Echo(), "POST", std::make_shared<FileDownloadHandler>(home.Path("aborted")))->Send();
  auto dropped = WebRequest::Post(Echo(), "")->Send();
  ASSERT_TRUE(StepUntil([&] { return host_.HeldCount() == 3; }));

  dropped.reset();
  aborted->Abort();
  EXPECT_EQ(aborted->ErrorText(), "Request aborted");
  // 59 and 1 add up to the timeout of 60, so the request ends in the second step and not before.
  Step(59);
  EXPECT_FALSE(timed->IsDone());
  Step(1);
  EXPECT_EQ(std::pair(timed->Result(), timed->ErrorText()),
            std::pair(WebResult::ConnectionError, std::string("Request timeout")));
  EXPECT_THROW(timed->Send(), InvalidOperationError);

  // The held replies are let go only now. One more request and three frames give them time to
  // replace the error or create the file, which they must not do.
  host_.Release();
  Finished(WebRequest::Post(Echo(), ""));
  StepFrames(3);
  EXPECT_EQ(aborted->ErrorText(), "Request aborted");
  EXPECT_FALSE(Files::Exists(home.Path("aborted")));
}

TEST_F(WebRequests, ARefusalIsNoSuccess) {
  host_.Fail("/echo", 400);
  EXPECT_EQ(Finished(WebRequest::Post(Echo(), ""))->Result(), WebResult::ProtocolError);
}

TEST_F(WebRequests, APostGoesOutOnceWhateverBecomesOfEarlierConnections) {
  Testing::BareServer server;
  int unanswered = 0;
  const auto succeeds = [&](const char* method, const char* path) {
    const auto request = std::make_shared<WebRequest>(server.Origin() + path, method)->Send();
    EXPECT_TRUE(StepUntil([&] {
      const std::string head = server.TakeRequest();
      if (head.starts_with("POST /lost")) {
        ++unanswered;
        server.HangUp();
      } else if (!head.empty()) {
        // A 307 makes the client repeat the POST at the new address, so /moved leads to the same
        // hang-up as /lost.
        server.Send(head.starts_with("POST /moved") ? "HTTP/1.1 307 Moved\r\nLocation: /lost" : "HTTP/1.1 200 OK");
        server.Send("\r\nContent-Length: 0\r\n\r\n");
      }
      return request->IsDone();
    }));
    return request->Ok();
  };
  for (const char* earlier : {"GET", "POST"}) {
    for (const char* path : {"/lost", "/moved"}) {
      EXPECT_TRUE(succeeds(earlier, "/"));
      EXPECT_FALSE(succeeds("POST", path));
      // The POST may reach /lost just once, also on a connection kept from the earlier request:
      // the client can't know whether a lost one was carried out. The exchange resets the count
      // for the next round.
      EXPECT_EQ(std::exchange(unanswered, 0), 1) << path << " after a " << earlier;
    }
    EXPECT_TRUE(succeeds(earlier, "/"));
    // Here the idle connection closes before the POST is sent, so the request must still get
    // through.
    server.HangUp();
    EXPECT_TRUE(succeeds("POST", "/"));
  }
}

TEST_F(WebRequests, AScriptBuildsAndReadsOne) {
  // Lua itself turns \0 into a zero byte, as the C++ string is raw, so the echo shows that data is
  // not cut there.
  RunLua("url = '" + Echo() + R"('
    request = Engine.WebRequest(url, "POST", Engine.BufferDownloadHandler(), Engine.RawUploadHandler("a\0b"))
    request:SetRequestHeader("X-Token", "t")
    request:Send())");
  ASSERT_TRUE(StepUntil([&] { return RunLua("return request.IsDone").AsBool(); }));
  EXPECT_EQ(LuaErrorOf(R"(
    assert(request.Result == Engine.WebResult.Success and request.ResponseCode == 200 and request.Error == nil)
    assert(request.DownloadHandler.Data == "a\0b" and request:GetResponseHeader("content-type") == "none"))"),
            "");
  EXPECT_EQ(host_.Requests().at(0).headers.Get("X-Token"), "t");
}

}  // namespace
}  // namespace Engine
