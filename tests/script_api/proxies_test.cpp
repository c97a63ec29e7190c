/*
 * Checks the classes that carry engine events and services to scripts: pointer events, list cells,
 * animation events, particles, file names, web requests and vibration. Most tests build a small
 * scene, let a Lua script register functions or call the proxy, and compare the notes it leaves
 * with the expected order. In a note, colons join the arguments of one call and spaces separate
 * the calls. Vibration is observed through recorded haptics and Java calls instead.
 */
#include "platform/net/web_request.h"
#include "platform/vendor/haptics/haptics.h"
#include "platform/vendor/java/java_bridge.h"
#include "script_api/engine_ext.h"
#include "script_api/proxies/particle_proxy.h"
#include "script_api/vibration.h"
#include "tests/script_api/script_api_fixture.h"
#include "tools/servers/local_servers.h"

namespace {

using namespace Engine;
using namespace Testing;
using testing::ElementsAre;
using testing::HasSubstr;

using Proxies = ScriptApiTest;

TEST_F(Proxies, ListenersCallInOrderAndForwardOnlyTheirKind) {
  LoadCanvas(R"({ "name": "Tile", "Image": {} })");
  // The second click listener is added after the first and must be called after it. Removing it
  // from Drag, where it was not added, must not take it away from Click.
  Run(R"(
    local Listener, tile = Match3.UIEventListener, find("Tile")
    for _, kind in ipairs({ "Enter", "Down", "Up", "Click", "Exit" }) do
      Listener["Add" .. kind](tile, function(object) note(kind, object.Name) end)
    end
    function second(_, event) note("second", event.ClickCount) end
    Listener.AddClick(tile, second)
    Listener.RemoveDrag(tile, second))");
  Click("Tile");
  EXPECT_EQ(Notes(), "Enter:Tile Down:Tile Up:Tile Click:Tile second:1");
  Run("Match3.UIEventListener.RemoveClick(find('Tile'), second)");
  Click("Tile");
  // The pointer was still over the tile at the second click, so no Enter is noted. Clicking
  // elsewhere brings the Exit.
  ClickAt({1, 1});
  EXPECT_EQ(Notes(), "Down:Tile Up:Tile Click:Tile Exit:Tile");
}

TEST_F(Proxies, ScrollerTakesItsCellsFromTheScript) {
  LoadCanvas(R"({ "name": "List", "template": "ui/scroll_frame", "RecyclingList": { "Templates": ["Row"] },
                  "children": [{ "name": "Row", "LuaScrollerCellView": {} }] })");
  // "Rank" is put before the name of each function looked up in the table, so GetNumberOfCells
  // becomes RankGetNumberOfCells. There is no RankGetCellViewSize, hence the NullReference until a
  // fixed cell size is set. A fixed count of 20 takes the place of the script's own count, and 0
  // brings back the 2.
  Run(R"(
    list = find("List", Engine.RecyclingList)
    source = Match3.Lua.Proxy.LuaScrollerDelegate({
      count = 2,
      RankGetNumberOfCells = function(self) return self.count end,
      RankGetCellView = function(_, scroller, index)
        local cell = scroller:NewItem("Row")
        cell.Script = { index = index }
        return cell
      end }, "Rank")
    note(errorOf(source.GetCellViewSize, source, list, 0):find("NullReference") ~= nil)
    source.OPTIMIZE_CELL_SIZE, source.OPTIMIZE_CELL_COUNT = 50, 20
    list.DataSource = source
    list:ReloadData() note(list.ItemCount)
    source.OPTIMIZE_CELL_COUNT = 0
    list:ReloadData() note(list.ItemCount))");
  Step();
  EXPECT_EQ(Notes(), "true 20 2");
  EXPECT_EQ(Run("return list:ShownItem(1).Script.index").AsInteger(), 1);
}

TEST_F(Proxies, ClipAndSkeletonEventsReachTheScriptAlike) {
  AddContent("mill.skeleton.json",
             R"({ "Bones": [["hub"]], "Animations": [{ "Name": "turn", "Events": [[0.5, "creak"]] }] })");
  LoadCanvas(R"({ "name": "Mill", "AnimationEventProxy": { "guiSkeletonList": ["Sails"] },
                  "children": [{ "name": "Sails", "UiSkeleton": { "Data": "mill", "StartingAnimation": "turn" } }] })");
  Run(R"(find("Mill", Match3.Lua.Proxy.AnimationEventProxy).onEvent:AddListener(note))");
  // Sends by hand the message that a clip event would send; the skeleton's event comes from
  // playing its animation.
  Named("Mill")->SendMessage("OnAnimationEvent", "hit");
  // Three frames of 0.3 s reach 0.9 s, past the event at 0.5 s.
  StepFrames(3, 0.3f);
  EXPECT_EQ(Notes(), "hit creak");
}

TEST_F(Proxies, ParticleProxyKeepsTheSystemsOfItsFirstUse) {
  LoadSceneText(R"({ "objects": [{ "name": "Fire", "ParticleProxy": {}, "children": [
    { "name": "Spark", "ParticleSystem": { "PlayOnEnable": false } }, { "name": "Gone", "ParticleSystem": {} },
    { "name": "Late", "active": false, "ParticleSystem": {} }] }] })");
  auto& proxy = Get<Match3::Lua::Proxy::ParticleProxy>("Fire");
  // The first use collects the active particle systems. Gone is destroyed afterwards and must not
  // trip Pause, while Late was inactive at the time and so goes on playing.
  proxy.Play();
  EXPECT_TRUE(Get<ParticleSystem>("Spark").IsPlaying());
  DestroyImmediate(Named("Gone"));
  Find("Fire/Late")->SetActive(true);
  proxy.Pause();
  EXPECT_TRUE(Get<ParticleSystem>("Spark").IsPaused());
  EXPECT_TRUE(Get<ParticleSystem>("Late").IsPlaying());
}

TEST_F(Proxies, AddressesBecomeFileNames) {
  Run(R"(
    local Proxy = Match3.Lua.Proxy.SystemInvokeProxy
    for _, url in ipairs({ "https://example.org/a/b-c.png?x=1", "http://example.org/%E5%86%9C %2F_.png" }) do
      note(Proxy.UriToLocalFile(url), Proxy.UriToLocalFileFull(url))
    end)");
  // The short name is the decoded path without slashes, hyphens and spaces, and without the query.
  // The full name keeps the query and the digits of the escapes but drops the dots: the space
  // becomes 20 and %2F becomes 2F.
  EXPECT_EQ(Notes(), "abc.png:abcpngx1 农_.png:E5869C202F_png");
  EXPECT_THAT(Run("return errorOf(Match3.Lua.Proxy.SystemInvokeProxy.UriToLocalFile, 'a/b.png')").ToString(),
              HasSubstr("not an absolute"));
}

TEST_F(Proxies, PostIsAwaitedWhateverItsOutcome) {
  const TempDir data;
  Servers::LocalServers servers(data.Path());
  Servers::Host& host = servers.GetHost("game");
  // The host has no handler for this path, so the request cannot succeed, yet the awaiting task
  // must still finish.
  const auto request = LumoKit::EngineExt::NewHttpPost(host.Origin() + "/absent", "{}");
  Call("function(request) request:Send() end", request);
  const Task<> sent = Match3::ExtensionMethods::GetAwaiter(request);
  // Sending does not wait for the reply; the task completes while frames are stepped.
  EXPECT_FALSE(sent.IsDone());
  ASSERT_TRUE(StepUntil([&] { return sent.IsDone(); }));
  EXPECT_EQ(host.Requests().at(0).headers.Get("Content-Type"), "application/json");
}

TEST_F(Proxies, VibrationObeysTheSwitchAndTheDevice) {
  Lua::VibrationAndroid::InstallRecordingHelper();
  Haptics::Abilities().predefined_effects = false;
  // The switch is off at first, so the first Play is dropped and the one after SetActive is heard.
  // The two presets play in spite of it. Without predefined effects on the device, creating one
  // gives -1.
  Run(R"(
    Vibration = LumoKit.VibrationExt
    note(Vibration.HasVibrator(), Vibration.HasPredefined(), Vibration.CreatePredefinedEffect(Vibration.EFFECT_TICK))
    local buzz = Vibration.CreateOneShot(20, 255)
    Vibration.Play(buzz) Vibration.PresetRigid() Vibration.PresetMedium()
    Vibration.SetActive(true) Vibration.Play(buzz))");
  Haptics::Abilities().amplitude_control = false;
  Run("Vibration.PresetLight()");
  EXPECT_EQ(Notes(), "true:false:-1");
  // Three entries, though PresetLight was called as well: without amplitude control it plays
  // nothing.
  EXPECT_THAT(Haptics::Played(), ElementsAre("RigidImpact", "Predefined 5", "OneShot 20 ms at 255"));
  EXPECT_EQ(JavaBridge::Calls().back(), "vibrator.play(0)");
}

TEST_F(Proxies, VibrationWithoutTheHelperAnswersNo) {
  // Without the helper, creating an effect gives -1 and Play does not reach Java, even with the
  // switch on.
  Run("local V = LumoKit.VibrationExt V.SetActive(true) V.Play(0) note(V.HasVibrator(), V.CreateOneShot(1, 1))");
  EXPECT_EQ(Notes(), "false:-1");
  EXPECT_THAT(JavaBridge::Calls(), testing::IsEmpty());
}

}  // namespace
