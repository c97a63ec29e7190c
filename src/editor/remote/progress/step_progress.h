// A level's step-progress curves, and their form in files and on the server.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/bytes.h"
#include "platform/base/ordered_map.h"

namespace Match3Editor {

struct StepProgressItem {
  bool operator==(const StepProgressItem&) const = default;

  int32_t step_offset = 0;
  int32_t target_step = 0;
  std::vector<float> detail;  // One value for each step; 1 is a full bar.
};

struct StepProgressData {
  void AddProgress(int32_t step_offset, int32_t target_step, std::vector<float> detail) {
    progress.push_back({step_offset, target_step, std::move(detail)});
  }
  bool operator==(const StepProgressData&) const = default;

  std::vector<StepProgressItem> progress;
};

using StepProgressPtr = std::shared_ptr<StepProgressData>;
// The keys are level ids as decimal text.
using CurvesByLevel = Engine::OrderedMap<std::string, StepProgressPtr>;

// One record of the configuration server.
struct ConfigData {
  uint32_t id = 0;
  std::string author;
  std::string comment;
  uint32_t version = 0;
  int32_t saveTime = 0;
  StepProgressPtr progressData;  // Null when the record has no data.
};

// Damaged bytes are an error.
class LCEFlatBufferHelper {
 public:
  // These two are for a LevelProgressConfig.
  static Engine::Bytes Serialize(const StepProgressData& data);
  static StepProgressPtr Deserialize(std::string_view bytes);
  // A LevelConfigData.
  static ConfigData DeserializeResp(std::string_view bytes);
  // A LevelConfigDataList.
  static std::vector<ConfigData> DeserializeRespList(std::string_view bytes);
};

}  // namespace Match3Editor
