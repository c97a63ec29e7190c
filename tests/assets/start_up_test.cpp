/*
 * Covers the start of the application, from the choice of a revision to loaded assets. The start
 * takes the revision in the marker if it is newer than the built-in 100 and its manifest is on
 * disk, fetches the bundles it lacks, and goes back to 100 when the newer entry script cannot be
 * had. Unlike the hot-update tests, these call Initialize themselves, after the disk, the servers
 * and the settings are prepared. Some then step the clock to reach a timeout, and several read the
 * logged errors with TakeErrors.
 */
#include "assets/asset_preload.h"
#include "assets/default_package.h"
#include "core/kit/settings/scene_entry_values.h"
#include "tests/assets/assets_fixture.h"
#include "tests/platform/net/bare_server.h"

namespace Assets {
namespace {

using namespace Engine;
using PackageExtension::AssetPackageHelper;
using testing::ElementsAre;
using testing::HasSubstr;

class StartUpTest : public AssetsTest {
 protected:
  // As a hot update of an earlier run would have left it, but for the bundles.
  void MarkAsDownloaded(const std::string& version) {
    // The bundles go to the CDN only, so a start on this revision has to fetch them.
    Publish(version);
    for (const auto& name :
         {PackageFiles::HashFileName("Default", version), PackageFiles::ManifestFileName("Default", version)}) {
      Files::Copy(cdn.PathOf("ovk/android_1.8/" + name), AssetPackageHelper::ManifestFolder() + "/" + name);
    }
    Files::Write(MarkerPath(), version);
  }
};

TEST_F(StartUpTest, TheMarkerWinsOnlyWhenItIsNewerAndItsManifestIsThere) {
  MarkAsDownloaded("105");
  // A newer marker without its manifest, such as 106, loses but stays as it is; an older, empty or
  // malformed one is overwritten with 100. The line break in "105\n" is not trimmed, so that text
  // does not pass for 105.
  const struct {
    std::string marker, chosen, marker_after;
  } cases[] = {{"105", "105", "105"}, {"106", "100", "106"}, {"105\n", "100", "105\n"},
               {"99", "100", "100"},  {"", "100", "100"},    {"../x", "100", "100"}};
  for (const auto& [marker, chosen, marker_after] : cases) {
    Files::Write(MarkerPath(), marker);
    EXPECT_EQ(Await(AssetApi::LoadPackageVersion("Default", AssetPackageHelper::ManifestFolder())), chosen) << marker;
    EXPECT_EQ(Marker(), marker_after);
  }
  EXPECT_TRUE(Files::Exists(AssetPackageHelper::ManifestFolder() + "/Default_100.manifest"));

  Files::Write(MarkerPath(), "105");
  // A failed read must not count as an empty marker: 100 is chosen this time, but the marker keeps
  // 105 for a later start.
  for (const char* name : {"/Default.version", "/Default_105.hash", "/Default_105.manifest"}) {
    const std::string unreadable = AssetPackageHelper::ManifestFolder() + name;
    {
      const Files::FailureHook hook([&](FileOperation operation, std::string_view path) {
        return operation == FileOperation::Read && path == unreadable;
      });
      EXPECT_EQ(Await(AssetApi::LoadPackageVersion("Default", AssetPackageHelper::ManifestFolder())), "100") << name;
    }
    EXPECT_EQ(Marker(), "105");
  }
}

TEST_F(StartUpTest, EveryCallerIsAnsweredOnceAndInOrder) {
  std::vector<int> answers;
  for (const int caller : {1, 2}) AssetApi::Initialize([&, caller](bool ok) { answers.push_back(ok ? caller : 0); });
  ASSERT_TRUE(Initialize());
  // The start is over, so this answer comes within the call, with no frame stepped.
  AssetApi::Initialize([&](bool) { answers.push_back(3); });
  EXPECT_THAT(answers, ElementsAre(1, 2, 3));
  EXPECT_EQ(RunLua("return Assets.AssetApi.Load('lua/Bootstrap/main', Engine.TextAsset).Text").AsString(),
            "return 100");
  EXPECT_TRUE(RunLua("return Assets.AssetApi.Load('missing', Engine.TextAsset)").IsNil());
}

TEST_F(StartUpTest, AnErrorInTheStartUpIsAnAnswerToo) {
  Match3::SceneEntryValues::Get().AssetPlayMode = PlayMode{3};
  EXPECT_FALSE(Initialize());
  EXPECT_FALSE(Initialize());
  // Two calls, but one pair of errors: the second call is answered with the earlier failure and
  // does not run the start again.
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("play mode 3"), HasSubstr("AssetApi.Initialize Failed")));
}

TEST_F(StartUpTest, LooseFilesAreReadAsTheyAre) {
  Match3::SceneEntryValues::Get().AssetPlayMode = PlayMode::LooseFiles;
  Device::Settings().content_directory = folder.Path("source");
  // Written after the fixture packed its content, so reading the package would still give "return
  // 100".
  Write("lua/Bootstrap/main.lua", "return 'never packed'");
  ASSERT_TRUE(Initialize());
  EXPECT_EQ(EntryScript(), "return 'never packed'");
}

TEST_F(StartUpTest, AllThatIsNotOnDemandIsFetchedFirstAndAgainAtARefresh) {
  // What carries the tag album may wait until it is asked for; the rest has to be fetched by the
  // start.
  Write("package.json", R"({"tags": {"album": ["album"]}, "onDemand": ["album"]})");
  Write("album/card.txt", "card");
  Write("lua/Bootstrap/main.lua", "return 105");
  Write("lua/Home/home.lua", "return 'home'");
  MarkAsDownloaded("105");
  ASSERT_TRUE(Initialize());
  EXPECT_EQ(EntryScript(), "return 105");
  EXPECT_TRUE(log.Contains("asset/> critical lua bundle ready: lua/Bootstrap/main"));
  EXPECT_TRUE(AssetManager::DefaultPackage().NeedsDownload("album/card"));
  EXPECT_TRUE(AssetApi::Load<TextAsset>("lua/Home/home"));

  Files::DeleteDirectory(AssetPackageHelper::GetMobileCacheRoot() + "/Bundles");
  EXPECT_FALSE(Await(RefreshDefaultPackage()).error);
  EXPECT_TRUE(AssetApi::Load<TextAsset>("lua/Home/home"));
}

TEST_F(StartUpTest, ACacheThatCanBeNeitherReadNorWrittenLeavesTheBuiltInRevision) {
  MarkAsDownloaded("105");
  const Files::FailureHook hook([cache = AssetPackageHelper::GetMobileCacheRoot()](
                                    FileOperation, std::string_view path) { return path.starts_with(cache); });
  ASSERT_TRUE(Initialize());
  EXPECT_EQ(AssetManager::DefaultPackage().ActiveVersion(), "100");
}

TEST_F(StartUpTest, TheBuiltInRevisionStartsWithoutABundleThatIsNotToBeHad) {
  // A bundle of one file is named after the hash of that file's bytes. Nothing is on the CDN yet,
  // so this one cannot be had anywhere.
  Files::Delete(folder.Path("app/packages/Default/" + PackageFiles::HashOf(std::string(5000, 'x')) + ".bundle"));
  EXPECT_TRUE(Initialize());
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("cannot fetch the bundle of \"pictures\"")));

  Publish("100");
  // The refresh must end although the picture's bundle is still held; it arrives later in the
  // background.
  cdn.Main().Hold();
  EXPECT_FALSE(Await(RefreshDefaultPackage()).error) << "it does not wait again";
  cdn.Main().Release();
  EXPECT_TRUE(StepUntil([] { return !AssetManager::DefaultPackage().LacksRequiredBundles("lua/Bootstrap/main"); }));
}

TEST_F(StartUpTest, EachAddressHasTwentySecondsToBringMoreThanATrickle) {
  Write("lua/Bootstrap/main.lua", "return 105");
  MarkAsDownloaded("105");
  Testing::BareServer trickle;
  cdn.Main().Answer("/ovk/*", {302, "", {{"Location", trickle.Origin()}}});
  cdn.Mirror().Hold();
  std::optional<bool> started;
  AssetApi::Initialize([&](bool ok) { started = ok; });
  ASSERT_TRUE(StepUntil([&] { return !trickle.TakeRequest().empty(); }));
  // Three of the ten bytes of "return 105": the connection is alive but brings next to nothing.
  trickle.Send("HTTP/1.1 200 OK\r\nContent-Length: 10\r\n\r\nret");
  Step(19);
  StepFrames(20);
  EXPECT_EQ(cdn.Mirror().HeldCount(), 0);
  Step(1);
  ASSERT_TRUE(StepUntil([&] { return cdn.Mirror().HeldCount() == 1; }));

  // The mirror has twenty seconds of its own; once they are over too, the start falls back to 100.
  Step(21);
  ASSERT_TRUE(StepUntil([&] { return started.has_value(); }));
  EXPECT_EQ(EntryScript(), "return 100");
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("timeout")));
}

TEST_F(StartUpTest, TheMirrorIsJudgedByWhatItBringsItself) {
  const std::string script = "return 105" + std::string(50'000, ' '), picture(1'000'000, 'y');
  Write("lua/Bootstrap/main.lua", script);
  Write("pictures/large.bytes", picture);
  MarkAsDownloaded("105");
  cdn.Main().Hold("/ovk/android_1.8/" + PackageFiles::HashOf(script) + ".bundle");
  Testing::BareServer slow;
  cdn.Mirror().Answer("/ovk/*", {302, "", {{"Location", slow.Origin()}}});
  const std::string cache = AssetPackageHelper::GetMobileCacheRoot() + "/Bundles/Default/";
  std::optional<bool> started;
  AssetApi::Initialize([&](bool ok) { started = ok; });
  // The picture comes from the CDN, where only the script is held. Waiting for it here leaves one
  // file in the cache, so the second one counted below is the draft of the script.
  ASSERT_TRUE(StepUntil([&] { return Files::Exists(cache + PackageFiles::HashOf(picture) + ".bundle"); }));
  Step(21);
  ASSERT_TRUE(StepUntil([&] { return !slow.TakeRequest().empty(); }));

  Step(15);
  // Fifteen seconds of silence are within the mirror's own twenty, although the CDN has already
  // used up its time.
  slow.Send(Format("HTTP/1.1 200 OK\r\nContent-Length: {0}\r\n\r\n", script.size()) + script.substr(0, 25'000));
  ASSERT_TRUE(StepUntil([&] { return Files::List(cache).size() == 2; })) << "with the draft";
  StepFrames(2);
  // Half of the 50,010 bytes has arrived, so even this long pause does not end the download, while
  // three bytes did not save the address in the test before.
  Step(100);
  StepFrames(2);
  slow.Send(script.substr(25'000));
  ASSERT_TRUE(StepUntil([&] { return started.has_value(); }));
  EXPECT_EQ(AssetManager::DefaultPackage().ActiveVersion(), "105");
}

TEST_F(StartUpTest, EachStartWaitsForScriptsThatAreLacking) {
  Write("lua/Home/home.lua", "return 'home'");
  Files::DeleteDirectory(folder.Path("app/packages"));
  Pack::PackContent({folder.Path("source"), folder.Path("app/packages/Default"), "100"});
  Files::Delete(folder.Path("app/packages/Default/" + PackageFiles::HashOf("return 'home'") + ".bundle"));
  EXPECT_TRUE(Initialize());
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("cannot fetch the bundle of \"lua/Home\"")));

  Publish("100");
  // The refresh waits for a lacking script, though not for a lacking picture, which is why the
  // script can be loaded right after it.
  EXPECT_FALSE(Await(RefreshDefaultPackage()).error);
  EXPECT_TRUE(AssetApi::Load<TextAsset>("lua/Home/home"));
}

TEST_F(StartUpTest, ARevisionWithABrokenEntryScriptGivesWayToTheBuiltInOne) {
  Write("lua/Bootstrap/main.lua", "return 105");
  MarkAsDownloaded("105");
  // One flipped bit keeps the length, so the damage shows only in the content. Both hosts are
  // spoilt, so that neither can make up for the other.
  for (auto* host : {&cdn.Main(), &cdn.Mirror()})
    host->Tamper("/ovk/*", [](Servers::Reply& reply) { reply.body[0] ^= 1; });
  ASSERT_TRUE(Initialize());
  EXPECT_EQ(EntryScript(), "return 100");
  // The marker goes back as well, so the next start does not begin with 105 again.
  EXPECT_EQ(Marker(), "100");
  EXPECT_TRUE(log.Contains("critical lua not ready on version=105, fallback to built-in=100"));
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("critical lua bundle download failed")));
}

TEST_F(StartUpTest, ABrokenBuiltInEntryScriptFailsTheStart) {
  Files::Delete(folder.Path("app/packages/Default/" + PackageFiles::HashOf("return 100") + ".bundle"));
  EXPECT_FALSE(Initialize());
  EXPECT_THAT(TakeErrors(), testing::Contains(HasSubstr("critical lua not ready on built-in version")));
}

TEST_F(StartUpTest, OneReleaseFreesAnAreaAssetHoweverOftenItWasLoaded) {
  ASSERT_TRUE(Initialize());
  EXPECT_FALSE(AssetApi::HasAreaAsset("pictures/large"));
  const auto area = AssetManager::CreatePackage("Area");
  area->Initialize({.folder = folder.Path("area")});
  Pack::PackContent({folder.Path("source"), folder.Path("area"), "1", "Area"});
  const auto update = area->UpdateManifest("1");
  ASSERT_TRUE(StepUntil([&] { return update->IsDone(); }));
  EXPECT_TRUE(AssetApi::HasAreaAsset("pictures/large"));

  const auto load = [] { return AssetApi::LoadAreaAsset("pictures/large", ClassType<TextAsset>()); };
  // A weak pointer, so that the test itself does not keep the asset alive.
  const std::weak_ptr<TextAsset> asset = FromValue<std::shared_ptr<TextAsset>>(load());
  StepFrames(2);
  EXPECT_FALSE(asset.expired());
  // This loads the asset a second time, yet one release undoes both loads.
  AssetApi::ReleaseAreaAsset(load());
  StepFrames(2);
  EXPECT_TRUE(asset.expired());
}

TEST_F(StartUpTest, ABatchReportsOnceInOrderAndNeverAfterItsRelease) {
  ASSERT_TRUE(Initialize());
  const Type* text = &ClassType<TextAsset>();
  // The repeated request shares one handle with the first, and the missing asset still fills its
  // place with a failed handle.
  const std::vector<AssetPreload::Request> requests = {
      {"pictures/large", text}, {"missing", text}, {"pictures/large", text}};
  std::vector<std::vector<AssetPreload::Handle>> reports;
  const auto report = [&](const auto& handles) { reports.push_back(handles); };

  AssetPreload preload;
  preload.LoadBatchAsync(requests, report);
  // Neither this released batch nor the empty one below reports, which is why the count further
  // down is 2.
  preload.Release();
  preload.LoadBatchAsync({}, report);
  preload.LoadBatchAsync(requests, report);
  ASSERT_TRUE(StepUntil([&] { return !reports.empty(); }));
  EXPECT_EQ(reports[0][0], reports[0][2]);
  EXPECT_TRUE(reports[0][0]->Succeeded() && !reports[0][1]->Succeeded());

  // The assets are loaded by now, so the report comes before the call returns.
  preload.LoadBatchAsync(requests, report);
  EXPECT_EQ(reports.size(), 2u);
  AssetPreload::Handle single;
  preload.LoadAsync(requests[0], [&](auto handle) { single = handle; });
  EXPECT_EQ(single, reports[0][0]);
}

}  // namespace
}  // namespace Assets
