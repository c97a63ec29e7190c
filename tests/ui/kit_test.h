// The widget kit's tests: a screen of 800 by 600, and a Lua environment with a few conveniences.
#pragma once

#include "platform/render/screen.h"
#include "platform/ui/graphics/graphic.h"
#include "tests/support/ui/ui_test.h"
#include "ui/ui_kit_types.h"

namespace Testing {

class KitTest : public UiTest {
 protected:
  explicit KitTest(Engine::TypeRegistry::Registration types = LumoKit::UI::RegisterUiKitTypes) : UiTest({types}) {
    Engine::Screen::SetResolution(800, 600);
    RunLua(R"(
      UI, heard = LumoKit.UI, {}
      function get(name, class) return Engine.SceneObject.Find(name):GetComponent(class) end
      function hear(what) heard[#heard + 1] = tostring(what) end
      function listen(widget, ...)
        for _, name in ipairs{...} do widget[name]:AddListener(function() hear(name) end) end
      end)");
  }

  // What the script has heard since the last call, separated by spaces.
  std::string Heard() {
    return std::string(RunLua("local all = table.concat(heard, ' '); heard = {}; return all").AsString());
  }

  static std::span<const Engine::Vertex> VerticesOf(std::string_view path) {
    return Get<Engine::Graphic>(path).Renderer().GetLayer().mesh.Vertices();
  }
};

}  // namespace Testing
