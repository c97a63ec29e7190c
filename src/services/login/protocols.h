// The exchange with the game server: one POST of a Request envelope, which names the route, answered by a Response.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "platform/base/bytes.h"
#include "platform/base/delegate.h"

namespace Supports {

// The reply's envelope.
struct M3AheadResp {
  // Replaces every member. Raises FormatError for bytes that are no Response, and then changes nothing.
  void Read(std::string_view bin);

  bool Success = false;
  int16_t Code = 0;
  std::optional<std::string> Msg;
  std::optional<Engine::Bytes> Data;
  std::optional<std::string> Parser;
  uint64_t Ts = 0;
  std::optional<std::string> ReqParser;
};

class Protocols {
 public:
  // The code is 0, the server's own, the transport's or the HTTP status, or -1 for an empty or unreadable reply. The
  // reply is null unless one was read, and is valid during the call only.
  using Callback = Engine::Action<int32_t, const M3AheadResp*>;

  // An empty player id, session key or session is left out.
  static Engine::Bytes NewRequest(std::string_view query, std::string_view qvid, std::string_view qvss,
                                  std::string_view session, const std::optional<Engine::Bytes>& data, bool force);
  static Engine::Bytes NewLoginTolvane(std::string_view qvid, std::string_view qvss, std::string_view device_id);
  static Engine::Bytes NewFetchRtmToken(std::string_view uid, std::string_view session, bool force);

  // Calls back exactly once, unless `callback` is empty. Only silence times out.
  static void SendRequest(const Engine::Bytes& pack, Callback callback);
};

}  // namespace Supports
