/*
 * Writes a text first to the collected children and then to itself, and starts the scale-out
 * animations below it. Collect fills both lists, on creation or at the first call that needs them.
 */
#include "ui/text/multi_text_ex.h"

#include "platform/scene/authoring.h"
#include "ui/text/text_scale_out.h"

namespace LumoKit::UI {

using namespace Engine;

void MultiTextEx::SetText(const std::string& text) {
  if (Authoring::IsUnderWay()) return TextEx::SetText(text);
  if (!initialized) Collect();
  // Two of these on one object have each other in their lists.
  if (std::exchange(passing_on_, true)) return;
  const ScopeExit done([this] { passing_on_ = false; });
  // The loop runs over a copy, which stays valid if Collect replaces the list meanwhile.
  for (const auto& child : std::vector(childTexts)) {
    if (child) child->SetText(text);
  }
  TextEx::SetText(text);
}

void MultiTextEx::StartScaleOutAnimation() {
  if (!initialized) Collect();
  for (const auto& scale_out : std::vector(childScaleOuts)) {
    if (scale_out) scale_out->StartAnimation();
  }
}

void MultiTextEx::OnCreate() {
  TextEx::OnCreate();
  Collect();
}

void MultiTextEx::Collect() {
  childTexts = GetComponentsInChildren<TextEx>(true);
  std::erase(childTexts, Ref<TextEx>(this));
  childScaleOuts = GetComponentsInChildren<Match3::Animation::TextScaleOut>(true);
  // Compares objects and not components, so whatever sits on this text's own object is dropped.
  std::erase_if(childScaleOuts, [this](const auto& scale_out) { return &scale_out->GetObject() == &GetObject(); });
  initialized = true;
}

}  // namespace LumoKit::UI
