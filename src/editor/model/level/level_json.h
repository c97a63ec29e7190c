// The JSON form of a level and of its rules: the persisted fields under their own names, on one line.
//
// On reading, a member that is missing or null leaves what a new record has, and an unknown one is ignored. Anything
// else that does not fit is a FormatError. These convert and no more: they need no tables and run on any thread.
// LevelMeta::SerializeToJson and LevelMeta::Deserialize are for a level that is edited.
#pragma once

#include <memory>
#include <string>
#include <string_view>

namespace Match3Editor {

// For LevelMeta, LevelConfig, SpawnConfig and PageOrderTargets.
template <class Record>
std::string ToJson(const Record& record);
template <class Record>
std::shared_ptr<Record> FromJson(std::string_view json);

// A copy that shares nothing with the original.
template <class Record>
std::shared_ptr<Record> DeepCopy(const Record& record) {
  return FromJson<Record>(ToJson(record));
}

}  // namespace Match3Editor
