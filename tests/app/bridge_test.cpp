/*
 * Calls the bridge from Lua and checks what comes back as text, what reaches the Java side and
 * what happens to the scene. Device facts, the clock and the Java classes are set by the tests
 * themselves, so that locale, memory and failures can be chosen before the call that depends on
 * them.
 */
#include "platform/scene/application.h"
#include "platform/scene/scene_manager.h"
#include "platform/vendor/java/java_bridge.h"
#include "tests/support/app/app_test.h"

namespace Match3 {
namespace {

using namespace Engine;
using testing::ElementsAre;
using testing::HasSubstr;

class BridgeTest : public Testing::AppTest {
 protected:
  BridgeTest() { RunLua("Bridge = LumoKit.Bridge"); }
  std::string Eval(const std::string& expression) { return RunLua("return " + expression).ToString(); }
};

TEST_F(BridgeTest, PathsTextsAndFacts) {
  // A write path is resolved under the game folder, yet an absolute one stays as it is. Truncation
  // counts characters and not bytes: three of the four are kept.
  const std::pair<std::string, std::string> cases[] = {
      {"Bridge.LevelEditRoot", home.Path("game/editor")},
      {"Bridge.JoinWritePath('a/../b/')", home.Path("game/b")},
      {"Bridge.JoinWritePath('/etc')", "/etc"},
      {"Bridge.JoinPaths('/a', 'b', '../c')", "/a/c"},
      {"Bridge.JoinPaths({'/a', 'b'})", "/a/b"},
      {"Bridge.TruncateString('你好世界', 3)", "你好世"},
      {"Bridge.TruncateString(nil, 3) == nil", "True"},
      {"Bridge.GetTypeFullName(Engine.SceneObject().Transform)", "Engine.Transform"},
      {"Bridge.Keyboard_height", "0"},
  };
  for (const auto& [expression, expected] : cases) EXPECT_EQ(Eval(expression), expected) << expression;
  EXPECT_THAT(LuaErrorOf("Bridge.TruncateString('a', -1)"), HasSubstr("OutOfRangeError"));

  // The region decides the script for zh_TW and makes no difference for de_AT.
  for (const auto& [locale, language] :
       {std::pair{"de_AT", "German"}, {"zh_TW", "ChineseTraditional"}, {"xx", "Unknown"}}) {
    Device::Settings().facts = DeviceFacts{.locale = locale};
    EXPECT_EQ(Eval("Bridge.SystemLanguage"), language);
  }
}

TEST_F(BridgeTest, RectanglesThatOnlyTouchDoNotOverlapAndOnlyCanvasesChangeLayer) {
  LoadCanvas(R"({"name": "A", "RectTransform": {}}, {"name": "B", "RectTransform": {"AnchoredPosition": [100, 0]}},
                {"name": "C", "RectTransform": {"SizeDelta": [10, 10]}, "Canvas": {}})");
  RunLua("function find(name) return Engine.SceneObject.Find(name) end");
  // A and B are 100 apart and meet at x 50 without sharing any area; C lies within A.
  EXPECT_EQ(Eval("Bridge.Overlaps(find('A').Transform, find('B').Transform)"), "False");
  EXPECT_EQ(Eval("Bridge.Overlaps(find('A').Transform, find('C').Transform)"), "True");
  EXPECT_EQ(Eval("Bridge.ScreenPointToLocalPointInRectangle(find('B').Transform, Engine.Vector2(Engine.Screen.Width / "
                 "2, 0)).x"),
            "-100");

  // C's layer is read by name and A's by number: Ignore, then 0.
  RunLua("Bridge.HideCanvas(find('Canvas'))");
  EXPECT_EQ(Eval("Engine.LayerMask.LayerToName(find('C').Layer) .. find('A').Layer"), "Ignore0");
}

TEST_F(BridgeTest, ActivityCallsGoToTheJavaSideAndItsErrorsComeBack) {
  RunLua("Bridge.Helpshift_ShowSingleFAQ('42')");
  EXPECT_THAT(JavaBridge::Calls(), ElementsAre(HasSubstr("games.lumo.sample.Match3Activity.Helpshift_ShowSingleFAQ(")));

  // Callers meet a failing Java side in three ways: the dialog gives False and the clock falls
  // back to the 7 seconds of the test's own, with a warning for each, while ExitApplication lets
  // the error through to Lua.
  const auto fail = [](const auto&) -> Value { throw JavaError("no activity"); };
  for (const char* method : {"ShowPrivacyDialog", "Quit"})
    JavaBridge::Class("games.lumo.sample.Match3Activity")->Define(method, fail);
  JavaBridge::Class("android.os.SystemClock")->Define("elapsedRealtime", fail);
  clock.Advance(7);
  EXPECT_EQ(Eval("Bridge.ShowPrivacyDialog('title')"), "False");
  EXPECT_THAT(LuaErrorOf("Bridge.ExitApplication()"), HasSubstr("no activity"));
  EXPECT_EQ(Eval("Bridge.GetBootMonotonicSeconds()"), "7");
  EXPECT_EQ(log.Warnings().size(), 2u);
}

TEST_F(BridgeTest, ASmallDeviceUnloadsItsSceneBeforeItQuits) {
  Device::Settings().facts = DeviceFacts{.memory_megabytes = 3072};
  const auto object = SceneObject::Create();
  // The quit waits for a step, in which the scene's objects go first. The second call adds
  // nothing, and one scene is still loaded at the end.
  RunLua("Bridge.QuitApplication() Bridge.QuitApplication()");
  EXPECT_FALSE(Application::QuitRequested());
  Step();
  EXPECT_TRUE(Application::QuitRequested() && !object);
  EXPECT_EQ(SceneManager::LoadedScenes().size(), 1u);
}

}  // namespace
}  // namespace Match3
