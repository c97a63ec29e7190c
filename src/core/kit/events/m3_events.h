// The event names that the host and the scripts share. Each constant holds its own name.
#pragma once

// The single list of names: LUMO_M3_EVENTS applies the macro it is given to each entry. A new
// event needs just one more X(...) line here. Every line but the last must end in a backslash, or
// the macro stops there and the remaining entries become stray code.
#define LUMO_M3_EVENTS(X)        \
  X(M3_KQInitOk)                 \
  X(M3_KQInitErr)                \
  X(M3_KQLoginOk)                \
  X(M3_KQLoginErr)               \
  X(M3_KQLogout)                 \
  X(M3_KQBindOrLoginOk)          \
  X(M3_KQBindOrLoginErr)         \
  X(M3_GameLoginOk)              \
  X(M3_GameLoginErr)             \
  X(M3_GameLogout)               \
  X(M3_RtmTokenOk)               \
  X(M3_RtmTokenErr)              \
  X(M3_RtmLoginOk)               \
  X(M3_RtmLoginErr)              \
  X(M3_RtmClose)                 \
  X(M3_RtmShutdown)              \
  X(M3_KQHelpshiftUnreadOk)      \
  X(M3_KQHelpshiftUnreadErr)     \
  X(M3_KQSmartHelpUnreadOk)      \
  X(M3_KQSmartHelpUnreadErr)     \
  X(M3_RtmSendGroupChat)         \
  X(M3_RtmSendGroupMessage)      \
  X(M3_RtmSendMessage)           \
  X(M3_RtmFetchGroupChats)       \
  X(M3_RtmFetchGroupUnread)      \
  X(M3_RtmFetchGroupOnlineCount) \
  X(M3_RtmSessionClosed)         \
  X(M3_RtmReloginWillStart)      \
  X(M3_RtmReloginCompleted)      \
  X(M3_RtmKickout)               \
  X(M3_RtmKickoutRoom)           \
  X(M3_RtmPushCmd)               \
  X(M3_RtmPushChat)              \
  X(M3_RtmPushMessage)           \
  X(M3_RtmPushGroupCmd)          \
  X(M3_RtmPushGroupChat)         \
  X(M3_RtmPushGroupMessage)

namespace Supports::M3Events {

// The # turns the entry into text, so X(M3_KQLogout) yields a constant M3_KQLogout with the value
// "M3_KQLogout". Renaming an entry therefore also changes the string that is sent, and a handler
// registered under the old text no longer hears the event.
#define LUMO_DECLARE_EVENT(name) inline constexpr const char* name = #name;
LUMO_M3_EVENTS(LUMO_DECLARE_EVENT)
#undef LUMO_DECLARE_EVENT

}  // namespace Supports::M3Events
