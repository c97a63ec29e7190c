// Levels of an outside game, which the studio's static file server ("hosts.static") has in the editor's JSON form.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "platform/base/delegate.h"
#include "platform/scene/task.h"

namespace Match3Editor {

namespace ViewOperations {

// One import into the open level, which stays as it was unless the result is Success.
class ImportForeignLevelOperation : public std::enable_shared_from_this<ImportForeignLevelOperation> {
 public:
  enum class EResult { None, Success, Failure, Abolish, Running };
  // Asks for a whole number, given a title and a default text. Nothing when the designer cancels.
  using Prompt = Engine::Delegate<Engine::Task<std::optional<std::string>>(std::string, std::string)>;

  // Asks for the level's number and imports it.
  Engine::Task<> Invoke(Prompt prompt);
  Engine::Task<> Import(std::string import_id);

  EResult Result() const { return result_; }
  bool IsSuccess() const { return result_ == EResult::Success; }
  bool IsFailure() const { return result_ == EResult::Failure; }
  bool IsAbolish() const { return result_ == EResult::Abolish; }
  bool IsRunning() const { return result_ == EResult::Running; }
  // As it was typed, or the number that was drawn for "0".
  const std::string& ImportId() const { return import_id_; }
  // What was downloaded.
  const std::string& Json() const { return json_; }
  const std::string& Error() const { return error_; }

 private:
  EResult result_ = EResult::None;
  std::string import_id_;
  std::string json_;
  std::string error_;
};

}  // namespace ViewOperations

// The managers' tools for many levels. Each takes the numbers from `c` up to, but not, `e`. Their folders lie beside
// the working directory.

// Downloads into "../quillet_levels". A failure is toasted, and the run goes on.
Engine::Task<> PullForeignStep(int32_t c, int32_t e);
// Turns the JSON files of "../ql2m3/m3" into level files there. A missing or damaged one is an error.
void ConvForeignToPrepare(int32_t c, int32_t e);
// Copies those over the editor's levels, adding kForeignIdOffset, and marks them as changed here. Nothing is copied
// unless all of them are there.
void ConvForeignToEditor(int32_t c, int32_t e);

inline constexpr int32_t kForeignIdOffset = 2000;

}  // namespace Match3Editor
