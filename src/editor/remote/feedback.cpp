/*
 * Logs and toasts errors, and ties the waiting overlay to an object's lifetime.
 */
#include "editor/remote/feedback.h"

#include "platform/base/log.h"

namespace Match3Editor {

void ReportError(std::string_view text) {
  Engine::Log::Error(text);
  ErrorToast(text);
}

WaitingHold::WaitingHold() : host_(EditorHost::Current()) { EditorHost::Current()->SetWaiting(true); }

WaitingHold::~WaitingHold() {
  // An exception must not leave the destructor; a host already gone is skipped.
  if (const auto host = host_.lock()) Engine::CatchAndLog([&] { host->SetWaiting(false); });
}

}  // namespace Match3Editor
