/*
 * Checks how handles, threads and updates bear on loading from a package: when an asset is shared,
 * finished and let go. The fixture ships version 100; a test that needs other content writes it to
 * source_ and calls Ship() or Publish() again. Tests.Slow makes the asynchronous path visible:
 * DecodeSlow runs on another thread and waits at a gate, then ImportSlow takes time of a frame and
 * hands out what was decoded. Both reach the test through globals, so a test sets gate, and
 * slow_clock where the import is to run, before it loads such an asset.
 */
#include <atomic>
#include <latch>
#include <thread>

#include "platform/base/text.h"
#include "platform/reflect/describe.h"
#include "tests/platform/packages/package_fixture.h"

namespace Engine {
namespace {

using testing::HasSubstr;

// An asset with a part for each word of its file.
struct Sheet final : Asset {
  std::vector<std::shared_ptr<Asset>> SubAssets() const override { return parts; }
  std::vector<std::shared_ptr<Asset>> parts;
};

// "one two" gives two parts, whose name and text are both the word, so that ui/words#two can be
// found by name.
std::shared_ptr<Asset> ImportSheet(ImportedFile& file) {
  const auto sheet = std::make_shared<Sheet>();
  for (const std::string& word : Text::Split(file.bytes, " "))
    sheet->parts.emplace_back(std::make_shared<TextAsset>(word))->SetName(word);
  return sheet;
}

struct Label final : Component {
  std::shared_ptr<TextAsset> text;
};

// Takes 3 ms of the frame to import, after another thread has been let through the gate.
struct Slow final : Asset {};
// These point at things that belong to a test, so work that uses them has to be over before the
// test returns.
ManualClock* slow_clock = nullptr;
std::latch* gate = nullptr;
std::atomic<bool> decoding = false;

std::shared_ptr<Asset> ImportSlow(ImportedFile& file) {
  slow_clock->Advance(0.003);
  return file.decoded;
}

std::shared_ptr<Asset> DecodeSlow(std::string_view) {
  // Set before the wait, so that a test that sees it knows that a thread is inside the decoder.
  decoding = true;
  gate->wait();
  return std::make_shared<Slow>();
}

void RegisterTestTypes(TypeRegistry& types) {
  types.Class<Slow, Asset>("Tests.Slow").With(Importer{{".slow"}, &ImportSlow, &DecodeSlow});
  types.Class<Sheet, Asset>("Tests.Sheet").With(Importer{{".sheet"}, &ImportSheet});
  types.Class<Label, Component>("Tests.Label").Field<&Label::text>("Text");
}

class Loads : public PackageFixture {
 protected:
  Loads() { Types().Include(RegisterTestTypes); }

  const Type& text_ = ClassType<TextAsset>();
};

TEST_F(Loads, AnAssetStaysUntilItsLastHandleIsReleased) {
  const auto first = package_->LoadAssetSync("text/hello", text_);
  const auto second = package_->LoadAssetSync("text/hello", text_);
  EXPECT_EQ(first->AssetObject(), second->AssetObject());
  const std::weak_ptr<const void> asset = first->AssetObject().Owner();

  first->Release();
  // A second release of the same handle must not count against the other one, which still needs
  // the asset.
  first->Release();
  StepFrames(2);
  EXPECT_TRUE(first->AssetObject().IsNil());
  EXPECT_EQ(TextOf(*second), "hello");
  second->Release();
  StepFrames(2);
  EXPECT_TRUE(asset.expired());
}

TEST_F(Loads, AnAsynchronousLoadEndsLaterUnlessTheAssetIsLoaded) {
  std::vector<std::string> heard;
  const auto listen = [&](const char* location) {
    // Dropping the handle does not stop the load, but releasing it does: nothing is heard of
    // lua/main.
    const auto handle = package_->LoadAssetAsync(location, text_);
    handle->OnCompleted([&](const auto& load) { heard.push_back(TextOf(static_cast<AssetHandle&>(*load))); });
    return handle;
  };
  listen("text/hello");
  listen("text/hell");
  listen("lua/main")->Release();
  EXPECT_TRUE(heard.empty());
  EXPECT_TRUE(StepUntil([&] { return heard.size() == 2; }));
  // The first handle for text/hello was dropped but not released, so the asset is still loaded and
  // the listener is called at once, with no frame between.
  listen("text/hello");
  EXPECT_THAT(heard, testing::UnorderedElementsAre("hello", "failed: there is no such location", "hello"));
}

TEST_F(Loads, AsynchronousLoadsDecodeOnOtherThreadsAndShareAFewMillisecondsOfAFrame) {
  std::latch closed(1);
  slow_clock = &clock, gate = &closed;
  for (const char* name : {"1", "2", "3", "4", "5"}) source_.Write(Format("slow/{0}.slow", name), "");
  Ship();
  std::vector<std::shared_ptr<AssetHandle>> loads;
  for (const char* name : {"1", "2", "3", "4", "5"})
    loads.push_back(package_->LoadAssetAsync(Format("slow/{0}", name), ClassType<Slow>()));
  const auto done = [&] { return std::ranges::count_if(loads, [](const auto& load) { return load->IsDone(); }); };
  // Frames go on while the decoders are stuck at the gate; decoding within a frame would hang
  // here.
  StepFrames(3);
  EXPECT_EQ(done(), 0);
  closed.count_down();
  int64_t before = 0;
  EXPECT_TRUE(StepUntil([&] {
    // Each import moves the clock by 3 ms, so a frame that ends two has spent 6 ms, and five loads
    // take three frames or more.
    EXPECT_LE(done() - before, 2);
    before = done();
    return before == 5;
  }));
  for (const auto& load : loads) EXPECT_EQ(load->ErrorText(), "");
}

TEST_F(Loads, ALargeBundleIsCheckedOnAnotherThreadAndFetchedAnewWhenItIsDamaged) {
  const std::string large(2 << 20, 'x');
  source_.Write("large/one.txt", large);
  source_.Write("large/two.txt", "two");
  Ship();
  int reads = 0, reads_here = 0;
  // The hook returns false and so fails nothing. It counts the reads of bundles, and separately
  // those made on the test's own thread.
  const Files::FailureHook hook([&, here = std::this_thread::get_id()](FileOperation operation, std::string_view path) {
    const bool reads_bundle = operation == FileOperation::Read && path.ends_with(".bundle");
    reads += reads_bundle;
    reads_here += reads_bundle && std::this_thread::get_id() == here;
    return false;
  });
  const auto one = package_->LoadAssetAsync("large/one", text_), two = package_->LoadAssetAsync("large/two", text_);
  EXPECT_EQ(Await(one)->ErrorText(), "");
  EXPECT_EQ(TextOf(*Await(two)), "two");
  // One read checks the whole bundle, and each of the two assets takes one more.
  EXPECT_EQ(reads, 3) << "one check for both";
  EXPECT_EQ(reads_here, 0);

  const std::string bundle = Format("built-in/{0}.bundle", PackageFiles::HashOf(large + "two"));
  // The damage keeps the size, so only the hash can tell. The bundle is named by the hash of its
  // files' contents in order, and the package launched below has not checked it yet.
  home.Write(bundle, Text::Replace(home.Read(bundle), "two", "2wo"));
  EXPECT_EQ(TextOf(*Await(Launch("100")->LoadAssetAsync("large/two", text_))), "two");
}

TEST_F(Loads, UnloadingEndsWhenNoThreadWorksForALoadAnyMore) {
  std::latch closed(1);
  gate = &closed;
  source_.Write("slow/one.slow", "");
  Ship();
  // A global, so it may still be true from an earlier test.
  decoding = false;
  const auto load = package_->LoadAssetAsync("slow/one", ClassType<Slow>());
  // The threads begin before the next frame.
  for (int i = 0; i < 10'000 && !decoding; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  EXPECT_TRUE(decoding);
  EXPECT_FALSE(load->IsDone());
  // Unloading ends the load at once, but the operation itself stays open while a decoder is at
  // work. Three frames later other loads are let in again, although it is still open.
  const auto unload = package_->UnloadAllAssets();
  EXPECT_TRUE(load->IsDone());
  StepFrames(3);
  EXPECT_FALSE(unload->IsDone());
  EXPECT_EQ(LoadText(*package_, "text/hello"), "hello");
  closed.count_down();
  Await(unload);
}

TEST_F(Loads, ALoadThatAnUpdateOvertakesBringsWhatTheNewVersionNeeds) {
  std::latch closed(1);
  slow_clock = &clock, gate = &closed;
  source_.Write("album/one.slow", "");
  Ship();
  decoding = false;
  const auto load = package_->LoadAssetAsync("album/one", ClassType<Slow>());
  EXPECT_TRUE(StepUntil([] { return decoding.load(); }));
  // Version 101 has another album bundle than the one the load began with. The album is on demand,
  // so LoadAssetSync below finds the new card only if the load has fetched that bundle too.
  source_.Write("album/card.txt", "new card");
  Publish("101");
  Await(package_->UpdateManifest("101"));
  closed.count_down();
  EXPECT_EQ(Await(load)->ErrorText(), "");
  EXPECT_EQ(LoadText(*package_, "album/card"), "new card");
}

TEST_F(Loads, ALoadWhoseDownloadAnUpdateOvertakesBringsTheNewVersion) {
  source_.Write("album/card.txt", "new card");
  Publish("101");
  // With the manifest of 101 prepared, UpdateManifest below succeeds without a frame, while the
  // load is still underway.
  Await(package_->PrepareVersion("101"));
  const auto load = package_->LoadAssetAsync("album/card", text_);
  StepFrames(2);
  EXPECT_TRUE(package_->UpdateManifest("101")->Succeeded());
  EXPECT_FALSE(load->IsDone());
  EXPECT_EQ(TextOf(*Await(load)), "new card");
}

TEST_F(Loads, ATextThatOnlyLooksLikeAMissingPictureFailsNoLoad) {
  source_.Write("album/one.slow", "");
  // The name reads like the location of an asset that offline mode cannot get, as the album is on
  // demand. Here it is plain text, so the load must pass over it.
  source_.Write("ui/card.template.json", R"({"name": "album/one"})");
  Ship();
  const auto offline = std::make_shared<Package>("Game");
  offline->Initialize({PlayMode::Offline, home.Path("built-in")});
  offline->UpdateManifest("100");
  EXPECT_EQ(Await(offline->LoadAssetAsync("ui/card", ClassType<SceneObject>()))->ErrorText(), "");
}

TEST_F(Loads, ASceneBringsTheBundlesThatItDependsOn) {
  source_.Write("ui/card.template.json", R"({"name": "Card", "Label": {"Text": "album/card"}})");
  source_.Write("scenes/album.scene.json", R"({"objects": [{"template": "ui/card"}]})");
  Ship();
  EXPECT_TRUE(package_->NeedsDownload("scenes/album"));
  // The template needs album/card through its label. A synchronous load does not download, so it
  // fails until the scene below has brought that bundle.
  EXPECT_THAT(package_->LoadAssetSync("ui/card", ClassType<SceneObject>())->ErrorText(),
              HasSubstr("not been downloaded"));

  ASSERT_EQ(Await(package_->LoadSceneAsync("album", LoadSceneMode::Additive))->ErrorText(), "");
  EXPECT_EQ(Find("Card")->GetComponent<Label>()->text->GetBytes(), "card");
  EXPECT_FALSE(package_->NeedsDownload("scenes/album"));
}

TEST_F(Loads, SubAssetsComeByTypeOrByName) {
  source_.Write("ui/words.sheet", "one two");
  Ship();
  EXPECT_EQ(package_->LoadSubAssetsSync("ui/words", text_)->SubAssets().size(), 2u);
  EXPECT_TRUE(package_->LoadSubAssetsSync("ui/words", ClassType<Sheet>())->SubAssets().empty());
  EXPECT_EQ(LoadText(*package_, "ui/words#two"), "two");
  EXPECT_EQ(LoadText(*package_, "ui/words#three"), "failed: there is no such TextAsset in it");
  EXPECT_EQ(LoadText(*package_, "ui/words"), "failed: it is no TextAsset");
}

TEST_F(Loads, UnloadingReleasesEveryHandleAndLocksLoadingMeanwhile) {
  const auto held = package_->LoadAssetSync("text/hello", text_);
  const std::weak_ptr<const void> asset = held->AssetObject().Owner();
  // This load is underway when the unloading starts, and its listener must not run.
  package_->LoadAssetAsync("lua/main", text_)->OnCompleted([](const auto&) { ADD_FAILURE() << "called back"; });

  const auto unload = package_->UnloadAllAssets();
  EXPECT_TRUE(asset.expired());
  EXPECT_THAT(LoadText(*package_, "text/hello"), HasSubstr("being unloaded"));
  Await(unload);
  const auto again = package_->LoadAssetSync("text/hello", text_);
  // This handle is from before the unloading, so its release must not take the asset that was
  // loaded anew.
  held->Release();
  StepFrames(2);
  EXPECT_EQ(TextOf(*again), "hello");
}

TEST_F(Loads, LooseAndOfflineModesNeedNoServer) {
  for (const PackageOptions& options :
       {PackageOptions{PlayMode::LooseFiles, source_.Path()}, {PlayMode::Offline, home.Path("built-in")}}) {
    const auto package = std::make_shared<Package>("Game");
    // Loading before Initialize is a misuse and throws, whereas a missing location is reported by
    // the handle.
    EXPECT_THROW(package->LoadAssetSync("text/hello", text_), InvalidOperationError);
    EXPECT_TRUE(package->Initialize(options)->Succeeded());
    EXPECT_TRUE(package->UpdateManifest(package->RequestVersion()->Version())->Succeeded());
    EXPECT_EQ(LoadText(*package, "text/hello.txt"), "hello");
    EXPECT_FALSE(package->NeedsDownload("album/card"));
    EXPECT_FALSE(package->IsLocationValid("text"));
  }
  const auto misconfigured = std::make_shared<Package>("Game");
  EXPECT_THAT(misconfigured->Initialize({PlayMode::Host})->ErrorText(), HasSubstr("remote services"));
  EXPECT_EQ(misconfigured->InitializeStatus(), PackageStatus::Failed);
}

TEST_F(Loads, AScriptRunsAPackageOfItsOwn) {
  // Area is packed for the CDN and not shipped, so its album has to be downloaded.
  Pack::PackContent({source_.Path(), cdn_.PathOf("ovk"), "12", "Area"});
  AssetManager::Initialize();
  CallFunction(*RunLua(R"(return function(remote)
    local area = Engine.AssetManager.CreatePackage("Area")
    area:Initialize({ Mode = Engine.PlayMode.Host, Remote = remote })
    area:UpdateManifest("12"):OnCompleted(function()
      local downloader = area:CreateTagDownloader({ "album" }, { AtOnce = 4 })
      downloader.Progressed:AddListener(function(progress) bytes = progress.CurrentBytes end)
      downloader:OnCompleted(function() text = area:LoadAssetSync("album/card", Engine.TextAsset).AssetObject.Text end)
      downloader:Begin()
    end)
  end)")
                    .AsFunction(),
               HostOptions().remote);
  // An error ends the wait too, so that a broken script fails soon.
  ASSERT_TRUE(StepUntil([&] { return !RunLua("return text").IsNil() || !log.Errors().empty(); }));
  EXPECT_EQ(RunLua("return text .. bytes").AsString(), "card4");
}

}  // namespace
}  // namespace Engine
