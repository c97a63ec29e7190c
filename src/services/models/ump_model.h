// Privacy consent: whether the start must wait for it, what the SDK found out, and the form.
#pragma once

#include <array>
#include <optional>

#include "core/kit/operations/operation_base.h"

namespace Supports {

class UMPModel {
 public:
  static constexpr std::array<std::string_view, 27> EuropeanUnionCountries = {
      "DE", "FR", "IT", "NL", "BE", "LU", "IE", "DK", "GR", "ES", "PT", "AT", "FI", "SE",
      "PL", "HU", "CZ", "SK", "EE", "LV", "LT", "SI", "CY", "MT", "BG", "RO", "HR"};

  // The hub's model has consent switched off, so its check passes at once. The form can be shown all the same.
  explicit UMPModel(bool enable = false);

  bool Enable() const { return enable_; }
  // As it was when the model was made.
  bool ShouldWaitUMPDisplay() const { return should_wait_; }
  // In the local settings, which the setter saves.
  bool HasBeenDisplayed() const;
  void SetHasBeenDisplayed(bool displayed);

  bool IsInitialized = false;
  bool IsGdprRegion = false;

 private:
  bool enable_;
  bool should_wait_;
};

// Shows the form, and tries again a second of game time after a failure. Its three retries are for the object's whole
// life, not for each run.
class UMPDisplayFormOperation final : public OperationBase {
 public:
  void Start() override;
  void Update() override;
  void Finish() override;

 private:
  void OnUMPDisplayForm(std::shared_ptr<brisvanegame::KQError> error);

  int32_t retry_count_ = 0;
  std::optional<float> retry_delay_;
};

}  // namespace Supports
