// Describes the scripts' helpers and the small scene components.
#pragma once

namespace Engine {
class TypeRegistry;
}

namespace ScriptApi {

void RegisterScriptApiTypes(Engine::TypeRegistry& types);

// Its parts.
void RegisterSetterTypes(Engine::TypeRegistry& types);
void RegisterAnalyticsTypes(Engine::TypeRegistry& types);
void RegisterAgentTypes(Engine::TypeRegistry& types);
void RegisterProxyTypes(Engine::TypeRegistry& types);
void RegisterComponentTypes(Engine::TypeRegistry& types);

}  // namespace ScriptApi
