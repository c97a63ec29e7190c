// The platform SDK's two help desks.
#pragma once

#include "platform/base/event.h"
#include "services/sdk/sdk_facade.h"

namespace brisvanegame {

class KQHelpshift final : public Facade<KQHelpshift, Engine::SdkModule::HelpDesk> {
 public:
  KQHelpshift& SetDelegate(std::shared_ptr<IDelegate> delegate);
  // Answers qvDidReceiveUnreadMessagesCount.
  void RequestUnreadMessagesCount(bool is_remote);
};

class KQSmartHelp final : public Facade<KQSmartHelp, Engine::SdkModule::SmartHelp> {
 public:
  // Answers OnShowSmartHelpView, and later OnCloseSmartHelpView.
  void ShowHelpView(KQSmartHelpViewType view_type);
  void SetCustomTags(const SdkText& tags_json);
  // Answers OnReceiveSmartHelpMessage.
  void RequestUnreadMessage();

  Engine::Event<SdkError> OnShowSmartHelpView;
  Engine::Event<SdkError> OnCloseSmartHelpView;
  Engine::Event<int32_t /*unread_count*/, SdkError /*error*/> OnReceiveSmartHelpMessage;

 private:
  void Deliver(const SdkAnswer& answer) override;
};

}  // namespace brisvanegame
