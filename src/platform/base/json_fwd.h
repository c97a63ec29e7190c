// The name of the JSON type, for headers. Sources that look inside a document include json.h.
#pragma once

#include <nlohmann/json_fwd.hpp>

namespace Engine {

using Json = nlohmann::ordered_json;

}  // namespace Engine
