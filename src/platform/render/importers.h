// How this library's assets are made from content files. docs/content.md describes the formats.
#pragma once

#include <memory>

#include "platform/reflect/convert.h"
#include "platform/scene/asset.h"

namespace Engine {

std::shared_ptr<Asset> DecodeTexture(std::string_view bytes);
std::shared_ptr<Asset> ImportTexture(ImportedFile& file);
std::shared_ptr<Asset> ImportSprite(ImportedFile& file);
std::shared_ptr<Asset> ImportAtlas(ImportedFile& file);
std::shared_ptr<Asset> ImportShader(ImportedFile& file);
std::shared_ptr<Asset> ImportMaterial(ImportedFile& file);

// For a file that simply lists the asset's described fields.
template <class T>
std::shared_ptr<Asset> ImportDescribed(ImportedFile& file) {
  const auto asset = std::make_shared<T>();
  file.ReadJsonInto(ToValue(asset));
  return asset;
}

}  // namespace Engine
