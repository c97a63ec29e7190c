// Replies that several services give.
#pragma once

#include <string_view>

#include "platform/base/json_fwd.h"
#include "tools/servers/host.h"

namespace Servers {

Reply JsonReply(const Engine::Json& document, int32_t status = 200);
Reply Redirect(std::string_view location);
// The file at `relative` below `folder`, or the one range of it that the request asks for. 404 when it is missing or
// outside the folder.
Reply FileReply(const Request& request, std::string_view folder, std::string_view relative);

}  // namespace Servers
