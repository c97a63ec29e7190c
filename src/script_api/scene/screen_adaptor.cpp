/*
 * Derives sizes and scales from the screen's width and height and from the camera's orthographic
 * size, which is half the height of the view. FittingSize picks the camera size that keeps the
 * board clear of the UI bands. The background methods read the camera's size, so they have to run
 * after AdaptCameraOrthographicSize to match its result.
 */
#include "script_api/scene/screen_adaptor.h"

#include "core/kit/logging/lumo_log.h"
#include "platform/render/camera.h"
#include "platform/render/screen.h"
#include "platform/render/sprite_renderer.h"
#include "platform/scene/scene_object.h"
#include "platform/ui/canvas.h"
#include "platform/ui/canvas_scaler.h"

using namespace Engine;

namespace Match3 {
namespace {

// In the canvas's reference pixels.
constexpr Vector2 kDesignSize{1302, 2314};
constexpr float kUpperBand = 531;
constexpr float kLowerBand = 292;

// In world units.
constexpr float kBoardWidth = 13.064f;
constexpr float kBoardMinHeight = 17.039999f;
constexpr float kBoardHeight = 18.46f;
constexpr Vector2 kBackgroundSize{17.36f, 28.94f};

constexpr double kTallRatio = 1.67;
// The inverse of kTallRatio, where the canvas goes over from matching the height to matching the
// width; change the two together.
constexpr float kTallAspect = 0.598802387714386f;
constexpr float kDesignAspect = 0.563f;

bool IsTallEitherWay(Vector2 screen) { return Mathf::Max(screen.y / screen.x, screen.x / screen.y) >= kTallRatio; }

float FittingSize(float present_size, float aspect) {
  const float canvas_height = aspect > kTallAspect ? kDesignSize.y : kDesignSize.x / aspect;
  if (aspect > kDesignAspect) {
    // World units for one canvas pixel, which turn the bands' heights into world units.
    const float unit = 2 * present_size / canvas_height;
    return (kBoardHeight + kUpperBand * unit + kLowerBand * unit) / 2;
  }
  // Here the board's width fills the view. At 1080 by 1920 that gives 11.61, which leaves about
  // 14.97 between the bands, less than the least height, so the result is (8.26 + 17.04) / 2 =
  // 12.65.
  const float size = kBoardWidth / (2 * aspect);
  const float upper = 2 * size * kUpperBand / canvas_height;
  const float lower = 2 * size * kLowerBand / canvas_height;
  return 2 * size - upper - lower < kBoardMinHeight ? (upper + lower + kBoardMinHeight) / 2 : size;
}

}  // namespace

void ScreenAdaptor::AdaptCameraOrthographicSize(Ref<Camera> camera) {
  camera->OrthographicSize = FittingSize(camera->OrthographicSize, Screen::Size().x / Screen::Size().y);
  LumoKit::LumoLog::DebugFormat(
      "AdaptCameraOrthographicSize: Adaption Info:Screen.CurrentResolution: {0}Screen.width: {1}Screen.height: {2}"
      "Camera.orthographicSize: {3}",
      Screen::CurrentResolution(), Screen::Width(), Screen::Height(), camera->OrthographicSize);
}

void ScreenAdaptor::AdaptCanvasSize(Ref<Canvas> canvas) {
  CanvasScaler& scaler = *canvas->GetComponent<CanvasScaler>();
  scaler.ScaleMode = ScaleMode::ScaleWithScreenSize;
  scaler.ScreenMatchMode = ScreenMatchMode::MatchWidthOrHeight;
  scaler.MatchWidthOrHeight = IsTallEitherWay(Screen::Size()) ? 0 : 1;
}

void ScreenAdaptor::AdaptBackgroundSpriteRenderer(Ref<Camera> camera, Ref<SpriteRenderer> renderer) {
  if (!renderer) return;
  const Vector2 screen = Screen::Size(), picture = renderer->Size();
  const float height = 2 * camera->OrthographicSize;
  // Past the tall ratio the height has to be covered, otherwise the width, which is the view's
  // height times the aspect.
  const float scale = IsTallEitherWay(screen) ? height / picture.y : height * screen.x / screen.y / picture.x;
  renderer->GetTransform().SetLocalScale(Vector3::One() * scale);
}

float ScreenAdaptor::GetBackgroundScale(Ref<Camera> camera) {
  const Vector2 screen = Screen::Size();
  const float height = 2 * camera->OrthographicSize;
  return screen.y / screen.x >= kTallRatio ? height / kBackgroundSize.y
                                           : screen.x / screen.y * height / kBackgroundSize.x;
}

}  // namespace Match3
