// The player's platform configuration: remote settings and experiment variants. The last reply is at hand from the
// first frame of the next launch, and a fetch that fails never takes it away. Every outcome raises one named event.
#pragma once

#include "core/kit/operations/operation_base.h"
#include "platform/scene/task.h"
#include "services/models/remote_config_state.h"

namespace Supports {

class MultiAddressRequest;

class RtconfModel : public std::enable_shared_from_this<RtconfModel> {
 public:
  using OptionalText = std::optional<std::string>;

  // Its one argument is the PlatformConfigState.
  static constexpr const char* OnPelkRtconf_PlatformConfig = "OnPelkRtconf_PlatformConfig";

  // A success has the `stat` of its request, 1 or more.
  static constexpr int32_t ConfigStateCached = 0;
  static constexpr int32_t ConfigStateRequestFailure = -1;
  static constexpr int32_t ConfigStateTimeout = -2;
  static constexpr int32_t ConfigStateSkipped = -3;

  struct ConfigState {
    bool IsCached() const { return Stat == ConfigStateCached; }
    bool IsSuccess() const { return Stat > 0; }
    bool IsFailure() const { return Stat < 0; }
    bool IsValid() const { return Text && !Text->empty(); }
    // With its hash, the present time and no error.
    void SetText(OptionalText text, int32_t stat);
    void SetText(OptionalText text, OptionalText hash, int64_t time, int32_t stat, OptionalText error);

    OptionalText Text;
    OptionalText Hash;
    int64_t Time = 0;  // Unix seconds; 0 for a text from an earlier launch.
    int32_t Stat = ConfigStateCached;
    OptionalText Error;
  };

  RtconfModel();

  // One object for the model's whole life, changed in place.
  const std::shared_ptr<ConfigState>& PlatformConfigState() const { return state_; }
  bool PlatformConfigOk() const { return PlatformConfigValue() && !PlatformConfigValue()->empty(); }
  const OptionalText& PlatformConfigValue() const { return cache_.PlatformConfigData(); }
  const OptionalText& PlatformConfigMd5() const { return cache_.PlatformConfigMd5(); }
  int64_t PlatformConfigTime() const { return cache_.PlatformConfigTime(); }

  // Gives the fetch that is running, or starts one, which succeeds with the reply's text. An empty `qvid` stands for
  // the last one given; with none, the result is null. The short form asks with the stored parameters.
  std::shared_ptr<OperationBase> PlatformConfigRequestAsync(int32_t stat, const OptionalText& qvid,
                                                            const OptionalText& distinct_id);
  std::shared_ptr<OperationBase> PlatformConfigRequestAsync(int32_t stat, const OptionalText& qvid,
                                                            const OptionalText& distinct_id, const OptionalText& scene,
                                                            const OptionalText& parameters);
  void UpdatePlatformParameters(const OptionalText& parameters) { cache_.UpdateParameters(parameters); }

  // Only while there is no outcome yet. The fetch goes on, and a late reply still counts.
  void MarkPlatformConfigTimeout(OptionalText error) { MarkConfigState(ConfigStateTimeout, std::move(error)); }
  void MarkPlatformConfigSkipped(OptionalText error) { MarkConfigState(ConfigStateSkipped, std::move(error)); }

  // Stops the fetch without a word: no callback, no event, no change of state.
  void PlatformConfigErase();
  // The same, and back to no outcome and no player.
  void ResetPlatformConfigGateState();

  static std::string DescribeState(const ConfigState* state);

 private:
  struct Fetch {
    std::shared_ptr<OperationBase> operation;
    int32_t stat;
    float start_time;
  };

  Engine::Task<> PlatformConfigRequest(Fetch fetch, std::shared_ptr<MultiAddressRequest> request);
  void ProcessResponse(const Fetch& fetch, const std::string& text);
  void Fail(const Fetch& fetch, std::string_view stage, int32_t code, const OptionalText& error);
  void MarkConfigState(int32_t stat, OptionalText error);
  void SetStateFromCache(int32_t stat, OptionalText error);
  void LogConfigResult(std::string_view stage, int32_t code, float elapsed) const;
  void NotifyPlatformConfig() const;

  std::shared_ptr<ConfigState> state_ = std::make_shared<ConfigState>();
  RemoteConfigState cache_;
  std::string last_qvid_;
  std::shared_ptr<OperationBase> operation_;
  std::shared_ptr<MultiAddressRequest> request_;
};

}  // namespace Supports
