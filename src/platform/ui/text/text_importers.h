// The content files of text; docs/ui.md gives their formats.
#pragma once

#include "platform/scene/asset.h"

namespace Engine {

inline constexpr std::string_view kSpriteSheetExtension = ".sheet.json";

std::shared_ptr<Asset> ImportFont(ImportedFile& file);
std::shared_ptr<Asset> ImportSpriteSheet(ImportedFile& file);

}  // namespace Engine
