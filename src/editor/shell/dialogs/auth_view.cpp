/*
 * Keeps the sign-in window in step with AuthProxy and turns its buttons into commands. The
 * mediator fills the whole window anew from the proxy when it is shown, when the waiting address
 * changes and at each notification it listens for, so the view keeps no account state of its own.
 */
#include "editor/shell/dialogs/auth_view.h"

#include "editor/remote/auth_proxy.h"
#include "platform/base/format.h"
#include "platform/input/input.h"

namespace Match3Editor {

using namespace Engine;

namespace {

bool IsSignedIn() { return EditorBus::RequireProxy<AuthProxy>()->IsAuthenticated(); }

}  // namespace

void AuthView::SetAddress(const std::string& address) {
  WaitingPart->SetActive(!address.empty());
  AddressField->SetText(address);
}

void AuthView::OnCopyButtonClicked() { Clipboard::SetText(AddressField->Text()); }

void AuthViewMediator::OnRegister() {
  view_->Shown.Add(Bind<&AuthViewMediator::UpdateView>(this));
  AuthProxy::Get()->WaitingAddressChanged.Add(Bind<&AuthViewMediator::UpdateView>(this));
}

std::vector<std::string_view> AuthViewMediator::NotificationInterests() const {
  using namespace Notifications;
  return {AuthenticationChanged, Authenticated, Unauthenticated, AuthenticationLoaded};
}

void AuthViewMediator::HandleNotification(const Notification& note) {
  UpdateView();
  // Only this notification closes the window; the others just refresh it.
  if (note.Name() == Notifications::Authenticated) view_->Hide();
}

void AuthViewMediator::UpdateView() {
  const auto account = EditorBus::RequireProxy<AuthProxy>();
  view_->SetStateText(IsSignedIn() ? Format("Current Author:\n{0}", account->AuthName()) : "No Author ...");
  view_->SetOperationText(IsSignedIn() ? "Logoff" : "Login");
  view_->SetAddress(account->WaitingAddress());
  // Each refresh withdraws a half-made sign-out, which then needs its first press again.
  view_->EnableConfirm(false);
}

void AuthViewMediator::OnOperationButtonClicked() {
  if (IsSignedIn()) return view_->EnableConfirm(true);
  EditorBus::Notify("StartAuthCommand");
}

void AuthViewMediator::OnConfirmButtonClicked() {
  view_->EnableConfirm(false);
  // The state is asked for again instead of being remembered from the first press, so the command
  // fits the account as it is now.
  EditorBus::Notify(IsSignedIn() ? "EraseAuthCommand" : "StartAuthCommand");
}

}  // namespace Match3Editor
