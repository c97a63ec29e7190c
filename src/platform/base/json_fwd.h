// The name of the JSON type, for headers. Sources that look inside a document include json.h.
#pragma once

#include <nlohmann/json_fwd.hpp>

namespace Engine {

template <class Name, class Value, class...>
class JsonMembers;

using Json = nlohmann::basic_json<JsonMembers>;

}  // namespace Engine
