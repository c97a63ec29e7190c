// Short messages, stacked at the edge of the screen. A row that has expired is used again.
#pragma once

#include <deque>
#include <string_view>
#include <vector>

#include "platform/base/log.h"
#include "platform/motion/tween/tween.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/text/text_graphic.h"

namespace Match3Editor {

// Pairs a row that can colour and fade its text with the view that stacks such rows and times
// them. The view's callers only add messages; its per-frame update starts the fade-out and retires
// the row.
class ToastItem final : public Engine::Component {
 public:
  void SetText(std::string_view message) { text->SetText(std::string(message)); }
  // Colours the text.
  void SetLevel(Engine::LogType type);
  void SetActive(bool active) { GetObject().SetActive(active); }
  void FadeIn() { FadeTo(1, 1); }
  void FadeOut() { FadeTo(0, 0.5f); }
  void StopFade() { fade_.Kill(); }

  Engine::Ref<Engine::TextGraphic> text;
  Engine::Ref<Engine::CanvasGroup> canvasGroup;

 private:
  void FadeTo(float alpha, float seconds);

  Engine::Tween fade_;
};

class ToastView final : public Engine::Component {
 public:
  void AddToast(std::string_view text, float seconds) { Add(text, Engine::LogType::Log, seconds); }
  void AddError(std::string_view text, float seconds) { Add(text, Engine::LogType::Error, seconds); }

  Engine::Ref<ToastItem> rowTemplate;

 private:
  struct Shown {
    Engine::Ref<ToastItem> row;
    float remaining = 0;
    // Set when the fade-out starts, so that Update doesn't start it again in each later frame.
    bool fading = false;
  };

  // The template is only copied, never shown; Add switches each copy on.
  void OnCreate() override { rowTemplate->SetActive(false); }
  void Update() override;
  void Add(std::string_view text, Engine::LogType type, float seconds);

  // Oldest first, which Add relies on when the stack is full.
  std::vector<Shown> shown_;
  // Switched-off rows. A copy is made only when this is empty and fewer than kMostToasts are
  // shown, so the copies never outnumber that limit.
  std::deque<Engine::Ref<ToastItem>> spare_;
};

}  // namespace Match3Editor
