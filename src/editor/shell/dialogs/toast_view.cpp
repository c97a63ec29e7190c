/*
 * Shows toasts by moving rows between shown_ and spare_. Add takes a spare row, or copies the
 * template if there is none, and Update counts each toast's time down, fades it and returns its
 * row.
 */
#include "editor/shell/dialogs/toast_view.h"

#include "editor/shell/dialogs/message_limits.h"
#include "platform/motion/tween/tween_engine.h"
#include "platform/scene/time.h"

namespace Match3Editor {

using namespace Engine;

void ToastItem::SetLevel(LogType type) {
  switch (type) {
    case LogType::Log: return text->SetColor(Color::White());
    case LogType::Warning: return text->SetColor({1, 235 / 255.0f, 4 / 255.0f, 1});
    case LogType::Error:
    case LogType::Assert:
    case LogType::Exception: return text->SetColor(Color::Red());
  }
  throw OutOfRangeError("type");
}

void ToastItem::FadeTo(float alpha, float seconds) {
  fade_.Kill(true);
  fade_ = TweenEngine::A().Fade(canvasGroup, alpha, seconds);
}

void ToastView::Add(std::string_view text, LogType type, float seconds) {
  if (std::ssize(shown_) == kMostToasts) {
    // New toasts are appended, so the front one is the oldest.
    spare_.push_back(shown_.front().row);
    shown_.erase(shown_.begin());
  }
  if (spare_.empty()) spare_.push_back(Instantiate(rowTemplate, GetTransform()));
  const Ref<ToastItem> row = spare_.front();
  spare_.pop_front();
  row->SetText(Abridged(text, kLongestToast));
  row->SetLevel(type);
  row->SetActive(true);
  row->GetTransform().SetAsLastSibling();
  row->FadeIn();
  shown_.push_back({row, seconds});
}

void ToastView::Update() {
  // FadeOut takes 0.5 seconds, so it ends about 0.1 before the row is switched off. A long frame
  // that skips this span removes the toast without a fade.
  constexpr float kFadeOutAt = 0.6f;
  for (Shown& toast : shown_) {
    toast.remaining -= Time::DeltaTime();
    if (toast.remaining <= 0) {
      toast.row->SetActive(false);
      spare_.push_back(toast.row);
    } else if (toast.remaining <= kFadeOutAt && !std::exchange(toast.fading, true)) {
      toast.row->FadeOut();
    }
  }
  // Erased after the loop, because erasing inside it would invalidate its iterators.
  std::erase_if(shown_, [](const Shown& toast) { return toast.remaining <= 0; });
}

}  // namespace Match3Editor
