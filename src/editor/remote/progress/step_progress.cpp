/*
 * Converts curves between their form in memory and the FlatBuffers tables used for files and
 * server records. A server record carries a whole curve file as nested bytes, so RecordOf reads it
 * with the same Deserialize that reads a file by itself.
 */
#include "editor/remote/progress/step_progress.h"

#include "formats/level/progress.h"
#include "formats/level/server.h"

namespace Match3Editor {

using namespace Engine;
using namespace gen::fbs;

namespace {

// Absent author and comment become empty text. Empty data gives a null `progressData`, whereas a
// file that holds no curves gives an object with an empty list.
ConfigData RecordOf(const LevelConfigDataT& record) {
  const std::string_view file = Formats::ViewOf(record.Data);
  return {.id = record.Id,
          .author = record.Author.value_or(""),
          .comment = record.Comment.value_or(""),
          .version = record.Version,
          .saveTime = static_cast<int32_t>(record.SaveTime),
          .progressData = file.empty() ? nullptr : LCEFlatBufferHelper::Deserialize(file)};
}

}  // namespace

Bytes LCEFlatBufferHelper::Serialize(const StepProgressData& data) {
  // The list is made at once, because push_back needs it and a level without curves then still
  // gets an empty list.
  const LevelProgressConfigT file{MakeList<std::shared_ptr<StepProgressT>>()};
  for (const StepProgressItem& curve : data.progress) {
    file.Progress->push_back(
        std::make_shared<StepProgressT>(StepProgressT{curve.step_offset, curve.target_step, MakeList(curve.detail)}));
  }
  return Formats::Serialize(file);
}

StepProgressPtr LCEFlatBufferHelper::Deserialize(std::string_view bytes) {
  const auto file = Formats::Deserialize<LevelProgressConfigT>(bytes);
  auto data = std::make_shared<StepProgressData>();
  if (!file->Progress) return data;
  for (const auto& curve : *file->Progress) {
    data->AddProgress(curve->StepOffset, curve->TargetStep, curve->Detail ? *curve->Detail : std::vector<float>());
  }
  return data;
}

ConfigData LCEFlatBufferHelper::DeserializeResp(std::string_view bytes) {
  return RecordOf(*Formats::Deserialize<LevelConfigDataT>(bytes));
}

std::vector<ConfigData> LCEFlatBufferHelper::DeserializeRespList(std::string_view bytes) {
  const auto reply = Formats::Deserialize<LevelConfigDataListT>(bytes);
  std::vector<ConfigData> records;
  if (!reply->List) return records;
  // An error in one record leaves the function, so the caller gets all records or none.
  for (const auto& record : *reply->List) records.push_back(RecordOf(*record));
  return records;
}

}  // namespace Match3Editor
