/*
 * Derives a request's priority and loading text from its reason, and folds a later request into a
 * waiting one. Create and both getters read the same table in DefaultsOf, so the values for one
 * reason stay together.
 */
#include "app/soft_restart/soft_restart_request.h"

#include "platform/scene/time.h"

namespace Match3 {
namespace {

struct Defaults {
  int32_t priority;
  const char* loading_text;
};

// Developer and Debug share 100, so by default they merge with each other. A reason outside the
// listed cases gets 0 and loses to each listed one.
Defaults DefaultsOf(SoftRestartReason reason) {
  switch (reason) {
    case SoftRestartReason::BugFix: return {200, "正在修复游戏状态"};
    case SoftRestartReason::SwitchAccount: return {300, "正在切换账号"};
    case SoftRestartReason::ApplyHotfix: return {400, "正在应用更新"};
    case SoftRestartReason::HotUpdateForceRestart: return {450, "正在更新游戏"};
    case SoftRestartReason::Developer:
    case SoftRestartReason::Debug: return {100, "正在重启 Lua"};
    default: return {0, "正在重启"};
  }
}

}  // namespace

int32_t SoftRestartRequest::GetDefaultPriority(SoftRestartReason reason) { return DefaultsOf(reason).priority; }

std::string SoftRestartRequest::GetDefaultLoadingText(SoftRestartReason reason) {
  return DefaultsOf(reason).loading_text;
}

SoftRestartRequest SoftRestartRequest::Create(SoftRestartReason reason, std::string requested_from) {
  return {.Reason = reason,
          .Priority = GetDefaultPriority(reason),
          .RequestedFrom = std::move(requested_from),
          .LoadingText = GetDefaultLoadingText(reason),
          .RequestRealtime = Engine::Time::RealtimeSinceStartup()};
}

void SoftRestartRequest::MergeFrom(const SoftRestartRequest& other) {
  // Starts from the newer request and puts back the older time, so the request keeps the moment of
  // the first wish.
  SoftRestartRequest merged = other;
  merged.RequestRealtime = RequestRealtime;
  if (merged.LoadingText.empty()) merged.LoadingText = LoadingText;
  *this = std::move(merged);
}

}  // namespace Match3
