// A screen of 6 by 4 world units around the origin, 10 pixels each, read back as one letter a unit.
#pragma once

#include "platform/render/camera.h"
#include "platform/render/frame_stats.h"
#include "platform/render/render_types.h"
#include "platform/render/screen.h"
#include "platform/render/sprite_renderer.h"
#include "tests/support/display/pixels.h"
#include "tests/support/scene/scene_test.h"

namespace Engine {

using Rows = std::vector<std::string>;

// Gives each test a screen and a tagged main camera. Drawing helpers are static and return the
// component, so a test can go on to adjust it.
class DrawingFixture : public Testing::SceneTest {
 protected:
  DrawingFixture() : SceneTest({RegisterRenderTypes}) {
    Screen::SetResolution(60, 40);
    camera = AddCamera();
    camera->GetObject().SetTag("MainCamera");
  }

  static Ref<Camera> AddCamera() {
    const Ref<Camera> added = Make<Camera>("Camera");
    // This is half the height: 4 units over 40 pixels give the 10 pixels a unit that Seen relies
    // on.
    added->OrthographicSize = 2;
    // Standing back by 10 keeps objects at z 0 in front of the camera.
    added->GetTransform().SetPosition({0, 0, -10});
    return added;
  }

  static Ref<SpriteRenderer> Show(std::shared_ptr<Sprite> sprite, Vector3 position = {}, int32_t order = 0) {
    const Ref<SpriteRenderer> renderer = Make<SpriteRenderer>("Sprite");
    renderer->Sprite = std::move(sprite);
    renderer->SortingOrder = order;
    renderer->GetTransform().SetPosition(position);
    return renderer;
  }

  // A square of 2 by 2 units.
  static Ref<SpriteRenderer> Square(char letter, Vector3 position = {}, int32_t order = 0) {
    return Show(Testing::SpriteOf(Rows(2, std::string(2, letter))), position, order);
  }

  // Takes a new screenshot on each call, so changes made in between show up.
  static Rows Seen() { return Testing::Screenshot().Letters(10); }
  // The unit right of and above the origin, x and y from 0 to 1.
  static char SeenAtOrigin() { return Seen()[1][3]; }

  Ref<Camera> camera;
};

}  // namespace Engine
