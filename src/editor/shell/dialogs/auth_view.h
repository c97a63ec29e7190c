// The sign-in window: who the author is, and a way to sign in or, after a second press, out.
#pragma once

#include "editor/shell/ui_node.h"
#include "editor/shell/view_mediator.h"
#include "platform/ui/controls/button.h"
#include "platform/ui/controls/input_field.h"
#include "platform/ui/text/text_graphic.h"

namespace Match3Editor {

class AuthView final : public UINode {
 public:
  void SetStateText(const std::string& text) { StateText->SetText(text); }
  void SetOperationText(const std::string& text) { OperationText->SetText(text); }
  void EnableConfirm(bool enable) { ConfirmButton->GetObject().SetActive(enable); }
  // Of the sign-in that is waiting; empty for none. A browser that fails may do so unnoticed, so it is always shown.
  void SetAddress(const std::string& address);
  void OnCopyButtonClicked();
  void OnCloseButtonClicked() { Hide(); }

  Engine::Ref<Engine::TextGraphic> StateText;
  Engine::Ref<Engine::TextGraphic> OperationText;
  Engine::Ref<Engine::Button> ConfirmButton;
  Engine::Ref<Engine::SceneObject> WaitingPart;
  Engine::Ref<Engine::InputField> AddressField;

 private:
  void OnDisable() override { EnableConfirm(false); }
};

class AuthViewMediator final : public ViewMediator<AuthView> {
 public:
  using ViewMediator::ViewMediator;

  void OnRegister() override;
  std::vector<std::string_view> NotificationInterests() const override;
  void HandleNotification(const Notification& note) override;

  void OnOperationButtonClicked();
  void OnConfirmButtonClicked();

 private:
  void UpdateView();
};

}  // namespace Match3Editor
