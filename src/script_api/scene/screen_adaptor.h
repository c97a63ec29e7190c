// Fits the game's camera, the launch picture and a canvas to the screen's shape. The design is a portrait canvas of
// 1302 by 2314, with the board between two bands of UI.
#pragma once

#include "platform/base/ref.h"

namespace Engine {
class Camera;
class Canvas;
class SpriteRenderer;
}  // namespace Engine

namespace Match3 {

class ScreenAdaptor {
 public:
  // On a wide screen the bands are measured at the camera's present size, so a second call gives another size.
  static void AdaptCameraOrthographicSize(Engine::Ref<Engine::Camera> camera);
  // Has the canvas's scaler match the width of a tall screen, and the height of any other.
  static void AdaptCanvasSize(Engine::Ref<Engine::Canvas> canvas);
  // Scales the picture until it fills the view. Does nothing without a renderer.
  static void AdaptBackgroundSpriteRenderer(Engine::Ref<Engine::Camera> camera,
                                            Engine::Ref<Engine::SpriteRenderer> renderer);
  // The same scale for a picture of the design's size.
  static float GetBackgroundScale(Engine::Ref<Engine::Camera> camera);
};

}  // namespace Match3
