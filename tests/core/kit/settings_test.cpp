/*
 * Checks the server addresses and flags that Applet works out from the deployment hosts and the
 * build record, and the values that LocalJson keeps in a file. A case puts its hosts, content or
 * file in place first and then calls Applet::Initialize or makes a LocalJson, because a flag asked
 * for before Initialize throws. The results are judged by the returned values, the captured log
 * and the files in the home directory.
 */
#include "core/kit/kit_types.h"
#include "core/kit/logging/lumo_log.h"
#include "core/kit/settings/applet.h"
#include "core/kit/settings/config.h"
#include "core/kit/settings/local_json.h"
#include "platform/base/deployment.h"
#include "platform/base/files.h"
#include "platform/base/json.h"
#include "platform/scene/content.h"
#include "tests/support/scene/scene_test.h"
#include "tests/support/working_directory.h"

namespace LumoKit {
namespace {

using namespace Engine;
using namespace testing;
using Match3::Applet;

// Each host has a different name, so an expected address also shows which host it was built from.
std::string Hosts(bool production) {
  return std::string(R"({"production": )") + (production ? "true" : "false") + R"(, "secrets": {"platformConfig": "s"},
    "hosts": {"game": "https://game.test", "tool": "https://tool.test", "abTest": "https://ab.test",
              "abTestCdn": "https://ab-cdn.test", "cdn": "https://cdn.test"}})";
}

class Settings : public Testing::SceneTest {
 protected:
  Settings() : SceneTest({RegisterKitTypes}) {}
};

TEST_F(Settings, AProductionSdkWithoutABuildRecordMakesASilentProductionBuild) {
  const Deployment::Override hosts(Hosts(true));
  Resources::Library().UnmountAll();
  EXPECT_THROW(Applet::GameProduction(), NullReferenceError);
  LumoLog::Warning("early");
  Applet::Initialize();

  EXPECT_TRUE(Applet::GameProduction() && Applet::HotUpdateEnable());
  // BuildCode stands here as a condition: it must hold no value at all when there is no build
  // record.
  EXPECT_FALSE(Applet::GameCheat() || Applet::LogMore() || Applet::BuildCode());
  EXPECT_EQ(Applet::BuildTime(), 1'704'067'200);
  EXPECT_EQ(Applet::PaymentServer(), "https://game.test/api/request");
  EXPECT_EQ(Applet::TestUrl(), "https://game.test/api");
  EXPECT_THAT(Applet::PmtServerList(), ElementsAre("https://ab-cdn.test/abtest/get_experiment_variant",
                                                   "https://ab.test/abtest/get_experiment_variant"));
  EXPECT_EQ(Match3::Config::CdnRoot(), "https://cdn.test/ovk");

  Applet::SetLogMore(true);
  // {5} has no argument to fill it. In a production build the message is dropped even after
  // SetLogMore(true), so the log below still holds just the line written before Initialize.
  LumoLog::ErrorFormat("not even formatted {5}");
  EXPECT_THAT(log.Lines(), ElementsAre("ovk/core/> early"));
}

TEST_F(Settings, ScriptsSeeTheDevelopmentAddresses) {
  const Deployment::Override hosts(Hosts(false));
  // PmtServerList is the host's list and counts from 0, unlike a Lua table. The boolean goes
  // through tostring because table.concat takes only strings and numbers.
  EXPECT_EQ(
      RunLua(R"(
    local applet = Match3.Applet
    applet.Initialize()
    LumoKit.LumoLog.DebugFormat("{0:0.##} of {1}", 1 / 3, applet.Platform)
    return table.concat({applet.GameServer, applet.PmtServer, applet.PmtServerList[0], applet.PmtSecret,
                         tostring(applet.HotUpdateEnable), applet.PersistentAssetsDirectory}, " "))")
          .AsString(),
      "https://tool.test/ovk/request http://ab.test/ https://ab.test/abtest/get_experiment_variant/error s false " +
          home.Path("assets/"));
  EXPECT_THAT(log.Lines(), ElementsAre("ovk/core/> 0.33 of Android"));
}

TEST_F(Settings, TheBuildRecordNamesItsOwnServerAndAMissingHostIsNamedWhereItIsNeeded) {
  AddContent("BuildInfos.json",
             R"({"production": true, "buildCode": "42", "gameServer": "http://a/request/b/request"})");
  Applet::Initialize();
  EXPECT_TRUE(Applet::HotUpdateEnable() && !Applet::SdkProduction());
  EXPECT_EQ(Applet::BuildCode(), "42");
  EXPECT_EQ(Applet::TestUrl(), "http://a/b");
  // PmtServer is passed uncalled, as ThrowsMessage calls it itself. Initialize has succeeded
  // without this host, so the error comes with the first use.
  EXPECT_THAT(Applet::PmtServer, ThrowsMessage<MissingKeyError>(HasSubstr("hosts.abTest")));
}

TEST_F(Settings, LocalSettingsConvertValuesAndReachTheFileOnlyWithSave) {
  const std::string path =
      home.Write("local.json", R"({"n": "12", "f": 2.5, "on": 1, "yes": true, "word": "x", "list": [1]})");
  const auto root = std::make_shared<LocalJson>(path);
  EXPECT_EQ(root->GetInt("n", 0), 12);
  EXPECT_EQ(root->GetString("f", ""), "2.5");
  EXPECT_TRUE(root->GetBool("on", false));
  // true counts as 1 for both number types, hence 1 + 1 = 2.
  EXPECT_EQ(root->GetInt("yes", 0) + root->GetFloat("yes", 0), 2);
  // Conversions that succeed give no warning. The two that follow cannot succeed: they return the
  // caller's default and warn with the key's name.
  EXPECT_THAT(log.Lines(), IsEmpty());
  EXPECT_EQ(root->GetFloat("word", 3), 3);
  EXPECT_EQ(root->GetString("list", "none"), "none");
  EXPECT_THAT(log.Warnings(), ElementsAre(HasSubstr("\"word\""), HasSubstr("\"list\"")));

  LocalJson nested(root, "audio");
  root->SetInt("level", 7);
  root->Load();
  // Load goes back to what the file says, so the unsaved 7 is lost and the default comes back.
  EXPECT_EQ(root->GetInt("level", -1), -1);
  root->SetInt("level", 8);
  root->SetString("word", std::nullopt);
  // A stored null is a value of its own: it is returned as nullopt and not replaced by the
  // default.
  EXPECT_EQ(root->GetString("word", "default"), std::nullopt);
  nested.SetFloat("volume", 0.1f);
  EXPECT_FALSE(LocalJson(path).HasKey("level"));
  // Saving the nested part writes the whole file, the root's "level" included. The part was made
  // before root->Load() and must still belong to the root after it.
  nested.Save();
  EXPECT_THAT(home.Read("local.json"), AllOf(HasSubstr(R"("level": 8)"), HasSubstr("\"volume\": 0.1\n")));
}

TEST_F(Settings, LocalSettingsNestNoDeeperThanTheirFileCanBeRead) {
  const std::string path = home.Path("local.json");
  auto deepest = std::make_shared<LocalJson>(path);
  // The root is the first level and the loop adds kMaxJsonDepth - 1 more. With a limit of 4 that
  // would be the root and three parts, and a fifth level is refused.
  for (int depth = 1; depth < kMaxJsonDepth; ++depth) deepest = std::make_shared<LocalJson>(deepest, "inner");
  EXPECT_THROW(LocalJson(deepest, "inner"), ArgumentError);
  deepest->SetInt("level", 1);
  deepest->Save();
  EXPECT_TRUE(LocalJson(path).HasKey("inner"));
}

TEST_F(Settings, AMalformedLocalFileIsSetAsideAndDoesNotStopTheStart) {
  home.Write("local.json", "{ oops");
  Applet::Initialize();
  // Save must not overwrite the unreadable text: that has moved to local.json.damaged-1, and the
  // settings start again as an empty object.
  Applet::LocalConfiguration()->Save();
  EXPECT_EQ(home.Read("local.json"), "{}");
  EXPECT_EQ(home.Read("local.json.damaged-1"), "{ oops");
}

TEST_F(Settings, ALocalFileWithoutAFolderIsInTheCurrentOne) {
  const Testing::WorkingDirectory here(home.Path());
  RunLua("LumoKit.LocalJson('plain.json'):Save()");
  EXPECT_EQ(home.Read("plain.json"), "{}");
}

TEST_F(Settings, ProgramsThatShareTheLocalFileKeepEachOthersValues) {
  const std::string path = home.Write("local.json", R"({"audio": {"volume": 1, "mute": false}})");
  const auto first = std::make_shared<LocalJson>(path);
  const auto second = std::make_shared<LocalJson>(path);
  LocalJson(first, "audio").SetInt("volume", 2);
  first->Save();
  // The second copy was read before the first one saved and still holds volume 1. The file must
  // end with volume 2, so Save may write just what its own copy changed.
  LocalJson(second, "audio").SetBool("mute", true);
  second->Save();
  EXPECT_EQ(ParseJson(home.Read("local.json")), ParseJson(R"({"audio": {"volume": 2, "mute": true}})"));
}

}  // namespace
}  // namespace LumoKit
