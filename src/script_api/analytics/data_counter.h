// Builds the JSON text of analytics events: pair by pair into one reused buffer, or from a script's table at once.
//
//   DataCounter.NewEvent("level_end"):AddInteger("level", 12):AddBoolean("win", true):FinishAndEmit()
//
// Scripts may pass an index of OptimizeLuaGC for any name or key. Main thread only.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "platform/reflect/table.h"

namespace Match3 {

// It lives in a shared_ptr.
class DataCounter : public std::enable_shared_from_this<DataCounter> {
 public:
  DataCounter();
  // The builder that NewEvent gives.
  static DataCounter& Inst();

  // Discards whatever the builder held.
  static DataCounter& NewEvent(std::string_view name);
  DataCounter& AddBoolean(std::string_view key, bool value);
  DataCounter& AddInteger(std::string_view key, int32_t value);
  // Rounded to two places.
  DataCounter& AddFloat(std::string_view key, float value);
  DataCounter& AddDouble(std::string_view key, double value);
  DataCounter& AddString(std::string_view key, std::optional<std::string_view> value);
  DataCounter& AddStringIndex(std::string_view key, int32_t value_index);
  // The text goes in as it is, and must be JSON.
  DataCounter& AddCustom(std::string_view key, std::string_view json);
  // Adds the closing brace.
  DataCounter& SetFinish();

  // These two take the text as it stands.
  const std::string& GetResult() const { return text_; }
  void Emit() const;

  void FinishAndEmit() { SetFinish().Emit(); }
  // Sends the text as user properties.
  void FinishAndUpdateUser();
  // Parks the event until EmitSnapshot, which sends it once.
  int32_t FinishAndGetResultId();
  static void EmitSnapshot(int32_t id);

  // See event_json.h. A failure is an error line, and nothing is sent.
  static void SendEvent(std::string_view name, const std::shared_ptr<Engine::Table>& parameters);
  static void SendEventStreamed(std::string_view name, const std::shared_ptr<Engine::Table>& parameters);

 private:
  std::string& BeginPair(std::string_view key);

  std::string event_name_;
  std::string text_;
};

}  // namespace Match3
