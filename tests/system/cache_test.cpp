/*
 * Checks that a damaged or outdated download cache never leads to a mixture of revisions. The
 * fixture ships four applications, publishes one update and lets the oldest application download
 * it into a home folder. The test then copies that home for every case, damages chosen files and
 * starts the game with and without its servers. Each start prints one line that names the revision
 * of its package, script and picture, and that line is compared with the expected one.
 */
#include <list>

#include "platform/base/enum_names.h"
#include "platform/base/text.h"
#include "platform/packages/manifest.h"
#include "tests/system/system_test.h"

namespace Testing {
namespace {

using namespace Engine;

enum class Damage { Missing, Empty, Cut, Altered };
LUMO_ENUM_NAMES(Damage, Missing, Empty, Cut, Altered)

void Inflict(Damage damage, const std::string& path) {
  Bytes bytes = Files::Read(path);
  switch (damage) {
    case Damage::Missing: Files::Delete(path); return;
    case Damage::Empty: bytes.clear(); break;
    case Damage::Cut: bytes.resize(bytes.size() / 2); break;
    // Flips one bit of the last byte and keeps the length. "return 105" becomes "return 107",
    // which is still a valid script, so neither its size nor its syntax gives it away.
    case Damage::Altered: bytes.back() ^= 2; break;
  }
  Files::Write(path, bytes, {.durable = false});
}

std::string Script(int revision) { return Format("return {0}", revision); }
std::string Picture(int revision) { return Format("picture {0}", revision); }
// All three numbers must agree. Whole(105) is "running 105: script 105, picture 105."
std::string Whole(int revision) { return Format("running {0}: script {0}, picture {0}.", revision); }

// The home "downloaded" is that of application 100 after the update to 105. Later applications change one more script,
// which 105 counted on finding built in.
class CacheTest : public SystemTest {
 protected:
  void SetUp() override {
    SystemTest::SetUp();
    const std::string content = CopyContent("source");
    // The game prints its line and exits at once, unless STAY is set, which keeps it alive while
    // an update downloads. Loading Shipped.module makes the start depend on a script that differs
    // between applications.
    folder.Write("source/lua/Bootstrap/main.lua", R"(
      function START_GAME()
        require "Shipped.module"
        local picture = Assets.AssetApi.Load("pictures/card", Engine.TextAsset)
        print(("running %s: script %d, %s."):format(Assets.AssetApi.GetPackage("Default").ActiveVersion,
                                                    require "Updated.module", picture and picture.Text or "no picture"))
        if not os.getenv("STAY") then os.exit() end
      end)");
    for (const int revision : {100, 102, 105, 110}) {
      WriteRevision(revision, revision);
      Ship(content, ToText(revision), Format("app{0}", revision));
    }
    // The update has the script and picture of 105 but the Shipped module of application 100.
    // Application 100 therefore already has that module built in, while 102 does not and finds no
    // copy in the downloaded home.
    WriteRevision(105, 100);
    Publish(content, "105");

    folder.Write("offline.json", R"({"hosts": {"cdn": "http://127.0.0.1:1", "storage": "http://127.0.0.1:1"}})");
    // With no wait at the gate, the game starts on its built-in revision while the update is still
    // being fetched.
    folder.Write("downloaded/local.json", R"({"startup_remote_gate_timeout": 0})");
    ChildProcess first(Game(100, "downloaded", true), {.environment = {"STAY=1"}});
    ASSERT_TRUE(first.WaitForOutput("StartUpdate end ok=True")) << first.Output();
  }

  // The two numbers vary separately: revision goes into the files that the update changes,
  // application into the build code and the module that counts as built in.
  void WriteRevision(int revision, int application) const {
    folder.Write("source/BuildInfos.json", Format(R"({{"buildCode": "{0}"}})", application));
    folder.Write("source/lua/Shipped/module.lua", Format("-- of application {0}", application));
    folder.Write("source/lua/Updated/module.lua", Script(revision));
    folder.Write("source/pictures/card.bytes", Picture(revision));
  }

  Command Game(int application, const std::string& home, bool online) const {
    return {Program("lumo"), "--headless",
            "--content",     folder.Path(Format("app{0}", application)),
            "--home",        folder.Path(home),
            "--settings",    folder.Path(online ? "servers/settings.json" : "offline.json")};
  }

  // Each start gets a home of its own, because starts run at the same time and may change what
  // they find there.
  std::string CopyHome() {
    const std::string home = Format("home{0}", ++homes_);
    CopyFolder(folder.Path("downloaded"), home);
    return home;
  }

  // Bundles are named by the hash of their content, so the path of a damaged file can be worked
  // out from the text that was put into it.
  static std::string BundleOf(const std::string& bytes) {
    return Format("Bundles/Default/{0}.bundle", PackageFiles::HashOf(bytes));
  }

 private:
  int homes_ = 0;
};

TEST_F(CacheTest, WhateverItsStateAStartRunsOneWholeRevision) {
  const std::string marker = "ManifestFiles/Default.version", hash = "ManifestFiles/Default_105.hash",
                    manifest = "ManifestFiles/Default_105.manifest", script = BundleOf(Script(105)),
                    picture = BundleOf(Picture(105));
  // A missing file is kept apart from a spoilt one because the outcome can differ: without its
  // hash file application 100 runs 100 even online, but with a spoilt one it fetches 105 again.
  const std::vector<Damage> all = {Damage::Missing, Damage::Empty, Damage::Cut, Damage::Altered},
                            spoilt = {Damage::Empty, Damage::Cut, Damage::Altered};
  const struct {
    int application;
    std::vector<std::string> files;
    std::vector<Damage> damages;
    // The row for 102 with no files damages nothing; its single damage only makes the loop run
    // once. Online it can fetch the module it lacks and runs 105, offline it stays at 102.
    // Application 105 needs no cache to run 105, and 110 is newer than the update, so it keeps its
    // own revision.
    int online, offline;  // The revision that runs.
  } cases[] = {{100, {marker}, all, 100, 100},
               {100, {hash}, {Damage::Missing}, 100, 100},
               {100, {hash}, spoilt, 105, 100},
               {100, {manifest}, {Damage::Missing}, 100, 100},
               {100, {manifest}, spoilt, 105, 100},
               {100, {script}, all, 105, 100},
               {100, {picture}, all, 105, 100},
               {102, {}, {Damage::Missing}, 105, 102},
               {102, {hash, manifest, script}, spoilt, 105, 102},
               {105, {marker, hash, manifest, script, picture}, all, 105, 105},
               {110, {marker, hash, manifest, script, picture}, all, 110, 110}};

  for (const auto& [application, files, damages, with_cdn, without_cdn] : cases) {
    // The starts of one row run side by side, since much of each is waiting.
    std::list<ChildProcess> games;
    std::vector<std::pair<std::string, std::string>> expected;
    for (const Damage damage : damages) {
      for (const bool online : {true, false}) {
        const std::string home = CopyHome();
        for (const std::string& file : files) Inflict(damage, folder.Path(home + "/packages/" + file));
        // This first start still runs 105, but without its picture. Only the next start in the
        // same home has to be whole again: 105 online, 100 offline.
        if (files == std::vector{picture} && damage == Damage::Altered) {
          // It has the right size, so only its use finds it out.
          ChildProcess finder(Game(application, home, online));
          ASSERT_TRUE(finder.WaitForOutput("running 105: script 105, no picture.")) << finder.Output();
        }
        // Games and expected lines are added in the same order, and the loop below relies on that
        // when it takes them from the front together. The first row starts 4 damages times 2
        // connections, 8 games in all.
        games.emplace_back(Game(application, home, online));
        expected.emplace_back(
            Whole(online ? with_cdn : without_cdn),
            Format("application {0}, online {1}, {2}: {3}", application, online, damage, Text::Join(" ", files)));
      }
    }
    for (const auto& [line, what] : expected) {
      SCOPED_TRACE(what);
      ASSERT_TRUE(games.front().WaitForOutput(line)) << games.front().Output();
      games.pop_front();
    }
  }
}

}  // namespace
}  // namespace Testing
