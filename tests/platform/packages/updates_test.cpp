/*
 * Brings new versions of a package from a CDN and its mirror while hosts fall silent, replies are
 * spoiled, file operations fail or cached files are damaged. The usual course is PublishNewScript,
 * then DownloaderOf105, which prepares the manifest without making it active, then Await, which
 * begins the downloader and steps frames to its end; UpdateManifest or a new Launch then moves to
 * version 105. Results are judged by the bundles in the cache and by the number of requests a host
 * got, so requests from setting up must not be counted.
 */
#include "platform/base/text.h"
#include "tests/platform/net/bare_server.h"
#include "tests/platform/packages/package_fixture.h"

namespace Engine {
namespace {

using Servers::Reply;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class Updates : public PackageFixture {
 protected:
  // Publishes version 105, in which only the script differs, and gives the name of the script's bundle.
  std::string PublishNewScript() {
    // The album is all that version 100 still lacks. Its bundle is fetched and moved to the
    // built-in ones, which leaves the cache empty and the script's bundle as the one thing to
    // download for 105.
    Await(package_->CreateDownloader({}));
    Files::Move(home.Path("packages/Bundles/Game/" + CachedBundles().at(0)),
                home.Path("built-in/" + CachedBundles().at(0)));
    cdn_.Main().ForgetRequests();
    source_.Write("lua/main.lua", "-- new script");
    return Publish("105").BundlesFor("lua/main").at(0).FileName();
  }
  // Prepares the version anew at each call and returns a downloader that has not begun, so a test
  // can set up faults or listeners before it starts one.
  std::shared_ptr<Downloader> DownloaderOf105(DownloadLimits limits = {}) {
    return Await(package_->PrepareVersion("105"))->CreateDownloader(limits);
  }
};

TEST_F(Updates, FetchOnlyWhatChangedAndLeaveTheRunningVersionAlone) {
  const std::string bundle = PublishNewScript();
  EXPECT_EQ(Await(package_->RequestVersion())->Version(), "105");
  EXPECT_TRUE(Await(DownloaderOf105())->Succeeded());
  EXPECT_THAT(CachedBundles(), ElementsAre(bundle));
  EXPECT_EQ(cdn_.Main().Requests().size(), 4u) << "the marker, the manifest, its hash and one bundle";
  // Loaded before the switch, so this handle has to keep the old text while new loads get the new
  // one.
  const auto old = package_->LoadAssetSync("lua/main", ClassType<TextAsset>());

  // With both hosts down, the switch has to do with what preparing and downloading left on disk.
  cdn_.Main().SetDown(true);
  cdn_.Mirror().SetDown(true);
  EXPECT_TRUE(package_->UpdateManifest("105")->Succeeded());
  EXPECT_EQ(LoadText(*package_, "lua/main"), "-- new script");
  EXPECT_EQ(LoadText(*package_, "text/hello"), "hello");
  EXPECT_EQ(TextOf(*old), "-- old script");
}

TEST_F(Updates, KeepToTheLimitAndReportProgress) {
  for (int i = 0; i < 9; ++i) source_.Write(Format("more/{0}/file.txt", i), Bytes(1000, static_cast<char>('a' + i)));
  // The same content as more/0, so both share one bundle. That makes nine bundles of 1000 bytes
  // and the 4 bytes of the album's card: 10 bundles and 9004 bytes.
  source_.Write("more/twin/file.txt", Bytes(1000, 'a'));
  Publish("105");
  const auto downloader = DownloaderOf105({.at_once = 6});
  std::set<int32_t> counts;
  downloader->progressed.Add([&](DownloadProgress progress) {
    EXPECT_LE(progress.current_bytes, progress.total_bytes);
    counts.insert(progress.current_count);
  });
  cdn_.Main().Hold();
  downloader->Begin();
  ASSERT_TRUE(StepUntil([&] { return cdn_.Main().HeldCount() >= 6; }));
  // Fifty more frames give a seventh request the time to show up, if the limit did not hold.
  StepFrames(50);
  EXPECT_EQ(cdn_.Main().HeldCount(), 6);

  cdn_.Main().Release();
  EXPECT_TRUE(Await(downloader)->Succeeded());
  // Whether a report comes before the first bundle is complete does not matter; from 1 to 10 no
  // count may be left out.
  counts.erase(0);
  EXPECT_THAT(counts, ElementsAre(1, 2, 3, 4, 5, 6, 7, 8, 9, 10));
  EXPECT_EQ(downloader->Progress().current_bytes, 9004);
}

TEST_F(Updates, CountTheBytesOfABundleOnceWhenItComesInPieces) {
  Testing::BareServer slow;
  // The redirection leads to a server that sends by hand, so the test decides where the reply
  // pauses.
  cdn_.Main().Answer("*", {302, "", {{"Location", slow.Origin()}}});
  const auto downloader = package_->CreateDownloader({});
  downloader->Begin();
  ASSERT_TRUE(StepUntil([&] { return !slow.TakeRequest().empty(); }));
  slow.Send("HTTP/1.1 200 OK\r\nContent-Length: 4\r\n\r\nca");
  ASSERT_TRUE(StepUntil([&] { return downloader->Progress().current_bytes == 2; }));
  // The second piece must bring the count from 2 to 4; adding the whole bundle at its end would
  // give 6.
  slow.Send("rd");
  EXPECT_EQ(Await(downloader)->Progress().current_bytes, 4);
}

TEST_F(Updates, ComeFromTheMirrorWhenTheCdnIsDownOrHangsUp) {
  PublishNewScript();
  // While the main host is down, the mirror gives the manifest and its hash. Then the main host is
  // up but drops connections, so the bundle is the mirror's third request.
  cdn_.Main().SetDown(true);
  const auto downloader = DownloaderOf105();
  cdn_.Main().SetDown(false);
  cdn_.Main().Drop("*");
  EXPECT_TRUE(Await(downloader)->Succeeded());
  EXPECT_EQ(cdn_.Mirror().Requests().size(), 3u);
}

TEST_F(Updates, PreparingEndsWithinItsTimeOut) {
  cdn_.Main().Hold();
  cdn_.Mirror().Hold();
  // The 60 cover the whole preparation with both hosts silent, not 60 for each: it ends after two
  // steps of 30.
  const auto preparation = package_->PrepareVersion("105", 60);
  Step(30);
  EXPECT_FALSE(preparation->IsDone());
  Step(30);
  EXPECT_THAT(preparation->ErrorText(), HasSubstr("timeout"));
  EXPECT_THROW(preparation->CreateDownloader({}), InvalidOperationError);
}

TEST_F(Updates, AManifestMayTakeMostOfTheTimeOutAndAnyTimeWithoutOne) {
  // A silent mirror makes sure that the manifest comes from the main host, after 50 of the 60 have
  // passed. A timeout of 0 sets no limit.
  cdn_.Mirror().Hold();
  for (const auto& [version, timeout] : {std::pair("105", 60.0f), {"106", 0.0f}}) {
    Publish(version);
    cdn_.Main().Hold();
    const auto preparation = package_->PrepareVersion(version, timeout);
    Step(30);
    Step(20);
    cdn_.Main().Release();
    EXPECT_EQ(Await(preparation)->ErrorText(), "");
  }
}

TEST_F(Updates, ASilentCdnIsLeftForItsMirrorAndNeitherIsAskedTwice) {
  const std::string path = "/ovk/" + PublishNewScript();
  // Waits until the host has been asked for the bundle, then makes the downloader give up on it as
  // if its patience had run out. For the second host Begin is called on a downloader that is
  // already running.
  const auto give_up_on = [&](Servers::Host& host, Downloader& downloader) {
    downloader.Begin();
    EXPECT_TRUE(StepUntil([&] { return !host.Requests(path).empty(); }));
    downloader.GiveUpTransfers();
  };
  cdn_.Main().Hold(path);
  const auto patient = DownloaderOf105();
  give_up_on(cdn_.Main(), *patient);
  EXPECT_TRUE(Await(patient)->Succeeded());

  // The first half left the bundle in the cache, so it is deleted to make the second half fetch
  // again. The main host still holds the path; now the mirror does too.
  Files::DeleteDirectory(home.Path("packages/Bundles"));
  for (Servers::Host* host : {&cdn_.Main(), &cdn_.Mirror()}) host->ForgetRequests();
  cdn_.Mirror().Hold(path);
  const auto vain = DownloaderOf105();
  give_up_on(cdn_.Main(), *vain);
  give_up_on(cdn_.Mirror(), *vain);
  EXPECT_THAT(Await(vain)->ErrorText(), HasSubstr("timeout"));
  EXPECT_EQ(cdn_.Main().Requests(path).size(), 1u);
}

TEST_F(Updates, WhatOneGivesUpAllFetchFromTheMirrorTogether) {
  const std::string path = "/ovk/" + PublishNewScript();
  cdn_.Main().Hold(path);
  // Both want the same bundle and share one transfer. When one gives up, the other must move to
  // the mirror with it and not start a request of its own.
  const auto patient = DownloaderOf105(), hasty = DownloaderOf105();
  for (const auto& downloader : {patient, hasty}) downloader->Begin();
  ASSERT_TRUE(StepUntil([&] { return !cdn_.Main().Requests(path).empty(); }));
  hasty->GiveUpTransfers();
  EXPECT_TRUE(Await(hasty)->Succeeded());
  StepFrames(2);
  EXPECT_TRUE(patient->Succeeded());
  for (Servers::Host* host : {&cdn_.Main(), &cdn_.Mirror()}) EXPECT_EQ(host->Requests(path).size(), 1u);
}

TEST_F(Updates, ABadBundleNeverEntersTheCache) {
  const std::string path = "/ovk/" + PublishNewScript();
  // In order: a changed byte of the right length, one byte short, one too many, a reply cut off
  // after 3 bytes, an empty one and a server error.
  const std::function<void(Reply&)> faults[] = {
      [](Reply& reply) { reply.body[0] ^= 1; }, [](Reply& reply) { reply.body.pop_back(); },
      [](Reply& reply) { reply.body += "x"; },  [](Reply& reply) { reply.cut_after = 3; },
      [](Reply& reply) { reply.body.clear(); }, [](Reply& reply) { reply.status = 500; }};
  for (const auto& fault : faults) {
    for (Servers::Host* host : {&cdn_.Main(), &cdn_.Mirror()}) {
      // Without this the faults of earlier rounds would still apply.
      host->ClearFaults();
      host->ForgetRequests();
      host->Tamper(path, fault);
    }
    EXPECT_THAT(Await(DownloaderOf105({.retries = 3}))->ErrorText(), HasSubstr("\"lua\""));
    // One attempt and three retries make four requests, counted over both hosts together.
    EXPECT_EQ(cdn_.Main().Requests(path).size() + cdn_.Mirror().Requests(path).size(), 4u);
    EXPECT_THAT(CachedBundles(), IsEmpty());
  }
}

TEST_F(Updates, ABadManifestNeverEntersTheCache) {
  const Manifest good = Publish("105");
  // Each fault goes with a part of the message it must cause. The first hash has the right length
  // of 64 but would lead out of the cache as a file name; an offset of INT64_MAX would overflow if
  // a size were added to it.
  const std::pair<const char*, std::function<void(Manifest&)>> faults[] = {
      {"other than a hash", [](Manifest& m) { m.bundles[0].hash = Text::PadLeft("/../../evil", 64, 'a'); }},
      {"leaves the package", [](Manifest& m) { m.files[0].path = "../a"; }},
      {"unknown bundle", [](Manifest& m) { m.files[0].bundle = 99; }},
      {"unknown bundle", [](Manifest& m) { m.files[0].dependencies = {99}; }},
      {"outside its bundle", [](Manifest& m) { m.files[0].offset = INT64_MAX; }},
      {"impossible size", [](Manifest& m) { m.bundles[0].size = -1; }},
      {"in order", [](Manifest& m) { m.files.push_back(m.files[0]); }},
      {"that of Game 99", [](Manifest& m) { m.version = "99"; }}};
  for (const auto& [complaint, spoil] : faults) {
    Manifest bad = good;
    spoil(bad);
    Files::Write(cdn_.PathOf("ovk/Game_105.manifest"), bad.ToJson());
    // The hash file is made to fit the spoiled manifest, so that the check of its content is
    // reached and not just that of its hash.
    Files::Write(cdn_.PathOf("ovk/Game_105.hash"), PackageFiles::HashOf(bad.ToJson()));
    EXPECT_THAT(Await(package_->UpdateManifest("105"))->ErrorText(), HasSubstr(complaint));
  }
  // Now the manifest is good, but the hash file is still that of the last bad one.
  Files::Write(cdn_.PathOf("ovk/Game_105.manifest"), good.ToJson());
  EXPECT_THAT(Await(package_->UpdateManifest("105"))->ErrorText(), HasSubstr("hash file"));
  // The version becomes part of a file name, so one with a path in it has to be refused as well.
  EXPECT_THAT(Await(package_->UpdateManifest("1/../../x"))->ErrorText(), HasSubstr("cannot be"));
  EXPECT_THAT(Files::ListRecursive(home.Path("packages")), IsEmpty());
  EXPECT_EQ(package_->ActiveVersion(), "100");
}

TEST_F(Updates, SurviveTheFailureOfEachFileOperationInTurn) {
  PublishNewScript();
  int32_t step = 1;
  // Round n fails the n-th file operation. The loop ends with the first round that has fewer than
  // n operations and so runs without a failure.
  for (bool failed = true; failed; ++step) {
    Files::DeleteDirectory(home.Path("packages"));
    bool downloaded = false;
    {
      // The hook lives to the end of this block, so the launches below work with sound files
      // again. They stand for the next start after a failure.
      const Files::FailureHook hook(step);
      const auto preparation = Await(package_->PrepareVersion("105"));
      // No retries, so that a failed operation is not made good by a second attempt.
      downloaded = preparation->Succeeded() && Await(preparation->CreateDownloader({.retries = 0}))->Succeeded();
      failed = hook.Failures() > 0;
    }
    EXPECT_EQ(LoadText(*Launch("100"), "lua/main"), "-- old script");
    // A bundle may count as present only if its download was reported as a success, and the other
    // way round.
    EXPECT_EQ(Launch("105")->NeedsDownload("lua/main"), !downloaded) << step;
    if (downloaded) EXPECT_EQ(LoadText(*Launch("105"), "lua/main"), "-- new script");
  }
  // Had the clean round been the seventh, step would be 8 here. So at least seven operations have
  // failed in turn, which shows that the hook reached them.
  EXPECT_GT(step, 8);
}

TEST_F(Updates, ABundleDamagedOnDiskFailsItsLoadAndCanBeFetchedAgain) {
  const std::string bundle = PublishNewScript();
  Await(DownloaderOf105());
  home.Write("packages/Bundles/Game/" + bundle, "-- bad script");
  // A draft carries the id of the process that writes it. The parent of this test is alive, so its
  // draft must stay, while the one below belongs to no running process and is cleared away.
  const std::string underway = Format(".{0}-1.draft", getppid());
  home.Write("packages/Bundles/Game/" + underway, "what another program is fetching");
  home.Write("packages/Bundles/Game/.99999999-1.draft", "left by a killed process");

  const auto package = Launch("105");
  EXPECT_THAT(LoadText(*package, "lua/main"), HasSubstr("damaged"));
  EXPECT_EQ(TakeErrors().size(), 1u);
  // The failed load has deleted the damaged bundle, which is why it can be fetched again below.
  EXPECT_THAT(CachedBundles(), ElementsAre(underway));
  Await(package->CreateLocationDownloader("lua/main", {}));
  EXPECT_EQ(LoadText(*package, "lua/main"), "-- new script");
}

TEST_F(Updates, ABundleStaysInTheCacheWhenThereIsNoDescriptorToReadItWith) {
  PublishNewScript();
  Await(DownloaderOf105());
  const auto package = Launch("105");
  {
    // Failing to open a bundle says nothing about its content, so it must not be deleted as a
    // damaged one would be. The synchronous load after this block does not download and thus
    // proves that the file is still there.
    const Files::FailureHook no_descriptors(
        [](FileOperation operation, auto) { return operation == FileOperation::Read; }, EMFILE);
    EXPECT_THAT(LoadText(*package, "lua/main"), HasSubstr("Too many open files"));
    EXPECT_EQ(TakeErrors().size(), 1u);
  }
  EXPECT_EQ(LoadText(*package, "lua/main"), "-- new script");
}

TEST_F(Updates, ABundleThatVanishedFromTheCacheFailsOneLoadAndIsFetchedAgain) {
  Await(package_->CreateDownloader({}));
  // The package still takes the bundle for cached. The first load finds out and fails; the next
  // one, being asynchronous, fetches it.
  Files::DeleteDirectory(home.Path("packages/Bundles"));
  EXPECT_THAT(LoadText(*package_, "album/card"), HasSubstr("failed"));
  EXPECT_EQ(TakeErrors().size(), 1u);
  EXPECT_EQ(TextOf(*Await(package_->LoadAssetAsync("album/card", ClassType<TextAsset>()))), "card");
}

TEST_F(Updates, ADamagedBundleOfTheRightSizeIsNotTakenForDownloaded) {
  const std::string bundle = PublishNewScript();
  // As long as the right script, so the size gives nothing away and the downloader has to compare
  // the hash.
  home.Write("packages/Bundles/Game/" + bundle, "-- bad script");
  EXPECT_EQ(Await(DownloaderOf105())->Progress().current_count, 1);
  EXPECT_EQ(DownloaderOf105()->Progress().total_count, 0);
  EXPECT_EQ(LoadText(*Launch("105"), "lua/main"), "-- new script");

  // The bundle has been checked by now, but that result must not stand in for a look at whether
  // the file exists.
  Files::Delete(home.Path("packages/Bundles/Game/" + bundle));
  EXPECT_EQ(DownloaderOf105()->Progress().total_count, 1) << "it was found sound, but has gone since";
}

TEST_F(Updates, NoDownloaderSucceedsOverADamagedBundle) {
  const std::function<std::shared_ptr<Downloader>(Package&)> kinds[] = {
      [](Package& package) { return package.CreateDownloader({}); },
      [](Package& package) { return package.CreateTagDownloader({"album"}, {}); },
      [](Package& package) { return package.CreateLocationDownloader("album/card", {}); }};
  for (const auto& create : kinds) {
    // "cart" is as long as "card" but does not fit the hash in the file's name. A new package is
    // launched for each kind, so that none profits from an earlier check.
    home.Write(Format("packages/Bundles/Game/{0}.bundle", PackageFiles::HashOf("card")), "cart");
    const auto package = Launch("100");
    const auto downloader = Await(create(*package));
    EXPECT_TRUE(downloader->Succeeded());
    EXPECT_EQ(downloader->Progress().total_bytes, 4);
    EXPECT_EQ(LoadText(*package, "album/card"), "card");
    // Yet another new package finds the repaired bundle on disk and has nothing left to fetch.
    EXPECT_EQ(Await(create(*Launch("100")))->Progress().total_count, 0);
  }
}

TEST_F(Updates, TheDownloadThatAStartWaitsForReadsNothingThatIsCached) {
  const std::string bundle = PublishNewScript();
  Await(DownloaderOf105());
  // Returning true fails the operation, so touching the bundle at all would both be counted and
  // spoil it.
  const Files::FailureHook reads([&](FileOperation, std::string_view path) { return path.ends_with(bundle); });
  EXPECT_TRUE(Await(Launch("105")->CreateRequiredDownloader("lua/main", {}))->Succeeded());
  EXPECT_EQ(reads.Failures(), 0);
}

TEST_F(Updates, CanBeCancelledBeforeTheyBeginOrFromTheirOwnListener) {
  const auto early = package_->CreateDownloader({});
  early->Cancel();
  // Await calls Begin on it, which must not revive a cancelled downloader: no request goes out.
  EXPECT_THAT(Await(early)->ErrorText(), HasSubstr("cancelled"));
  EXPECT_THAT(cdn_.Main().Requests(), IsEmpty());

  source_.Write("lua/main.lua", "-- new script");
  Publish("105");
  // The album and the new script are to be fetched, one at a time, so the cancellation after the
  // first leaves one bundle in the cache.
  const auto late = DownloaderOf105({.at_once = 1});
  // A plain pointer, since a shared one held by its own listener would keep the downloader alive
  // for good.
  late->progressed.Add([downloader = late.get()](DownloadProgress progress) {
    if (progress.current_count == 1) downloader->Cancel();
  });
  EXPECT_THAT(Await(late)->ErrorText(), HasSubstr("cancelled"));
  StepFrames(20);
  EXPECT_EQ(CachedBundles().size(), 1u);
}

TEST_F(Updates, LoadsAndDownloadersShareOneTransferWhoeverGivesUp) {
  // The main host refuses and the mirror waits, so the transfer is already at the mirror when the
  // others join it.
  cdn_.Main().Fail("*", 503);
  cdn_.Mirror().Hold();
  const auto first = package_->CreateDownloader({});
  first->Begin();
  ASSERT_TRUE(StepUntil([&] { return cdn_.Mirror().HeldCount() == 1; }, 0));

  // It succeeds without retries, since the refusal came before it joined and is not held against
  // it.
  const auto second = package_->CreateTagDownloader({"album"}, {.retries = 0});
  second->Begin();
  std::vector<std::shared_ptr<AssetHandle>> loads(30);
  for (auto& load : loads) load = package_->LoadAssetAsync("album/card", ClassType<TextAsset>());
  StepFrames(3);
  // One downloader and one load leave, but the transfer has to go on for those that still wait.
  first->Cancel();
  loads.front()->Release();
  StepFrames(3);
  cdn_.Mirror().Release();

  EXPECT_EQ(Await(second)->Progress().current_bytes, 4);
  for (const auto& load : std::span(loads).subspan(1)) EXPECT_EQ(TextOf(*Await(load)), "card");
  // One request that was refused and one that was answered, for two downloaders and thirty loads.
  EXPECT_EQ(cdn_.Main().Requests().size() + cdn_.Mirror().Requests().size(), 2u);
}

TEST_F(Updates, TagsChooseWhatIsUnpackedAndWhatIsDownloaded) {
  // Both tags are named, but the script alone is built in, so one bundle is unpacked into the
  // cache without a request. The tag downloader then has just the album left to fetch.
  EXPECT_EQ(Await(package_->CreateUnpacker({"code", "album"}, {}))->Progress().current_count, 1);
  EXPECT_THAT(cdn_.Main().Requests(), IsEmpty());
  EXPECT_EQ(Await(package_->CreateTagDownloader({"code", "album"}, {}))->Progress().current_count, 1);
  // Without the built-in files, both texts can come only from the cache.
  Files::DeleteDirectory(home.Path("built-in"));
  EXPECT_EQ(LoadText(*package_, "lua/main") + LoadText(*package_, "album/card"), "-- old scriptcard");
}

}  // namespace
}  // namespace Engine
