// The platform SDK's privacy consent. In each event, no error or one of code 0 is a success.
#pragma once

#include "platform/base/event.h"
#include "services/sdk/sdk_facade.h"

namespace brisvanegame {

class KQUMP final : public Facade<KQUMP, Engine::SdkModule::Consent> {
 public:
  // Answers OnUMPInitializeDelegate, and then Initialized.
  void Install();
  // Answers OnDisplayUMPFormDelegate, once the form is closed or has failed.
  void DisplayUMPForm();

  Engine::Event<SdkError> OnUMPInitializeDelegate;
  Engine::Event<SdkError> OnDisplayUMPFormDelegate;
  Engine::Event<SdkError> OnLoadAndPresentUMPFormIfRequiredDelegate;
  // The install's answer with what the module found out.
  Engine::Event<const UMPInitializationInfo&, SdkError> Initialized;

 private:
  void Deliver(const SdkAnswer& answer) override;
};

}  // namespace brisvanegame
