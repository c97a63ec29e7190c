// How work that leaves the editor shows itself to the designer.
#pragma once

#include <memory>
#include <string_view>

#include "editor/model/editor_host.h"
#include "platform/scene/task.h"

namespace Match3Editor {

inline void Toast(std::string_view text, float seconds = kToastSeconds) {
  EditorHost::Current()->ShowToast(text, seconds);
}

inline void ErrorToast(std::string_view text) { EditorHost::Current()->ShowError(text, kToastSeconds); }

// An error toast, and the same as an error line in the log.
void ReportError(std::string_view text);

// Keeps the waiting overlay up while it lives, so that neither an error nor a dropped task leaves the editor covered.
class [[nodiscard]] WaitingHold {
 public:
  WaitingHold();
  WaitingHold(const WaitingHold&) = delete;
  WaitingHold& operator=(const WaitingHold&) = delete;
  ~WaitingHold();

 private:
  std::weak_ptr<EditorHost> host_;
};

// The overlay is gone again by the time that the waiter resumes.
template <class T>
Engine::Task<T> WhileWaiting(Engine::Task<T> work) {
  const WaitingHold hold;
  co_return co_await std::move(work);
}

}  // namespace Match3Editor
