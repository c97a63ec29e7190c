// Describes the farm map's classes to scripts and scene files.
#pragma once

namespace Engine {
class TypeRegistry;
}

namespace Match3::Mainland {

void RegisterFarmTypes(Engine::TypeRegistry& types);

// Its parts, one for each folder.
void RegisterStepTypes(Engine::TypeRegistry& types);
void RegisterMaterialTypes(Engine::TypeRegistry& types);
void RegisterMapTypes(Engine::TypeRegistry& types);
void RegisterFarmerTypes(Engine::TypeRegistry& types);
void RegisterCostumeTypes(Engine::TypeRegistry& types);
void RegisterToolTypes(Engine::TypeRegistry& types);

}  // namespace Match3::Mainland
