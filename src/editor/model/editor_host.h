// What the layers without windows ask of the editor's shell, which installs itself here while it lives.
#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

namespace Match3Editor {

inline constexpr float kToastSeconds = 3;

// This base stands in while there is no shell: it writes messages to the log, and has no windows.
class EditorHost {
 public:
  virtual ~EditorHost() = default;

  static std::shared_ptr<EditorHost> Current();
  // Null removes the installed one.
  static void Install(std::shared_ptr<EditorHost> host);

  virtual void ShowToast(std::string_view text, float seconds);
  virtual void ShowError(std::string_view text, float seconds);
  // By its class's name, such as "AuthView".
  virtual void ShowWindow(std::string_view /*name*/) {}
  // Takes a hold on the waiting overlay, or gives one back.
  virtual void SetWaiting(bool /*waiting*/) {}
  // Shown on the overlay until it next goes.
  virtual void SetWaitingText(std::string_view /*text*/) {}
  // Hands the saved level to the scripts.
  virtual void TestLevel(int32_t level_id);
};

}  // namespace Match3Editor
