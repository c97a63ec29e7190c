/*
 * Runs the real program through an update from revision 100 to 105, where every module can tell
 * which revision it came from. The tests cover the switch at a soft restart, the tables, shaders
 * and chat of the sample game after it, and kills at various moments of the launch. A revision is
 * shipped with the application first; the source is then changed and published, so the servers
 * hold what the application lacks.
 */
#include <csignal>
#include <thread>

#include "platform/base/random.h"
#include "platform/base/text.h"
#include "tests/system/system_test.h"

namespace Testing {
namespace {

using Engine::Format;
using testing::HasSubstr;

constexpr int kModules = 12;

// Two revisions of a game whose modules lie in many bundles, each of which says which revision it belongs to.
class HotUpdateTest : public SystemTest {
 protected:
  void SetUp() override {
    SystemTest::SetUp();
    const std::string content = CopyContent("source");
    WriteRevision(100);
    Ship(content, "100");
    WriteRevision(105);
    Publish(content, "105");
  }

  // Each piece carries its number, so that no two have the same content, and 200,000 dashes in a
  // Lua comment. The twelve together come to about 2.4 MB of source, which gives the download some
  // length.
  void WriteRevision(int revision) const {
    for (int i = 1; i <= kModules; ++i) {
      folder.Write(Format("source/lua/Piece{0}/piece.lua", i),
                   Format("return {0} -- {1} {2}", revision, i, std::string(200'000, '-')));
    }
    // revision() loads every piece and fails if one is of another revision, so a line with a
    // number in it is proof that all twelve agree. The listener is set while the script loads,
    // before START_GAME runs, so that it does not miss the end of the download.
    folder.Write("source/lua/Bootstrap/main.lua", Format(R"(
      local function revision()
        for i = 1, {1} do assert(require("Piece" .. i .. ".piece") == {0}, "a mixture of revisions") end
        return {0}
      end
      LumoKit.Bridge.SetNotifyToLua(function(name, event)
        if name ~= "HotDownload_Complete" then return end
        print("downloaded " .. event.Args[0] .. " while running " .. revision())
        LumoKit.Bridge.RequestSoftRestart("ApplyHotfix")
      end)
      function START_GAME() print("running " .. revision() .. ".") end)",
                                                         revision, kModules));
  }

  Command Game(const std::string& home) const { return Lumo({"--headless", "--content", folder.Path("app")}, home); }
};

TEST_F(HotUpdateTest, TheOldScriptsRunUntilASoftRestartBringsTheNewOnes) {
  // The scripts must be up before the download ends, to hear of it.
  folder.Write("home/local.json", R"({"startup_remote_gate_timeout": 0})");
  // Renaming the "tool" key leaves the settings without that host, while the other servers stay
  // reachable.
  ChildProcess lumo(
      {Program("lumo"), "--headless", "--content", folder.Path("app"), "--home", folder.Path("home"), "--settings",
       folder.Write("cdn_only.json",
                    Engine::Text::Replace(folder.Read("servers/settings.json"), "\"tool\"", "\"unused\""))});
  // The second line comes from the old scripts: the download is complete, yet they still find
  // revision 100 in every piece. Only the restart they ask for brings 105.
  for (const char* line :
       {"running 100.", "downloaded 105 while running 100", "running 105.", "soft-restart/> success"}) {
    ASSERT_TRUE(lumo.WaitForOutput(line)) << lumo.Output();
  }
}

TEST_F(SystemTest, AfterAnUpdateTheSampleHasTheNewTablesAndShadersAndItsChatAgain) {
  const std::string content = CopyContent("source");
  // This runs once per revision. The coroutine polls until chat is logged in and the version file
  // on disk says 105. In the first run the active version is still 100, so the new table row and
  // shader must be absent, and it asks for a restart. In the second both must be there, and the
  // game quits.
  Engine::Files::Append(content + "/lua/Bootstrap/main.lua", R"(
    local layers = gen.conf.conf_loader.Data.GetLayerMap()
    local updated = Assets.AssetApi.GetPackage("Default").ActiveVersion == "105"
    local marker = Match3.Applet.PersistentDirectory .. "packages/ManifestFiles/Default.version"
    Engine.SceneObject("Pool").Transform:StartCoroutine(function()
      if not Supports.Support.Inst.RtmProxy.LoginOk or Engine.File.ReadAllText(marker) ~= "105" then return true end
      assert(layers:ContainsKey(105) == updated, "the table is of another revision")
      assert((Engine.Shader.Find("Sample/New") ~= nil) == updated, "the shader is of another revision")
      if updated then Engine.Application.Quit() else LumoKit.Bridge.RequestSoftRestart("ApplyHotfix") end
    end))");
  Ship(content, "100");
  // The row and the shader are added after 100 was shipped, so they exist only in the update.
  Engine::Files::Append(content + "/config/LayerConf.textproto", "LayerMap { key: 105 value { id: 105 } }\n");
  folder.Write("source/shaders/Sample/New.shader", folder.Read("source/shaders/Match3/CandyCaneFlow.shader"));
  Publish(content, "105");
  EXPECT_THAT(RunProcess(Lumo({"--headless", "--content", folder.Path("app")})), EndedCleanly());
}

TEST_F(HotUpdateTest, AfterAKillAtAnyMomentTheNextStartRunsOneWholeRevision) {
  // The fixed seed gives the same series of delays in every run of the test.
  Engine::Random random(7);
  for (int round = 0; round < 8; ++round) {
    const std::string home = Format("home{0}", round);
    {
      ChildProcess victim(Game(home));
      // Even rounds kill soon after the greeting, odd ones once the download reports progress,
      // each after a further delay of up to 60 milliseconds.
      ASSERT_TRUE(victim.WaitForOutput(round % 2 ? "PreDownload progress" : "Greet ok")) << victim.Output();
      std::this_thread::sleep_for(std::chrono::microseconds(random.Range(0, 60'000)));
      victim.Signal(SIGKILL);
    }
    // With no servers, so that nothing that is missing can be fetched.
    const auto next = RunProcess({Program("lumo"), "--headless", "--frames", "60", "--content", folder.Path("app"),
                                  "--home", folder.Path(home)});
    EXPECT_THAT(next.output, testing::AnyOf(HasSubstr("running 100."), HasSubstr("running 105."))) << round;
    // Running 100 is a fair result, but only as an ordinary start and not as a rescue from a
    // broken cache.
    EXPECT_THAT(next.output, testing::Not(HasSubstr("fallback to built-in")));
  }
}

}  // namespace
}  // namespace Testing
