// The toolkit's own tests: a screen of 800 by 600 and this folder's content.
#pragma once

#include "platform/render/screen.h"
#include "platform/scene/content.h"
#include "tests/support/paths.h"
#include "tests/support/ui/ui_test.h"

namespace Testing {

class ToolkitTest : public UiTest {
 protected:
  ToolkitTest() {
    Engine::Screen::SetResolution(800, 600);
    Engine::ContentLibrary& library = Engine::Resources::Library();
    library.Mount(std::make_shared<Engine::FolderSource>(SourcePath("tests/platform/ui/content")));
    // Read through the library that was just mounted, so this has to come after Mount; the bytes
    // of ui/controls.png are then offered under the name icons.png as well.
    AddContent("icons.png", library.Read("ui/controls.png"));
  }
};

MATCHER_P4(IsRect, x, y, width, height, "") {
  *result_listener << arg.ToString();
  // Each value may be off by less than 0.02, so 10.01 matches 10 and 10.03 does not.
  const auto near = [](float a, float b) { return Engine::Mathf::Abs(a - b) < 0.02f; };
  return near(arg.x, x) && near(arg.y, y) && near(arg.width, width) && near(arg.height, height);
}

}  // namespace Testing
