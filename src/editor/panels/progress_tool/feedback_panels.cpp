/*
 * Turns the tool's notifications into passing toasts and a waiting overlay with a spinning icon.
 * Every toast runs through its own ShowToast task, which copies the template, holds it, fades it
 * and destroys the copy.
 */
#include "editor/panels/progress_tool/feedback_panels.h"

#include "editor/remote/progress/cfg_const.h"
#include "editor/remote/progress/cfg_notification.h"
#include "editor/shell/dialogs/le_waiting_view.h"
#include "editor/shell/dialogs/message_limits.h"
#include "editor/shell/view_objects.h"
#include "platform/motion/tween/tween_engine.h"
#include "platform/scene/waits.h"

namespace Match3Editor {

using namespace Engine;

void LvCfgToastItem::FadeOut(float duration) { TweenEngine::A().Fade(canvasGroup, 0, duration); }

void LvCfgToastPanel::OnCreate() {
  CfgNotification::Register<std::string>(CfgConst::Toast, Bind<&LvCfgToastPanel::ShowToast>(this));
}

Task<> LvCfgToastPanel::ShowToast(std::string message) {
  constexpr float kFadeSeconds = 0.5f;
  const Ref<LvCfgToastItem> toast = ActiveCopy(toastItemMeta, toastItemContainer);
  toast->SetText(Abridged(message, kLongestToast));
  // The children after this index number kMostToasts. With a limit of 3 and 5 children it is 1, so
  // children 2 to 4 stay.
  const int32_t oldest = toastItemContainer->ChildCount() - 1 - kMostToasts;
  // Hidden, not destroyed: that toast's own task still uses it and destroys it when its time is
  // up.
  if (oldest >= 0) SetShown(toastItemContainer->GetChild(oldest), false);
  co_await Seconds(2);
  toast->FadeOut(kFadeSeconds);
  co_await Seconds(kFadeSeconds);
  Destroy(toast->GetObject());
}

void LvCfgWaitingPanel::OnCreate() {
  CfgNotification::Register(CfgConst::WaitingShow, Bind<&LvCfgWaitingPanel::Show>(this));
  CfgNotification::Register(CfgConst::WaitingHide, Bind<&LvCfgWaitingPanel::Hide>(this));
}

void LvCfgWaitingPanel::Start() { SpinForever(loadingIcon); }

}  // namespace Match3Editor
