/*
 * Takes pictures of a level in two ways. The game's view is rendered off the screen by one of the
 * scripts' cameras, between a message that starts the capture and one that ends it; the edit view
 * is read from the screen and resampled to a fixed number of pixels per cell. BeginCapture and
 * FinishCapture hold the two halves of the first way, so that the waiting and the immediate form
 * differ only in what happens between them.
 */
#include "editor/shell/capture.h"

#include "editor/shell/level_editor.h"
#include "editor/shell/services.h"
#include "platform/base/files.h"
#include "platform/base/log.h"
#include "platform/base/numbers.h"
#include "platform/render/camera.h"
#include "platform/render/texture.h"
#include "platform/scene/waits.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/screen_projection.h"

namespace Match3Editor {

using namespace Engine;

namespace {

constexpr char kDebugPicturePath[] = "./Temp/_Capture.jpg";
constexpr int32_t kPixelsPerCell = 50;

// Runs a step between the two messages to the scripts. If it fails they still get the second, since the editor stays
// hidden until they do.
template <class Step>
auto EndingOnError(Step step) {
  try {
    return step();
  } catch (const std::exception&) {
    LevelEditor::OnCaptureEnded();
    throw;
  }
}

Ref<Camera> BeginCapture(int32_t level_id) {
  LevelEditor::OnCaptureLevel(level_id);
  // The search runs inside EndingOnError because the scripts have already had the first message:
  // if no camera matches, they still get the second.
  return EndingOnError([] {
    for (const Ref<Camera> camera : Camera::AllCameras()) {
      if (camera->Name() == "EditorGameCamera" || camera->Name() == "Camera") return camera;
    }
    throw InvalidOperationError(R"(there is no camera named "EditorGameCamera" or "Camera")");
  });
}

std::shared_ptr<Texture2D> Photograph(Camera& camera) {
  const auto target = std::make_shared<RenderTexture>(LevelCapture::kWidth, LevelCapture::kHeight);
  // Both old targets are copied here, before the lines below replace them, and are put back on
  // every way out, also when rendering or reading throws.
  const ScopeExit restore([&camera, own = camera.TargetTexture, active = RenderTexture::Active()] {
    camera.TargetTexture = own;
    RenderTexture::SetActive(active);
  });
  camera.TargetTexture = target;
  RenderTexture::SetActive(target);
  camera.Render();
  auto picture = std::make_shared<Texture2D>(LevelCapture::kWidth, LevelCapture::kHeight);
  picture->ReadPixels({0, 0, LevelCapture::kWidth, LevelCapture::kHeight}, 0, 0);
  return picture;
}

std::shared_ptr<Texture2D> FinishCapture(Ref<Camera> camera, std::string_view dump_path) {
  auto picture = EndingOnError([&] { return Photograph(*camera); });
  // Sent before the file is written, so a failed write can't keep the editor hidden. It stands
  // outside EndingOnError, which has sent the message itself if Photograph threw.
  LevelEditor::OnCaptureEnded();
  if (!dump_path.empty()) Files::Write(dump_path, picture->EncodeToJPG());
  return picture;
}

}  // namespace

LevelCapture& LevelCapture::SetGameDumpPath(std::string path) {
  game_dump_path_ = std::move(path);
  return *this;
}

Task<std::shared_ptr<Texture2D>> LevelCapture::Capture(int32_t level_id) {
  Log::Info(Format("edit/> LevelCapture game view {0}", level_id));
  const Ref<Camera> camera = BeginCapture(level_id);
  co_await Seconds(1);
  co_return game_pic_ = FinishCapture(camera, game_dump_path_);
}

std::shared_ptr<Texture2D> Capture::GrabRect(Ref<Camera> camera, RectTransform& area) {
  // The picture's size follows the pixels that the area covers on the screen, not its size in
  // canvas units.
  const Rect pixels = ScreenProjection(camera).ToScreen(area, area.Rect());
  auto picture = std::make_shared<Texture2D>(ToInt(pixels.width), ToInt(pixels.height), TextureFormat::RGB24);
  picture->ReadPixels(pixels, 0, 0);
  return picture;
}

Services::Picture Services::CaptureGameView(int32_t level_id, bool debug_output) {
  Log::Info("Capture to file...");
  // Nothing waits between the two halves, so the picture has what the scripts have shown by the
  // time OnCaptureLevel returns.
  return FinishCapture(BeginCapture(level_id), debug_output ? kDebugPicturePath : "");
}

Task<Services::Picture> Services::CaptureGameViewAsync(int32_t level_id, bool debug_output) {
  return std::make_shared<LevelCapture>()->SetGameDumpPath(debug_output ? kDebugPicturePath : "").Capture(level_id);
}

Services::Picture Services::CaptureEditView(Ref<Camera> camera, RectTransform& area, Vector2Int size) {
  const Picture grabbed = Capture::GrabRect(camera, area);
  // Keeps samples at the border from blending in pixels of the opposite edge.
  grabbed->SetWrapMode(TextureWrapMode::Clamp);
  // A level of 9 by 11 cells gives 450 by 550 pixels. The product is taken in 64 bits, so that
  // Narrow gets the true value and not one that has already overflowed.
  const auto width = Narrow<int32_t>(int64_t{size.x} * kPixelsPerCell);
  const auto height = Narrow<int32_t>(int64_t{size.y} * kPixelsPerCell);
  auto picture = std::make_shared<Texture2D>(width, height, grabbed->Format());
  for (int32_t y = 0; y < height; ++y) {
    for (int32_t x = 0; x < width; ++x) {
      // The coordinates are fractions of the grabbed picture, whatever its size: at a width of
      // 450, x = 225 samples at 0.5 and the last column just below 1.
      picture->SetPixel(x, y, grabbed->GetPixelBilinear(static_cast<float>(x) / width, static_cast<float>(y) / height));
    }
  }
  return picture;
}

}  // namespace Match3Editor
