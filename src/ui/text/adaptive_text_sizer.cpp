/*
 * Measures a text at its full font size, sets the width of its box from the result and has the
 * layouts round it rebuilt. Update, OnEnable, ForceUpdate and the coroutines lead to
 * UpdateTextSize, which compares text and box with lastText and lastSize to skip work already
 * done. OnCreate must have found the text and its font size first; until then UpdateTextSize
 * returns at once. Clearing lastText is how the other methods ask for a new measurement.
 */
#include "ui/text/adaptive_text_sizer.h"

#include "core/kit/logging/lumo_log.h"
#include "platform/scene/waits.h"
#include "platform/ui/canvas.h"
#include "platform/ui/layout/layout_group.h"
#include "platform/ui/layout/layout_rebuilder.h"
#include "ui/text/text_ex.h"

namespace LumoKit::UI {

using namespace Engine;

void AdaptiveTextSizer::UpdateTextSize() {
  if (!textComponent) return;
  TextEx& text = *textComponent;
  RectTransform& box = text.Box();
  if (text.Text() == lastText && Vector2::Approximately(box.SizeDelta(), lastSize)) return;
  lastText = text.Text();

  // Undoes the shrinking of an earlier run, so that the preferred width is that of the text at its
  // original size.
  text.SetFontSize(originalFontSize);
  text.SetAutoSize(false);
  text.ForceMeshUpdate();
  const float preferred = text.PreferredWidth();
  LumoLog::DebugFormat("[AdaptiveTextSizer] Text: {0}, Preferred Width: {1}, Max Width: {2}", lastText, preferred,
                       maxWidth);
  // With maxWidth at 300, a preferred width of 180 gives a box of 180, and one of 420 gives a box
  // of 300 in which the font shrinks.
  if (preferred <= maxWidth) {
    box.SetSizeDelta({preferred, box.SizeDelta().y});
    LumoLog::DebugFormat("[AdaptiveTextSizer] Setting width to preferred: {0}", preferred);
  } else {
    box.SetSizeDelta({maxWidth, box.SizeDelta().y});
    LumoLog::DebugFormat("[AdaptiveTextSizer] Setting width to max: {0}", maxWidth);
    text.SetAutoSize(true);
    text.SetFontSizeMax(originalFontSize);
  }
  // Taken after the write, so that the sizer's own resizing does not count as a change in the next
  // comparison.
  lastSize = box.SizeDelta();
  if (forceLayoutRefresh) ForceLayoutRefresh();
}

void AdaptiveTextSizer::ForceUpdate() {
  lastText.clear();
  UpdateTextSize();
}

void AdaptiveTextSizer::SetTextAndUpdate(const std::string& text) {
  // Found anew: a sizer that was never active has not been created, and measures once it is.
  const Ref<TextEx> written = GetComponent<TextEx>();
  if (!written) return;
  written->SetText(text);
  ForceUpdate();
  if (GetObject().ActiveInHierarchy()) StartCoroutine(DelayedForceUpdate());
}

void AdaptiveTextSizer::OnCreate() {
  textComponent = GetComponent<TextEx>();
  if (textComponent) originalFontSize = textComponent->FontSize();
  parentLayoutGroup = GetComponentInParent<LayoutGroup>();
}

void AdaptiveTextSizer::OnEnable() {
  lastText.clear();
  if (isInitialized) UpdateTextSize();
}

void AdaptiveTextSizer::Update() {
  if (continuousUpdate || (textComponent && textComponent->Text() != lastText)) UpdateTextSize();
}

void AdaptiveTextSizer::ForceLayoutRefresh() {
  RebuildLayouts(true);
  if (GetObject().ActiveInHierarchy()) StartCoroutine(RefreshNextFrame());
}

void AdaptiveTextSizer::RebuildLayouts(bool canvases) {
  if (parentLayoutGroup) LayoutRebuilder::ForceRebuildLayoutImmediate(parentLayoutGroup->Box());
  if (canvases) Canvas::ForceUpdateCanvases();
  if (textComponent) LayoutRebuilder::ForceRebuildLayoutImmediate(textComponent->Box());
}

Task<> AdaptiveTextSizer::DelayedUpdate() {
  co_await Seconds(updateDelay);
  isInitialized = true;
  ForceUpdate();
}

Task<> AdaptiveTextSizer::RefreshNextFrame() {
  co_await NextFrame();
  // Not ForceLayoutRefresh, which would start this coroutine again frame after frame.
  RebuildLayouts(false);
}

Task<> AdaptiveTextSizer::DelayedForceUpdate() {
  co_await NextFrame();
  UpdateTextSize();
  ForceLayoutRefresh();
  co_await Seconds(0.05f);
  UpdateTextSize();
  ForceLayoutRefresh();
}

}  // namespace LumoKit::UI
