/*
 * Sends requests to a local server and to an address that refuses them, and checks the codes, the
 * file handling and the addresses that result. Callbacks from Keep append to a list in the
 * fixture, and Next steps frames until something is there, then empties the list. Tests that read
 * the list directly show whether an answer came without a frame in between.
 */
#include "core/kit/network/io.h"
#include "core/kit/network/uri_resolver.h"
#include "platform/base/files.h"
#include "tests/support/services/services_test.h"

namespace {

using namespace AssetUpdate;
using namespace Engine;
using namespace testing;

class AssetUpdateTest : public Testing::ServicesTest {
 protected:
  using Result = std::pair<int32_t, std::string>;

  AssetUpdateTest() {
    host.Get("/text", [](const Servers::Request&) { return Servers::Reply{200, "body"}; });
    // The reply is the request's body followed by its X header, so one string shows that both
    // arrived.
    host.Post("/echo",
              [](const Servers::Request& r) { return Servers::Reply{200, r.body + r.headers.Get("X").value_or("")}; });
  }

  IOResultRaw Keep() {
    return [this](int32_t code, const std::string& data) { results.emplace_back(code, data); };
  }

  // Clears the whole list but returns its first entry, so a second answer that came in the same
  // wait is dropped. When nothing arrives, at(0) throws.
  Result Next() {
    EXPECT_TRUE(StepUntil([&] { return !results.empty(); }));
    return std::exchange(results, {}).at(0);
  }

  Servers::Host& host = servers.GetHost("cdn");
  std::string unreachable = "http://127.0.0.1:1/";
  std::vector<Result> results;
};

TEST_F(AssetUpdateTest, TheStatusFilesAddressChangesOnceAMinute) {
  UseSettings(R"({"hosts": {"cdn": "https://cdn.example", "storage": "https://storage.example"}})");
  // Both numbers in the address are the time in whole minutes: 1704067200 / 60 = 28401120. After
  // 59 seconds the minute is unchanged, and one more second makes it 28401121.
  clock.Advance(59);
  EXPECT_EQ(UriResolver(true).PharonInCdn(), "https://cdn.example/ovk/ovkconfig-pharon.json?v=28401120&t=28401120");
  clock.Advance(1);
  EXPECT_EQ(UriResolver(false).PharonInOss("7"),
            "https://storage.example/ovk/ovkconfig_dev-pharon.json_7?v=28401121&t=28401121");
  EXPECT_EQ(UriResolver::UnifyUrl("a//"), "a/");
  EXPECT_THROW(UriResolver::UnifyUrl(""), ArgumentError);
}

TEST_F(AssetUpdateTest, ACodeTellsATransportFailureFromAnAnswer) {
  const std::string text = host.Origin() + "/text", missing = host.Origin() + "/none";
  IO::HttpGet("", Keep());
  // An empty address is answered within the call, without a step.
  EXPECT_THAT(std::exchange(results, {}), ElementsAre(Result(-1, "url is null")));
  // The addresses are tried in order until one succeeds, and otherwise the last one decides the
  // code. An answer of 404 keeps its number, a failed connection gives 2, and an empty list gives
  // -1.
  const std::pair<std::vector<std::string>, int32_t> cases[] = {
      {{missing, text, unreachable}, 0}, {{unreachable, missing}, 404}, {{missing, unreachable}, 2}, {{}, -1}};
  for (const auto& [urls, code] : cases) {
    IO::HttpGetText(urls, Keep());
    EXPECT_EQ(Next().first, code);
  }
  IO::HttpPost(host.Origin() + "/echo", "a", {{"X", "b"}}, Keep());
  EXPECT_EQ(Next(), Result(0, "ab"));
  IO::HttpDownload(text, home.Path("saved"), Keep());
  EXPECT_EQ(Next(), Result(0, ""));
  EXPECT_EQ(home.Read("saved"), "body");
  // The file saved above stands where a directory would be needed, so the write fails and the
  // callback still has to hear of it.
  IO::HttpDownload(text, home.Path("saved/below a file"), Keep());
  EXPECT_NE(Next().first, 0);
}

TEST_F(AssetUpdateTest, TheLastRepealEndsTheHostAndItsRequests) {
  IO::Create();
  // Balances the Create above and leaves the host running, and the second Repeal below ends it.
  IO::Repeal();
  IO::HttpGetText(std::vector<std::string>(), Keep());
  IO::Repeal();
  IO::HttpGet(unreachable, Keep());
  EXPECT_THROW(IO::HttpGetText(unreachable, Keep()), InvalidOperationError);
  IO::Create();
  StepFrames(3);
  // Neither the request pending at the last Repeal nor the one made after it reports anything,
  // even once a new host exists.
  EXPECT_THAT(results, IsEmpty());
  IO::HttpGet(unreachable, Keep());
  EXPECT_EQ(Next().first, 2);
}

TEST_F(AssetUpdateTest, APatchFileComesBeforeTheShippedOne) {
  data.Write("shipped/a.txt", "shipped");
  Device::Settings().content_directory = data.Path("shipped");
  const UriResolver resolver(false);
  IO::LoadPatchText(resolver, "a.txt", Keep());
  EXPECT_EQ(Next(), Result(0, "shipped"));
  IO::LoadPatchText(resolver, "none.txt", Keep());
  EXPECT_NE(Next().first, 0);

  // A file stands where the directory belongs.
  home.Write("assets", "");
  // Saving has to replace the plain file named assets with a directory before it can write the
  // patch.
  IO::FileSave(resolver.CatUpdatePatchPrefix("a.txt"), "patched");
  IO::LoadPatchText(resolver, "a.txt", Keep());
  // Next is not used here: the patched text arrives within the call, unlike the shipped one.
  EXPECT_THAT(results, ElementsAre(Result(0, "patched")));

  home.Write("assets/deep/b.txt", "");
  IO::DirectoryCleanup(home.Path("assets"));
  EXPECT_THAT(Files::ListRecursive(home.Path("assets")), IsEmpty());
  // The cleanup removes nested content but keeps the directory itself.
  EXPECT_TRUE(Files::DirectoryExists(home.Path("assets")));
  EXPECT_THROW(IO::FileTouch("bare"), FileNotFoundError);
}

}  // namespace
