/*
 * Opens the question windows and hands their answers to the caller as tasks. A Popup fills a new
 * view and returns its WaitForResult, which sleeps on answer_ until a button handler sets it, then
 * destroys the window and passes the answer on.
 */
#include "editor/shell/dialogs/dialogs.h"

#include "editor/shell/dialogs/message_limits.h"
#include "editor/shell/services.h"
#include "editor/shell/view_objects.h"
#include "platform/motion/tween/tween_engine.h"

namespace Match3Editor {

using namespace Engine;

void PlayOpenAnimation(Ref<SceneObject> backdrop, Ref<SceneObject> body) {
  const Ref<Graphic> shade = backdrop->GetComponent<Graphic>();
  Color clear = shade->Color();
  // Only the alpha is cleared, so the backdrop keeps its own colour while it fades from nothing to
  // 0.75.
  clear.a = 0;
  shade->SetColor(clear);
  TweenEngine::A().Fade(shade, 0.75f, 0.3f);
  body->GetTransform().SetLocalScale({});
  // OutBack overshoots the full size a little before it settles, which makes the spring.
  TweenEngine::A().Scale(body->GetTransform(), 1.0f, 0.2f).SetEase(Ease::OutBack);
}

Task<std::string> LEAlertView::Popup(std::string content) {
  const auto view = Services::OpenNewView<LEAlertView>();
  PlayOpenAnimation(view->bg, view->main);
  view->richContent->SetText(Abridged(content, kLongestQuestion));
  return view->WaitForResult();
}

Task<std::string> LEAlertView::WaitForResult() {
  // The answer is held in the coroutine's own local, since answer_ belongs to the component that
  // the next line destroys.
  std::string answer = co_await answer_.GetTask();
  Destroy(GetObject());
  co_return answer;
}

Task<LEInputView::Answer> LEInputView::Popup(std::string title, std::string default_text, InputContentType type) {
  return Popup(std::move(title), "", std::move(default_text), type);
}

Task<LEInputView::Answer> LEInputView::Popup(std::string title, std::string info, std::string default_text,
                                             InputContentType type) {
  const auto view = Services::OpenNewView<LEInputView>();
  view->Show();
  PlayOpenAnimation(view->bg, view->main);
  view->title->SetText(title);
  view->info->SetText(info);
  // The overload without an info text passes an empty one, so its label is hidden.
  SetShown(view->info, !info.empty());
  view->input->SetText(default_text);
  view->input->SetContentType(type);
  view->input->ActivateInputField();
  return view->WaitForResult();
}

Task<LEInputView::Answer> LEInputView::WaitForResult() {
  Answer answer = co_await answer_.GetTask();
  Destroy(GetObject());
  co_return answer;
}

void LEInputView::Finish(Answer answer) {
  // Hidden first, so that the window is off the screen before the awaiting task gets its answer.
  Hide();
  answer_.SetResult(std::move(answer));
}

}  // namespace Match3Editor
