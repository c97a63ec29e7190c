/*
 * Works the debug console as a tester would, by clicking, typing and choosing in its panel, and
 * checks what reaches the options' owners. Options come from two sides: the host installs its own
 * through DebugOptions, and scripts declare theirs through DebuggingCheat, whose table of
 * functions holds the values. Options are declared before the panel is opened. The last test
 * leaves the panel out and checks the helper that passes commands and parameters between C++ and
 * Lua tables.
 */
#include "core/kit/settings/hot_update.h"
#include "platform/base/files.h"
#include "platform/vendor/console/debug_console.h"
#include "script_api/debug_helper.h"
#include "script_api/scene/debug_options.h"
#include "tests/script_api/script_api_fixture.h"
#include "tests/support/display/pixels.h"

namespace {

using namespace Engine;
using namespace Testing;
using Match3::DebugOptions;

struct Debugging : ScriptApiTest {
  // Initialises the console before showing its panel, then runs two frames so that the rows can be
  // looked up by name.
  void OpenPanel() {
    DebugConsole::Init();
    DebugConsole::ShowPanel();
    StepFrames(2);
  }
};

TEST_F(Debugging, TriggerNeedsThreeClicksUnlessToldOtherwise) {
  DebugOptions::Install([] {});
  DebugConsole::Init();
  Step();
  // Visibility is checked before each click, so the panel may not open until the third.
  for (int click = 0; click < 3; ++click) {
    EXPECT_FALSE(DebugConsole::IsPanelVisible());
    Click("Trigger");
  }
  Step();
  Click("DebuggerTriggerSingleClick/Box");
  Click("Close");
  EXPECT_FALSE(DebugConsole::IsPanelVisible());
  // The choice of a single click has to outlive the panel it was made in: once that is destroyed,
  // one click is enough.
  DebugConsole::DestroyPanel();
  Step(5);
  Click("Trigger");
  EXPECT_TRUE(DebugConsole::IsPanelVisible());
}

TEST_F(Debugging, HostOptionsWork) {
  int restarts = 0;
  DebugOptions::Install([] {});
  // Installing again replaces the restart callback and adds no second set of options. The count
  // stays at 7, and the restart below reaches this callback.
  DebugOptions::Install([&] { ++restarts; });
  OpenPanel();
  EXPECT_EQ(DebugConsole::Options().size(), 7);
  EXPECT_EQ(TextOf("PlatformConfigExperimentVariants/Value"), "(未请求或暂无数据)");
  // The box stands for a file: ticking it writes the hook, and clearing it deletes the file again.
  Click("HotUpdateHook/Box");
  EXPECT_EQ(Files::Read(AssetUpdate::HotUpdate::HookFilepath()),
            R"({"applicationVersion" : "0.8.6", "assetVersion": "10000"})");
  Click("HotUpdateHook/Box");
  EXPECT_FALSE(Files::Exists(AssetUpdate::HotUpdate::HookFilepath()));
  Click("DeveloperSoftRestart/Value");
  EXPECT_EQ(restarts, 1);

  Click("RefreshPlatformConfigExperiment/Value");
  EXPECT_TRUE(log.Contains("[Kestrow] 实验刷新失败：Rtconf 未初始化。"));
  // The same button now fails for another reason. The services run, but their SDK gives no
  // answers, so there is still no Qvid to refresh with.
  StartServices();
  Click("RefreshPlatformConfigExperiment/Value");
  EXPECT_TRUE(log.Contains("[Kestrow] 实验刷新失败：当前没有可用的 Qvid。"));
}

TEST_F(Debugging, ExperimentsAreListedWithTheirChineseNames) {
  const auto format = DebugOptions::FormatExperimentVariantsFromPlatformConfig;
  // The Latin letter and digit after the Chinese variant name are dropped, and entries are
  // separated by a blank line. A name that is a number is written as text, and a missing variant
  // leaves nothing after the colon.
  EXPECT_EQ(
      format(R"({"variant_list": [{"experiment_name": "shop", "variant_name": "对照组B2"}, {"experiment_name": 7}]})"),
      "shop：对照组\n\n7：");
  EXPECT_EQ(format(R"({"variant_list": []})"), "(无 variant_list 或为空)");
  // Broken JSON, a root that is not an object and an entry that is not an object all give a
  // message instead of an exception.
  for (const char* bad : {"{", "[]", R"({"variant_list": [1]})"})
    EXPECT_THAT(format(bad), testing::StartsWith("(解析失败) "));
}

TEST_F(Debugging, ScriptsOptionsLiveInTheirTable) {
  DebugOptions::Install([] {});
  // The console reads and writes through GetValue and SetValue, so the values table stays the one
  // store. Coins is declared twice and the later declaration wins, as its caption shows below.
  // Spend stays hidden until Rich is true.
  Run(R"(
    values = { Coins = 5, Rich = false, Mode = Engine.LoadSceneMode.Additive }
    cheat = Match3.DebuggingCheat({
      GetValue = function(_, field) return values[field] end,
      SetValue = function(category, field, value) values[field] = value note(category, field, value) end,
      IsVisible = function(_, name) return name ~= "Spend" or values.Rich end,
      Notify = note })
    cheat:AddProperty("Bank", "Coins", 1, "string")
    cheat:AddProperty("Bank", "Coins", 2, "integer", "Coins owned")
    cheat:AddProperty("Bank", "Rich", 1, "boolean")
    cheat:AddProperty("Bank", "Mode", 4, Engine.LoadSceneMode)
    cheat:AddNotify("Bank", "Spend", 3))");
  OpenPanel();
  EXPECT_EQ(TextOf("Coins/Caption"), "Coins owned");
  EXPECT_EQ(TextOf("Mode/Value"), "Additive");
  EXPECT_FALSE(IsShown("Spend"));
  Type("Coins/Value", "12");
  Hit(KeyCode::Return);
  // Text that is no integer is not passed to SetValue: the notes hold one entry for Coins, and the
  // field shows 12 again.
  Type("Coins/Value", "many");
  Click("Rich/Box");
  Choose("Mode/Value", "Single");
  EXPECT_EQ(TextOf("Coins/Text"), "12");

  // A name that was not declared is accepted without an error. Rich is true by now, so Spend can
  // be clicked.
  Run("cheat:SetPropertyChanged('undeclared')");
  StepFrames(2);
  Click("Spend/Value");
  EXPECT_EQ(Notes(), "Bank:Coins:12 Bank:Rich:true Bank:Mode:0 Bank:Spend:nil");
  // The script changes its value directly, so the row has to be told before it shows the new one.
  Run("values.Coins = 99 cheat:SetPropertyChanged('Coins')");
  Step();
  EXPECT_EQ(TextOf("Coins/Text"), "99");

  // Scripts can find the row object, but its OnChosen is not among the members they can reach.
  EXPECT_THAT(
      Run("return errorOf(function() Engine.Object.FindObjectsOfType(Engine.OptionRow)[0]:OnChosen(0) end)").ToString(),
      testing::HasSubstr("no member"));
  Screenshot().Save("console");
  Run("cheat:Dispose()");
  Step();
  EXPECT_FALSE(IsShown("Coins"));
}

TEST_F(Debugging, AbsentAndFailingFunctionsDoNotFailTheCaller) {
  // The first cheat has no functions at all, so its calls do nothing and OptInt falls back to 4.
  // The second answers 9 for OptInt but has no function for OptProp, which returns the fallback.
  // Disposing of the first after the second was made must leave the second as Inst.
  Run(R"(
    local Cheat = Match3.DebuggingCheat
    note(Cheat.OptBool("x", true))
    local first = Cheat({})
    first:AddProperty("A", "b", 0, "number") first:OnNotification("n", 1) first:Output("text")
    note(Cheat.OptInt("x", 4))
    second = Cheat({ GetInt = function() return 9 end, IsVisible = error, OnNotification = note, Notify = note })
    first:Dispose()
    second:AddNotify("A", "Go", 0) second:OnNotification("n") second:OnNotification("n", 1)
    note(Cheat.Inst == second, Cheat.OptInt("x", 4), Cheat.OptProp("x", 4)))");
  EXPECT_EQ(Notes(), "true 4 n n:1 nil:n:1 true:9:4");
  // Go is the option left, since disposing of the first cheat took its property away. The error
  // comes from IsVisible, which is Lua's own error function here.
  EXPECT_EQ(DebugConsole::Options().size(), 1);
  EXPECT_EQ(TakeErrors().size(), 1);
}

TEST_F(Debugging, HelperSendsTheLastCommandAndKeepsParametersInStep) {
  Run(R"(DebugCmd = { Main = note }
         DebugHelper = { GetParam1 = function() return 1.5 end, GetParam2 = function() return "2" end, SetParam2 = note })");
  Match3::DebugHelper::Init();
  auto& helper = Get<Match3::DebugHelper>("DebugHelper");
  // Two messages before one step: the later replaces the earlier, and Main is called with "second"
  // alone.
  helper.AddMsg("first");
  helper.AddMsg("second");
  Step();
  EXPECT_EQ(helper.param1, 1.5f);
  // A change made on this side is sent to SetParam2 as a float, hence 3.0 in the notes. The 2 that
  // was read from the script is not sent back.
  helper.param2 = 3;
  StepFrames(2);
  EXPECT_EQ(Notes(), "second 3.0");
}

}  // namespace
