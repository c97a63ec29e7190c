/*
 * Builds an overlay canvas in code on the first Show, reuses it for later messages and destroys it
 * on Hide. The root object doubles as the flag for whether the overlay exists, and the text
 * pointer is valid only as long as the root is.
 */
#include "core/lua/soft_restart_loading_view.h"

#include "platform/scene/scene_object.h"
#include "platform/ui/canvas.h"
#include "platform/ui/canvas_scaler.h"
#include "platform/ui/events/graphic_raycaster.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/rect_transform.h"
#include "platform/ui/text/font_text.h"

using namespace Engine;

namespace Match3 {
namespace {

// A child that fills the part of `root` between these fractions of it.
SceneObject& CreateStretched(std::string name, SceneObject& root, Vector2 min, Vector2 max) {
  RectTransform& rect = RectTransform::Create(std::move(name), root.GetTransform());
  rect.SetAnchorMin(min);
  rect.SetAnchorMax(max);
  // With zero offsets the edges lie exactly on the anchors, so the child follows the root's size.
  rect.SetOffsetMin({});
  rect.SetOffsetMax({});
  return rect.GetObject();
}

}  // namespace

void SoftRestartLoadingView::Show(const std::string& message) {
  if (!_root) Create();
  _message->SetText(message);
  _root->SetActive(true);
}

void SoftRestartLoadingView::Hide() {
  // The root is cleared here too, so the next Show builds a new overlay and asks again about the
  // launch picture.
  Destroy(std::exchange(_root, nullptr));
  _message = nullptr;
}

void SoftRestartLoadingView::Create() {
  _root = SceneObject::Create("SoftRestartLoading");
  _root->MakePersistent();
  const auto canvas = _root->AddComponent<Canvas>();
  canvas->SetRenderMode(RenderMode::ScreenSpaceOverlay);
  canvas->SortingOrder = SortingOrder;
  _root->AddComponent<GraphicRaycaster>();

  const auto scaler = _root->AddComponent<CanvasScaler>();
  scaler->ScaleMode = ScaleMode::ScaleWithScreenSize;
  scaler->ReferenceResolution = ReferenceResolution;
  scaler->ScreenMatchMode = ScreenMatchMode::MatchWidthOrHeight;
  // At 1 the scale follows the height alone: a screen 1157 high, half of 2314, halves everything.
  scaler->MatchWidthOrHeight = 1;

  CreateBackground();
  CreateMessage();
}

void SoftRestartLoadingView::CreateBackground() {
  const auto image = CreateStretched("Background", *_root, {0, 0}, {1, 1}).AddComponent<Image>();
  // Asked once per build; without a delegate the dark colour is used.
  image->SetColor(has_launch_picture_ && has_launch_picture_() ? TransparentInputBlockerColor
                                                               : FallbackBackgroundColor);
  // Even the fully transparent image has to be a raycast target, since it is what catches the
  // input.
  image->SetRaycastTarget(true);
}

void SoftRestartLoadingView::CreateMessage() {
  // The middle 80% of the width and a tenth of the height.
  _message = CreateStretched("Message", *_root, {0.1f, 0.45f}, {0.9f, 0.55f}).AddComponent<FontText>();
  _message->SetAlignment(TextAnchor::MiddleCenter);
  _message->SetColor(Color::White());
  _message->SetFontSize(38);
  _message->SetAutoSize(true);
  _message->SetFontSizeMin(24);
  _message->SetFontSizeMax(38);
  _message->SetRaycastTarget(false);
}

}  // namespace Match3
