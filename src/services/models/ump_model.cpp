/*
 * Decides whether the start has to wait for the consent form, and shows the form with retries.
 * UMPModel works out its answer once, in the constructor. The operation subscribes to the SDK's
 * delegate in Start, gets each answer in OnUMPDisplayForm, and lets Update count down to the next
 * try.
 */
#include "services/models/ump_model.h"

#include <algorithm>

#include "core/kit/settings/applet.h"
#include "platform/base/errors.h"
#include "platform/base/format.h"
#include "platform/scene/time.h"
#include "services/sdk/kq_sdk_utils.h"
#include "services/sdk/kq_ump.h"

namespace Supports {

using namespace Engine;
using brisvanegame::KQUMP;
using Match3::Applet;

namespace {

constexpr std::string_view kDisplayedKey = "HasBeenDisplayed";
constexpr int32_t kMaxRetries = 3;

}  // namespace

UMPModel::UMPModel(bool enable) : enable_(enable) {
  const std::string country = brisvanegame::DeviceCountry();
  // With enable set and no form shown yet, FR gives true and US gives false. The match is exact,
  // so the country must be a two-letter code in capitals.
  should_wait_ = enable && std::ranges::count(EuropeanUnionCountries, country) != 0 && !HasBeenDisplayed();
  Log::Info(Format("ovk/sdk/> UMP Country: {0}, Enable: {1}", country, enable));
}

bool UMPModel::HasBeenDisplayed() const { return Applet::LocalConfiguration()->GetBool(kDisplayedKey, false); }

void UMPModel::SetHasBeenDisplayed(bool displayed) {
  Applet::LocalConfiguration()->SetBool(kDisplayedKey, displayed);
  Applet::LocalConfiguration()->Save();
}

void UMPDisplayFormOperation::Start() {
  OperationBase::Start();
  KQUMP& ump = KQUMP::Instance();
  // Removing first leaves a single subscription when the operation is started again. Subscribing
  // before the form is asked for means that an answer given within that call is heard.
  ump.OnDisplayUMPFormDelegate.Remove(Bind<&UMPDisplayFormOperation::OnUMPDisplayForm>(this));
  ump.OnDisplayUMPFormDelegate.Add(Bind<&UMPDisplayFormOperation::OnUMPDisplayForm>(this));
  ump.DisplayUMPForm();
}

void UMPDisplayFormOperation::OnUMPDisplayForm(brisvanegame::SdkError error) {
  if (!brisvanegame::IsFailure(error)) return SetSuccess({});
  // Four tries in all: the first three failures raise the count to 3, and the fourth ends the
  // operation.
  if (retry_count_ == kMaxRetries) return SetFailure(std::move(error));
  ++retry_count_;
  retry_delay_ = 1.0f;
}

void UMPDisplayFormOperation::Update() {
  if (IsDone() || !retry_delay_) return;
  *retry_delay_ -= Time::DeltaTime();
  if (*retry_delay_ > 0) return;
  // Cleared before the call, since an answer given within it may set a new delay.
  retry_delay_.reset();
  KQUMP::Instance().DisplayUMPForm();
}

// It unsubscribes first, so that a callback which shows the form again keeps the new subscription.
void UMPDisplayFormOperation::Finish() {
  KQUMP::Instance().OnDisplayUMPFormDelegate.Remove(Bind<&UMPDisplayFormOperation::OnUMPDisplayForm>(this));
  OperationBase::Finish();
}

}  // namespace Supports
