// The fixture of tests that work a window as a user does, through injected input. Each action runs the frames it needs.
//
//   LoadCanvas(R"({ "name": "Save", "template": "ui/button" })");
//   Click("Save");
//   Type("Dialog/Title", "Level 7");
//
// An object is named by its name, or by a path whose steps may skip levels; the first active match is taken. Working an
// object that is covered, cut off or outside the screen is an error, which says what was hit instead.
#pragma once

#include "platform/ui/rect_transform.h"
#include "tests/support/display/injected_input.h"
#include "tests/support/scene/scene_test.h"

namespace Testing {

class UiTest : public SceneTest {
 protected:
  // The toolkit's own types are always there.
  explicit UiTest(std::initializer_list<Engine::TypeRegistry::Registration> types = {});

  // Loads objects, written as in a scene file and separated by commas, onto an overlay canvas named "Canvas" whose
  // units are screen pixels, and runs a frame.
  void LoadCanvas(std::string_view objects);

  static Engine::Ref<Engine::SceneObject> Named(std::string_view path);
  static bool IsShown(std::string_view path);
  template <class T>
  static T& Get(std::string_view path) {
    return *Named(path)->GetComponent<T>();
  }
  // Of the first text component on or below the object.
  static std::string TextOf(std::string_view path);
  // In screen pixels.
  static Engine::Rect RectOf(std::string_view path);
  // A point of the object's rectangle, given in fractions of it, where a pointer hits it or something below it.
  static Engine::Vector2 PointOn(std::string_view path, Engine::Vector2 fraction = {0.5f, 0.5f});

  void Hover(std::string_view path);
  void Click(std::string_view path, int32_t button = 0) { ClickAt(PointOn(path), button); }
  void ClickAt(Engine::Vector2 point, int32_t button = 0);
  // Moves in ten steps and comes to rest before letting go, so nothing is flung.
  void Drag(std::string_view path, Engine::Vector2 by) { DragFrom(PointOn(path), by); }
  void DragFrom(Engine::Vector2 point, Engine::Vector2 by);
  // Positive away from the user.
  void Wheel(std::string_view path, float notches);
  // Replaces a field's text and leaves the focus in it.
  void Type(std::string_view path, const std::string& text);
  void Hit(Engine::KeyCode key, std::initializer_list<Engine::KeyCode> modifiers = {});
  // Opens a dropdown and clicks the option with this text, scrolling to it if need be.
  void Choose(std::string_view path, std::string_view option);
};

}  // namespace Testing
