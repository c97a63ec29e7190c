// Describes the timeline's nodes, systems and scopes to scripts.
#pragma once

namespace Engine {
class TypeRegistry;
}

namespace Timeline {

void RegisterTimelineTypes(Engine::TypeRegistry& types);

}  // namespace Timeline
