// Describes the farm map's classes to scripts and scene files.
#pragma once

namespace Engine {
class TypeRegistry;
}

namespace Match3::Mainland {

void RegisterFarmTypes(Engine::TypeRegistry& types);

}  // namespace Match3::Mainland
