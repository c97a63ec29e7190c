/*
 * Starts the native consent steps, and raises typed events from their answers.
 */
#include "services/sdk/kq_ump.h"

#include "services/sdk/sdk_answers.h"
#include "services/sdk/sdk_json.h"

namespace brisvanegame {

void KQUMP::Install() { Forward("Install", NativeArguments()); }

void KQUMP::DisplayUMPForm() { Forward("DisplayUMPForm", NativeArguments()); }

void KQUMP::Deliver(const SdkAnswer& answer) {
  // The error is the first argument of all three consent callbacks, so it is read before the name
  // is known.
  const auto error = answer.Get<SdkError>(0);
  if (answer.Is("OnDisplayUMPForm")) return OnDisplayUMPFormDelegate.Invoke(error);
  if (answer.Is("OnLoadAndPresentUMPFormIfRequired")) return OnLoadAndPresentUMPFormIfRequiredDelegate.Invoke(error);
  OnUMPInitializeDelegate.Invoke(error);
  // Without details from the module, listeners get a default-made info and not a null.
  Initialized.Invoke(answer.Get<std::optional<UMPInitializationInfo>>(1).value_or(UMPInitializationInfo()), error);
}

}  // namespace brisvanegame
