// The editor's real scene with a manager signed in, once it has fetched the sample levels from the level server.
#pragma once

#include "editor/model/le_path_utility.h"
#include "editor/remote/auth_proxy.h"
#include "editor/remote/levels/level_repo.h"
#include "editor/shell/level_editor.h"
#include "platform/base/files.h"
#include "platform/base/text.h"
#include "platform/ui/text/text_graphic.h"
#include "tests/support/editor/editor_test.h"
#include "tests/support/working_directory.h"
#include "tools/servers/level_server.h"

namespace Match3Editor {

class SignedInTest : public Testing::EditorTest {
 protected:
  void SetUp() override {
    StoreAccount("designer");
    StartGame("Match3Editor");
    WaitForFirstList();
  }

  void StoreAccount(const std::string& name) {
    Engine::Files::Write(AuthProxy::AuthFilepath(), name + "\n" + Servers::LevelServer::TokenFor(servers, name));
  }

  void WaitForFirstList() {
    ASSERT_TRUE(StepUntil([] { return Get<Engine::Button>("PullAll").Interactable(); }, 0.02f));
    WaitForServer();
  }
  // Until the editor is back from any picture of the game, and nothing covers it.
  void WaitForServer() {
    int calm = 0;
    ASSERT_TRUE(
        StepUntil([&] { return (calm = IsShown("Windows") && !IsShown("LEWaitingView") ? calm + 1 : 0) > 3; }, 0.02f));
  }
  void Press(std::string_view path) {
    Click(path);
    WaitForServer();
  }
  void Answer(std::string_view button) {
    Settle();
    Press(Engine::Format("Main/Buttons/{0}", button));
    Settle();
  }
  // Finds a level by its id.
  void Select(int32_t id) {
    Type("FindId", Engine::ToText(id));
    Click("Go");
  }
  // Whether a text on the screen has these words.
  static bool Shows(std::string_view words) {
    for (const auto& text : LevelEditor::Instance()->GetComponentsInChildren<Engine::TextGraphic>()) {
      if (Engine::Text::Contains(text->Text(), words)) return true;
    }
    return false;
  }
  static Engine::Bytes FileOf(int32_t id) { return Engine::Files::Read(LEPathUtility::GetBinaryLevelPath(id)); }

  Testing::WorkingDirectory working_directory{home.Path() + "/work"};
  Servers::Host& tool = servers.GetHost("tool");
};

}  // namespace Match3Editor
