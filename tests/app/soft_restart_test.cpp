/*
 * Asks for soft restarts of the scripts and checks what the new scripts and the surviving host
 * objects find afterwards. A request is accepted, may wait while the scripts veto it, and then
 * passes through logged phases until it is idle again or has failed. The tests read those phases
 * from the log, and the outcome from a record kept in the preferences. Many of them leave
 * callbacks from the old scripts behind, so that any that survive show up as errors, as wrong
 * state or as extra waiting.
 */
#include "animation/effects/atlas_cache.h"
#include "app/soft_restart/soft_restart_manager.h"
#include "core/kit/events/event_dispatcher.h"
#include "platform/base/files.h"
#include "platform/base/json.h"
#include "platform/base/text.h"
#include "platform/motion/tween/designer_tween.h"
#include "platform/render/sprite.h"
#include "platform/scene/preference_store.h"
#include "platform/scene/scene_manager.h"
#include "platform/ui/controls/dropdown.h"
#include "platform/ui/controls/input_field.h"
#include "platform/ui/controls/recycling_list.h"
#include "platform/ui/text/font_text.h"
#include "services/support.h"
#include "tests/support/app/app_test.h"

namespace Match3 {
namespace {

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;
using enum SoftRestartReason;

class SoftRestartTest : public Testing::AppTest {
 protected:
  // Clears the log first, so that Logged() sees this restart alone. The request has to be accepted
  // at once; FinishRestart then runs the game until the restart is over.
  void Restart(std::string_view reason) {
    log.Clear();
    ASSERT_TRUE(RunInGame(Format("return LumoKit.Bridge.RequestSoftRestart('{0}')", reason)).AsBool());
    FinishRestart();
  }

  // What follows `marker` in each log line that has it, up to the next space.
  std::vector<std::string> Logged(std::string_view marker) const {
    std::vector<std::string> found;
    for (const std::string& line : log.Lines()) {
      // With the marker "phase=", a line "... phase=Idle id=3" yields "Idle". A line counts once,
      // however often the marker occurs in it.
      if (Text::Contains(line, marker))
        found.emplace_back(Text::SplitOnce(Text::SplitOnce(line, marker).second, " ").first);
    }
    return found;
  }

  // The record is written to the preferences as JSON text, so a test can read it after the scripts
  // that asked for the restart are gone.
  static Json LastRecord() { return ParseJson(Preferences().GetString("soft_restart:last")); }
};

TEST_F(SoftRestartTest, AnAccountSwitchPassesTheGateAndStartsFreshScripts) {
  StartGame();
  // A global of the old environment; finding it later would mean that the environment was not
  // replaced.
  RunInGame("leftover = true");
  const auto sprite = AtlasCache::LoadSprite("atlastp/edit|cursor");
  // The reason is given in lower case but recorded below as "SwitchAccount", so its case doesn't
  // matter.
  Restart("switchaccount");

  // The whole list is compared, so a phase that is missing, repeated or out of order fails the
  // test.
  EXPECT_THAT(Logged("soft-restart/> phase="),
              ElementsAre("Requested", "Preparing", "LuaBeforeRestart", "NativeCleanup", "DisposeLuaEnv",
                          "RefreshPackageManifest", "WaitRemoteGate", "CreateLuaEnv", "StartLua", "Completed", "Idle"));
  EXPECT_TRUE(RunInGame("return leftover").IsNil());
  EXPECT_NE(AtlasCache::LoadSprite("atlastp/edit|cursor"), sprite) << "an update may have changed it";
  EXPECT_TRUE(log.Contains("The sample game has started"));
  EXPECT_FALSE(log.Contains("waiting callbacks"));
  const Json record = LastRecord();
  EXPECT_EQ(record["Reason"], "SwitchAccount");
  EXPECT_EQ(record["RequestedFrom"], "Lua");
  EXPECT_EQ(record["LuaBeforeRestartResult"], "ok");
  EXPECT_EQ(record["Success"], true);
  EXPECT_TRUE(record["Error"].is_null());
}

TEST_F(SoftRestartTest, AnAccountSwitchWaitsForTheNewLogin) {
  StartGame();
  const auto former = Supports::Support::Inst()->LoginData();
  ASSERT_TRUE(former);
  Servers::Host& game = servers.GetHost("tool");
  // Just this path is held, which keeps the new login from finishing while the restart goes on.
  game.Hold("/ovk/request");
  ASSERT_TRUE(SoftRestartManager::Request(SwitchAccount, "test"));
  // Idle ends the wait too, so a restart that runs past the gate without stopping doesn't leave
  // the test stepping here.
  ASSERT_TRUE(StepUntil([] {
    const SoftRestartPhase phase = SoftRestartManager::Phase();
    return phase == SoftRestartPhase::WaitRemoteGate || phase == SoftRestartPhase::Idle;
  }));
  game.Release();
  FinishRestart();
  const auto login = Supports::Support::Inst()->LoginData();
  // A login must be there and must be another one than before; the former data left in place would
  // not do.
  EXPECT_TRUE(login && login != former);
}

TEST_F(SoftRestartTest, TheHomeScreensButtonRestartsBehindACover) {
  StartGame();
  Click("Card/Restart");
  // The cover is up straight after the click, before another frame has run.
  EXPECT_EQ(FindObjectOfType<FontText>()->Text(), "正在重启 Lua");
  // While one restart is running, a further request is turned down.
  EXPECT_FALSE(SoftRestartManager::Request(HotUpdateForceRestart, "test"));
  FinishRestart();
  // Unlike an account switch, this restart doesn't wait for the remote gate.
  EXPECT_THAT(Logged("soft-restart/> phase="), testing::Not(testing::Contains("WaitRemoteGate")));
  Step();
  // The button belongs to the newly built home screen, so this shows that a second restart can
  // follow the first.
  Click("Card/Restart");
  EXPECT_TRUE(SoftRestartManager::IsRestarting());
}

TEST_F(SoftRestartTest, WhatTheOldScriptsLeftWithTheHostIsAsIfItHadNeverBeenSet) {
  StartGame();
  // Puts a function that raises an error, or an unusual setting, in many places where the host
  // keeps something for the scripts. The __gc function sets two of them again while the old
  // environment is being closed, so clearing them before that moment is not enough.
  RunInGame(R"(local ConfManager = gen.conf.conf_loader.ConfManager
    local function stale() error("the old scripts ran") end
    ConfManager.OnDataNotFound, ConfManager.OnLazyLoadFailed, ConfManager.Loaders.ItemConf = stale, stale, stale
    gen.conf.conf_loader.Data.GetMapFunctions.ItemConf = stale
    Match3.Core.EventDispatcher.Register("Ping", stale)
    Application.Quitting:AddListener(stale)
    brisvanegame.KQAccount.Instance:SetDelegate({ OnLogout = stale }):SetDelegate({ OnLogout = stale })
    brisvanegame.KQSdkUtils.Instance:SetUtilDelegate({})
    lastWords = setmetatable({}, { __gc = function()
      ConfManager.OnDataNotFound = stale
      LumoKit.Bridge.SetNotifyToLua(stale)
    end })
    Match3.UPerf.CacheAnimationKey("stale")
    Time.TimeScale, Engine.EventSystem.Enabled, Engine.Input.MultiTouchEnabled = 0, false, false
    OnDemandRendering.RenderFrameInterval = 600
    LumoKit.Bridge.SetUICompatibility(false)
    LumoKit.Bridge.AttachGesture(LumoKit.Bridge.GameCamera.SceneObject, {})
    local sleeper = SceneObject("Sleeper")
    LumoKit.Bridge.AttachMono(sleeper, { OnEnable = stale })
    sleeper:SetActive(false)
    LumoKit.Services.Retrieve(LumoKit.ICoroutineService):StartCoroutine(function() return true end))");
  // The new entry script sets nothing up, so what is found afterwards comes from the host.
  Patch("Bootstrap/main", "function START_GAME() end");
  Restart("bugfix");
  // No waiting means that the clean-up released the callbacks at the first try.
  EXPECT_THAT(Logged("waiting callbacks attempt="), ElementsAre());

  // Were the old script still attached, its OnEnable would run here and raise the error.
  Find("Sleeper")->SetActive(true);
  // Checks the defaults one by one: the loaders answer again, the settings are back at their usual
  // values and the old listeners are gone. Then it sends an event and a logout through a new
  // listener, to show that the links between host and scripts still work.
  RunInGame(R"(local ConfManager, Data = gen.conf.conf_loader.ConfManager, gen.conf.conf_loader.Data
    assert(Data.GetItem(-1) == nil and Data.GetLevelHard(-1) == nil and Data.GetMapFunctions.ItemConf().Count)
    assert(ConfManager.OnDataNotFound and ConfManager.Loaders.ItemConf and Application.Quitting.Count == 0)
    assert(select(2, pcall(ConfManager.OnLazyLoadFailed, "a", "b")):find("OnLazyLoadFailed"))
    assert(type(brisvanegame.KQSdkUtils.Instance.UtilDelegate) == "userdata")
    assert(not pcall(Match3.UPerf.ResetTrigger, SceneObject("Figure"):AddComponent(Engine.Animator), 0))
    assert(Time.TimeScale == 1 and Engine.EventSystem.Enabled and Engine.Input.MultiTouchEnabled)
    assert(OnDemandRendering.RenderFrameInterval == 1 and not LumoKit.Bridge.HasNotifyToLua)
    assert(LumoKit.Bridge.GetUIComptability())
    assert(not LumoKit.Bridge.GameCamera.SceneObject:GetComponent(LumoKit.Bridges.GestureBridge))
    heard = {}
    LumoKit.Bridge.SetNotifyToLua(function(name) heard[name] = true end)
    Match3.Core.EventDispatcher.Notify("Ping", 0)
    brisvanegame.KQAccount.Instance:Logout())");
  // The two notifications may take some frames to arrive, so the test steps until both have been
  // heard.
  EXPECT_TRUE(StepUntil([] { return !RunInGame("return heard.Ping and heard.KQAccount_OnLogout").IsNil(); }));
}

TEST_F(SoftRestartTest, ACallbackThatComesAfterTheCleanUpIsReleasedByForceBeforeTheThirdAttempt) {
  StartGame();
  // The object's OnDestroy adds a new listener, so a callback appears after the clean-up has
  // already dealt with the listeners.
  RunInGame(R"(local pool = SceneObject("Pool")
    LumoKit.Bridge.AttachMono(pool, { OnDestroy = function() Application.Quitting:AddListener(function() end) end })
    pool:SetActive(false))");
  Restart("bugfix");
  // Two attempts wait in vain. The release by force comes before the third, so "3/3" is never
  // logged.
  EXPECT_THAT(Logged("waiting callbacks attempt="), ElementsAre("1/3", "2/3"));
  // One callback was left, that one was released, and none remained when the environment was
  // disposed of.
  EXPECT_TRUE(log.Contains("before dispose before=1 released=1 after=0"));
  EXPECT_EQ(LastRecord()["Success"], true);
}

TEST_F(SoftRestartTest, WidgetsThatOutliveTheScriptsLoseTheScriptsListenersAndKeepTheHosts) {
  // The new scripts build nothing, so the widgets below are the same ones before and after the
  // restart.
  Patch("Bootstrap/main", "function START_GAME() end");
  StartGame();
  LoadCanvas(R"(
    { "name": "Menu", "template": "ui/button", "ButtonGroup": { "isToggle": true, "container": "../Items" } },
    { "name": "Items", "template": "ui/row", "RectTransform": { "AnchoredPosition": [0, -100], "SizeDelta": [400, 30] },
      "children": [{ "name": "Only", "template": "ui/button" }] },
    { "name": "Mode", "template": "ui/dropdown", "RectTransform": { "AnchoredPosition": [0, 100] },
      "Dropdown": { "Options": ["a", "b"] } },
    { "name": "Field", "template": "ui/input_field", "RectTransform": { "AnchoredPosition": [0, 200] } },
    { "name": "Rows", "template": "ui/scroll_frame",
      "RectTransform": { "AnchoredPosition": [300, 0], "SizeDelta": [150, 100] },
      "RecyclingList": { "Templates": ["Row"] }, "children": [{ "name": "Row" }] },
    { "name": "Bet", "RectTransform": { "AnchoredPosition": [-300, 0] }, "Image": {}, "BetMultiplierController": {},
      "BetMultiplierInput": {}, "BetMultiplierAnim": {} })");
  // Gives each widget a script callback that would raise an error if it were called after the
  // restart; the list gets a data source made of script functions.
  RunInGame(R"(local function get(name, type) return SceneObject.Find(name):GetComponent(type) end
    local function stale() error("the old scripts ran") end
    get("Menu", LumoKit.UI.ButtonGroup).onClick:AddListener(stale)
    get("Mode", Engine.Dropdown).OnValueChanged:AddListener(stale)
    get("Field", Engine.InputField).OnValidateInput = stale
    get("Bet", LumoKit.UI.BetMultiplierController).OnClicked:AddListener(stale)
    local list = get("Rows", Engine.RecyclingList)
    list.DataSource = Match3.Lua.Proxy.LuaScrollerDelegate({
      GetNumberOfCells = function() return 1 end,
      GetCellViewSize = function() return 20 end,
      GetCellView = function() return list:NewItem("Row") end }))");
  // Opens the dropdown before the restart, so that its list is on screen while the scripts are
  // replaced.
  Click("Mode");
  EXPECT_EQ(Get<RecyclingList>("Rows").ShownCount(), 1);
  Restart("bugfix");
  EXPECT_THAT(Logged("waiting callbacks attempt="), ElementsAre());

  // The choice goes through the dropdown's own listener on the item. Option "b" has index 1.
  Click("List/b");
  EXPECT_EQ(Get<Dropdown>("Mode").Value(), 1);
  // With the old validator still in place, typing would call a function of the closed environment.
  Type("Field", "typed");
  EXPECT_EQ(Get<InputField>("Field").Text(), "typed");
  // The single row came from the script's data source, and without it the list has to be empty.
  EXPECT_EQ(Get<RecyclingList>("Rows").ShownCount(), 0);
  Click("Bet");
  // The click still moves the widget down from its starting height of 0, which is the host's own
  // reaction.
  EXPECT_LT(Get<RectTransform>("Bet").AnchoredPosition().y, 0);
  // A widget that was cleaned must also take listeners from the new scripts.
  RunInGame(R"(SceneObject.Find("Menu"):GetComponent(LumoKit.UI.ButtonGroup).onClick:AddListener(function(button)
      heard = button.Name
    end))");
  Click("Only");
  EXPECT_EQ(RunInGame("return heard"), Value("Only"));
  // The group's own toggle still works: the menu's click hides its container.
  Click("Menu");
  EXPECT_FALSE(IsShown("Items"));
}

TEST_F(SoftRestartTest, OnlyTheScriptsTweensEnd) {
  Patch("Bootstrap/main", "function START_GAME() end");
  StartGame();
  // These two tweens belong to the content, not to the scripts. The spinner turns without end, and
  // the drawer doesn't start by itself.
  LoadCanvas(R"(
    { "name": "Spinner", "TweenAnimation": { "Kind": "LocalRotate", "EndValue": [0, 0, 90], "Loops": -1 } },
    { "name": "Drawer", "TweenAnimation": { "Kind": "LocalMove", "EndValue": [500, 0], "AutoPlay": false } },
    { "name": "Pulse" }, { "name": "Slide" })");
  // Two tweens that the scripts start: one that loops forever and one with a length of 1000.
  RunInGame(R"(local tweens = Engine.TweenEngine.A
    tweens:Scale(SceneObject.Find("Pulse").Transform, 2, 1):SetLoops(-1)
    Match3.Animation.UTween.LocalMove(SceneObject.Find("Slide").Transform, 300, 0, 0, 1000))");
  Restart("bugfix");

  EXPECT_TRUE(Get<TweenAnimation>("Spinner").GetTween().IsPlaying());
  // The drawer must be neither started nor completed, which would have put it at 500.
  EXPECT_EQ(Find("Drawer")->GetTransform().LocalPosition().x, 0);
  // Nothing is left to kill, so the endless tween ended with the scripts.
  EXPECT_EQ(TweenEngine::A().KillTarget(Find("Pulse")->GetTransform()), 0);
  // The long move was brought to its end value rather than stopped on the way.
  EXPECT_EQ(Find("Slide")->GetTransform().LocalPosition().x, 300);
}

TEST_F(SoftRestartTest, TheHigherPriorityWinsWhileTheScriptsVeto) {
  // `allowed` and `why` are globals that the test sets later, so it can veto a restart and then
  // lift the veto. The other two functions fail on purpose, to show that the restart goes on
  // without their help.
  Patch("Bootstrap/soft_restart", R"(return {
    CanRestart = function() return allowed, why end,
    BeforeRestart = function(reason) error("cannot save for " .. reason, 0) end,
    DropLuaRoots = function() return false, "busy" end })");
  // No game is running yet, so there is nothing to restart.
  EXPECT_FALSE(SoftRestartManager::Request(BugFix, "too early"));
  StartGame();
  RunInGame("why = 'in-a-level'");

  EXPECT_TRUE(SoftRestartManager::Request(BugFix, "first"));
  // This is 2 to the power of 32, which would turn into 0 if it were cut to 32 bits; it has to be
  // refused as a reason.
  EXPECT_FALSE(SoftRestartManager::RequestFromLua("4294967296"));
  // The request is accepted but changes nothing: the log line checked below says that BugFix was
  // kept and Debug ignored.
  EXPECT_TRUE(SoftRestartManager::RequestFromLua("2"));
  // ApplyHotfix ranks above the waiting BugFix and takes its place, which the record confirms.
  EXPECT_TRUE(SoftRestartManager::Request(ApplyHotfix, "last"));
  StepFrames(5);
  EXPECT_EQ(SoftRestartManager::Phase(), SoftRestartPhase::WaitingSafePoint);
  // Five frames pass under the veto, but the wait is logged a single time.
  EXPECT_THAT(Logged("wait safe point reason="), ElementsAre("in-a-level"));
  EXPECT_TRUE(log.Contains("request kept existing=BugFix ignored=Debug"));

  RunInGame("allowed = true");
  FinishRestart();
  const Json record = LastRecord();
  // dump() keeps the quotes around texts and leaves the number bare, hence the quotes in the
  // expected line.
  EXPECT_EQ(Format("{0} {1} {2}", record["Reason"].dump(), record["RequestedFrom"].dump(), record["Priority"].dump()),
            R"("ApplyHotfix" "last" 400)");
  // The script raised its error with level 0, so the message has no position in front. It also
  // shows that BeforeRestart was given the winning reason.
  EXPECT_THAT(record["LuaBeforeRestartResult"].get<std::string>(),
              testing::StartsWith("exception:cannot save for ApplyHotfix"));
  EXPECT_TRUE(log.Contains("lua drop roots failed message=busy"));

  // The names of the event files are not assumed: whatever lies under the sdk folder is joined and
  // searched for the words.
  std::string events;
  for (const std::string& file : Files::ListRecursive(home.Path("sdk"))) events += home.Read("sdk/" + file);
  for (const char* word :
       {"accepted", "ignored_lower_priority", "override", "merged", "safe_point_blocked", "run_cost_ms"}) {
    EXPECT_THAT(events, HasSubstr(word));
  }
}

TEST_F(SoftRestartTest, AFailedRestartStaysCoveredAndIsRecorded) {
  StartGame();
  // Patched after the first start, so that the game launches normally and just the restart meets
  // the broken script.
  Patch("Bootstrap/main", "error('broken entry script')");
  Restart("debug");
  EXPECT_EQ(SoftRestartManager::Phase(), SoftRestartPhase::Failed);
  // The cover stays up and asks the player to restart by hand, since no scripts are left to show
  // anything else.
  EXPECT_EQ(FindObjectOfType<FontText>()->Text(), "重启失败，请手动重启 App");
  EXPECT_EQ(LastRecord()["Phase"], "Failed");
  EXPECT_THAT(LastRecord()["Error"].get<std::string>(), HasSubstr("broken entry script"));
  // The failure must be reported exactly once; taking it here also empties the list of errors.
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("soft-restart/> failed restartId=")));
}

}  // namespace
}  // namespace Match3
