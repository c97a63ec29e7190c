/*
 * Checks the Lua environment that the game's scripts run in: where require finds a module, which
 * host names scripts can use, when references are released, and how host and scripts call each
 * other and exchange tables. The fixture starts one environment for each case and Run executes
 * text in it. Calls that fail are expected either to throw or to leave an error in the log, and
 * the cases tell the two apart.
 */
#include "core/lua/lua_utils.h"
#include "platform/base/text.h"
#include "platform/packages/asset_manager.h"
#include "tests/core/lua/lua_fixture.h"
#include "tests/platform/packages/package_fixture.h"

namespace LumoKit {
namespace {

using namespace Engine;
using namespace LuaModule;
using namespace testing;

using LuaEnvironment = Testing::LuaFixture;

TEST_F(LuaEnvironment, APatchFileComesBeforeThePackage) {
  Testing::TempDir source;
  source.Write("package.json", R"({"tags": {"album": ["lua/album"]}, "onDemand": ["album"]})");
  source.Write("lua/Bootstrap/main.lua", "-- the game's");
  // The packaged modules return the same word, so any other result must come from the patch file.
  for (const char* file : {"lua/a/b.lua", "lua/a/c.lua", "lua/album/card.lua"}) source.Write(file, "return 'packaged'");
  source.Write("BuildInfos.json", R"({"buildCode": "1"})");
  Pack::PackContent({source.Path(), home.Path("built-in"), "1", "Default", /*ship=*/true});
  Servers::LocalServers servers(home.Path("servers"));
  AssetManager::Initialize();
  const auto package = AssetManager::CreatePackage("Default");
  package->Initialize(
      {PlayMode::Host, home.Path("built-in"), std::make_shared<CdnAddresses>(servers.Start<Servers::Cdn>())});
  const auto activation = package->UpdateManifest("1");
  // The package serves its modules once the manifest is active, so the case stops here if that
  // does not happen.
  ASSERT_TRUE(StepUntil([&] { return activation->IsDone(); }));

  // A patch lies under assets without the package's "lua/" prefix. It returns its own chunk name,
  // which must be "a/b" and not the path on disk.
  const std::string patch = home.Write("assets/a/b.lua", "return debug.getinfo(1).short_src");
  EXPECT_EQ(Run("return require 'a.b' .. ' ' .. require 'a.c'").AsString(), "a/b packaged");
  EXPECT_THAT(log.Lines(), ElementsAre("lua/loader/> load patch file: [" + patch + "]}"));
  // There is just a b.lua on disk; the check takes the .bytes name as another name for it.
  EXPECT_TRUE(LuaPlugin::CheckExists(home.Path("assets/a/b.bytes")));

  EXPECT_THROW(Run("require 'album.card'"), ScriptError);
  // A module that is on demand and not yet fetched gives one error, where a missing module is
  // tried three times.
  EXPECT_THAT(TakeErrors(), Contains(HasSubstr("load lua")).Times(1));
}

TEST_F(LuaEnvironment, AMissingModuleIsTriedThreeTimes) {
  EXPECT_THROW(Run("require 'no.such'"), ScriptError);
  EXPECT_THAT(TakeErrors(),
              ElementsAre(_, _, "!> load lua [lua/no/such] error. attempt=3 locationValid=False needDownload=False"));
}

TEST_F(LuaEnvironment, EveryAliasOfTheLayersBelowResolves) {
  const std::string_view script = LuaInitializer::PreloadScript;
  // The names are cut out of the preload script itself, between "[[" and "]]", so an alias added
  // there is covered here without further work.
  const auto names = Text::SplitOnce(Text::SplitOnce(script, "[[").second, "]]").first;
  for (const std::string& name : Text::SplitAny(names, " \n", Text::Empties::Drop)) {
    EXPECT_EQ(Run(Format("return {0} and {0}_t.Name", name)).ToString(), name);
  }
  // Nothing makes the folder "d" beforehand, so writing the file has to. GetFiles gives a host
  // array that counts from 0, and 2.5 converts to 2, not 3.
  Run(R"(
    local path = Path.Combine(Application.PersistentDataPath, "d", "f.txt")
    File.WriteAllText(path, Convert.ToBase64String("hi"))
    note(File.ReadAllText(Directory.GetFiles(Path.GetDirectoryName(path))[0]), Convert.ToInt32(2.5), Char.IsLetter("農"),
         #Guid.NewGuid(), GC.GetTotalMemory() > 0))");
  EXPECT_EQ(Notes(), "aGk=:2:true:36:true");
}

TEST_F(LuaEnvironment, DroppedReferencesAreReleasedEveryTenRealSeconds) {
  // The host drops the returned table at once, but Lua can collect it only after the plugin has
  // released its reference.
  Run("return setmetatable({}, {__gc = function() note 'gone' end})");
  std::string seen;
  for (const float seconds : {3, 4, 4}) {
    // The first argument is a large 100 and has no effect on the release. The second adds up to 3,
    // 7 and 11 seconds, so the third round passes ten and the finalizer notes "gone".
    plugin->Update(100, seconds);
    Run("collectgarbage()");
    seen += "|" + Notes();
  }
  EXPECT_EQ(seen, "|||gone");
}

TEST_F(LuaEnvironment, DisposalWaitsForCallbacksAndLeavesDeadWrappersHarmless) {
  // Holding the environment here keeps it available for questions after the reset.
  const auto environment = LuaPlugin::LuaEnv();
  const LuaFunctionWrapper note = LuaUtils::QueryFunction("note");
  const auto first = FromValue<Engine::Action<>>(Run("return function() end"));
  const auto second = FromValue<Engine::Action<int>>(Run("return function() end"));
  const auto third = FromValue<Engine::Action<int>>(Run("return function() end"));
  // Three host callbacks still refer to script functions, so disposal is refused and the
  // environment stays in place. The note wrapper is not among the three that are counted.
  EXPECT_THROW(LuaInitializer::DisposeAndReset(), CallbacksAliveError);
  EXPECT_EQ(LuaPlugin::LuaEnv(), environment);
  // The argument limits how many types are listed, not the count: of two types the one with two
  // callbacks is shown.
  EXPECT_EQ(environment->GetAliveDelegateBridgeSummary(1), "alive=3 types=[void (int):2]");
  EXPECT_THAT(environment->GetAliveDelegateBridgeDetails(2),
              MatchesRegex(R"(aliveDetails=\[ref=[0-9]+ types=[^;]+; ref=[^;]+\])"));

  EXPECT_EQ(environment->ForceReleaseDelegateBridgesForSoftRestart(), 3);
  LuaInitializer::DisposeAndReset();
  EXPECT_EQ(environment->GetAliveDelegateBridgeSummary(3), "alive=0 types=[]");
  LuaInitializer::Initialize([&](auto fresh) { EXPECT_NE(fresh, plugin); });
  // note was defined in the old environment, so Notes() could not work from here on.
  EXPECT_TRUE(Run("return note").IsNil());
  // The callback and the wrapper belong to the disposed environment; calling them does nothing.
  EXPECT_NO_THROW(first());
  EXPECT_NO_THROW(note.InvokeAction(1));
}

TEST_F(LuaEnvironment, CallsByName) {
  Run("Game = {Count = function(...) return select('#', ...), ... == Game end, Fail = function() error 'boom' end}");
  // The nil counts as an argument, which gives 2. CallMethod does not pass the table itself,
  // whereas InstCallMethod passes it first, so there the count is 1 and the comparison holds.
  EXPECT_THAT(*LuaUtils::CallMethod("Game", "Count", {1, nullptr}),
              ElementsAre(Engine::Value(2), Engine::Value(false)));
  EXPECT_THAT(*LuaUtils::InstCallMethod("Game", "Count"), ElementsAre(Engine::Value(1), Engine::Value(true)));
  // A missing table and a script error both end in an empty result and a logged error, not in an
  // exception.
  EXPECT_FALSE(LuaUtils::CallMethod("None", "Count") || LuaUtils::CallMethod("Game", "Fail"));
  EXPECT_THAT(TakeErrors(),
              ElementsAre(EndsWith("找不到这个None.lua脚本"), AllOf(HasSubstr("<Fail>"), HasSubstr("boom"))));

  LuaUtils::InvokeAction("note");
  LuaUtils::InvokeAction("note", 7, true, nullptr);
  // note without arguments would leave an empty text, so the 0 shows that InvokeAction passes one
  // when it is given none.
  EXPECT_EQ(Notes(), "0 7:true:nil");
  EXPECT_THROW(LuaUtils::InvokeAction("none"), MissingMethodError);
  EXPECT_THAT([] { LuaPlugin::GetGlobalTable("None"); }, ThrowsMessage<ArgumentError>("key"));

  const auto absent = LuaUtils::QueryFunction(LuaPlugin::GetGlobalTable("Game"), "OnTap");
  EXPECT_THAT(log.Warnings(), ElementsAre("ovk/core/> ?> NO function: OnTap"));
  // The wrapper of a missing function can be called for its effect and does nothing. InvokeFunc
  // owes its caller a value and therefore throws.
  absent.InvokeMemberAction(1);
  EXPECT_THROW(absent.InvokeFunc<int>(), NullReferenceError);
}

TEST_F(LuaEnvironment, TheHostBuildsATableThatInheritsFromAScripts) {
  Run("Base = {Size = 3} Base.__index = Base");
  const auto table = LuaPlugin::LuaEnv()->NewTable();
  table.SetVal("Own", true);
  // Size is found through Base.__index, yet GetAllKeys lists just the table's own key.
  table.SetMetaTable(LuaPlugin::GetGlobalTable("Base"));
  EXPECT_EQ(table.GetVal<int>("Size"), 3);
  EXPECT_THAT(table.GetAllKeys(), ElementsAre(Engine::Value("Own")));
}

TEST_F(LuaEnvironment, TablesBecomeJsonObjects) {
  const auto json = [](std::string table) { return LuaUtils::ConvertLuaTableToJson(Run("return " + table).AsTable()); };
  // Array positions become text keys, and the largest integer keeps every digit, which a
  // conversion to double would lose.
  EXPECT_EQ(json("{1.5, {c = true}, 'x', Vector2(1, 2), math.maxinteger}"),
            R"({"1":1.5,"2":{"c":true},"3":"x","4":{"x":1.0,"y":2.0},"5":9223372036854775807})");
  // 1 and '1' would both become the key "1", so the table is refused.
  EXPECT_THROW(json("{1, ['1'] = 2}"), ArgumentError);
  // This table contains itself, and following it would not end.
  EXPECT_THROW(json("(function(t) t.a, t.b = t, t return t end)({})"), ArgumentError);
}

}  // namespace
}  // namespace LumoKit
