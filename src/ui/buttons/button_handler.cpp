#include "ui/buttons/button_handler.h"

#include "platform/scene/time.h"
#include "platform/scene/waits.h"

namespace LumoKit::UI {

using namespace Engine;

void ButtonHandler::StartClick() {
  if (m_ClickedOnce || m_Time >= kDoubleClickTimeLimit) {
    m_ClickedOnce = false;
  } else {
    StartCoroutine(AwaitSecondClick());
  }
}

Task<> ButtonHandler::AwaitSecondClick() {
  // Also when the task is dropped or a listener fails: a stale window would swallow later clicks.
  const ScopeExit close_window([self = Ref(this)] {
    if (!self) return;
    self->m_ClickedOnce = false;
    self->m_Time = 0;
  });
  m_ClickedOnce = true;
  co_await EndOfFrame();
  while (m_Time < kDoubleClickTimeLimit && m_ClickedOnce) {
    m_Time += Time::DeltaTime();
    co_await NextFrame();
  }
  const ButtonClickedEvent& outcome = m_Time < kDoubleClickTimeLimit ? onDoubleClick : onClick;
  if (Enabled() && outcome) outcome->Invoke(nullptr);
}

}  // namespace LumoKit::UI
