/*
 * Shows and hides one shared overlay by counting holds: it stays up until every Show has been
 * matched by a Hide.
 */
#include "editor/shell/dialogs/le_waiting_view.h"

#include "editor/shell/services.h"
#include "platform/motion/tween/tween_engine.h"

namespace Match3Editor {

using namespace Engine;

void SpinForever(Ref<Transform> spinner) {
  const auto turn = [spinner](float degrees) { spinner->SetLocalEulerAngles({0, 0, degrees}); };
  // 0 and -360 degrees look the same and the speed is constant, so the endless loop has no visible
  // seam.
  TweenEngine::A().Between(0.0f, -360.0f, 1, turn).SetEase(Ease::Linear).SetLoops(-1).SetTarget(spinner);
}

void LEWaitingView::Show(std::string_view) {
  const auto view = Services::FindView<LEWaitingView>();
  view->GetObject().SetActive(true);
  view->GetTransform().SetAsLastSibling();
  ++view->ref_count_;
}

void LEWaitingView::Hide() {
  const auto view = Services::FindView<LEWaitingView>();
  if (--view->ref_count_ > 0) return;
  // A surplus Hide would leave -1. Two later Shows would then count only 1, and the first Hide
  // would uncover work still under way.
  view->ref_count_ = 0;
  view->GetObject().SetActive(false);
  SetText({});
}

void LEWaitingView::SetText(std::string_view text) {
  const Ref<TextGraphic> label = Services::FindView<LEWaitingView>()->textContent;
  label->SetText(std::string(text));
  // The label's parent is switched, so whatever else it holds goes with the text.
  label->GetTransform().Parent()->GetObject().SetActive(!text.empty());
}

void LEWaitingView::Start() { SpinForever(imageLoading->GetTransform()); }

}  // namespace Match3Editor
