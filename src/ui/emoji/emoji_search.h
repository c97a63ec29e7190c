// Finds the sprites of an emoji sheet by name or by code point. All texts that use a sheet share one search, and with
// it one material, so they are drawn together.
#pragma once

#include <memory>
#include <string_view>
#include <unordered_map>

#include "platform/render/material.h"
#include "platform/ui/text/sprite_sheet.h"

namespace LumoKit::UI::Emoji {

class EmojiSearch {
 public:
  explicit EmojiSearch(std::shared_ptr<Engine::SpriteSheet> sheet);
  // Null for no sheet. It lives as long as somebody holds it, so that an unused sheet can be unloaded.
  static std::shared_ptr<EmojiSearch> GetSharedObject(const std::shared_ptr<Engine::SpriteSheet>& sheet);

  const std::shared_ptr<Engine::SpriteSheet>& SpriteSheet() const { return sheet_; }
  // Null when there is none; the first of a name wins.
  const Engine::SpriteCharacter* TryGetSpriteCharacter(std::string_view name) const;
  const Engine::SpriteCharacter* TryGetSpriteCharacter(int32_t unicode) const { return sheet_->FindByUnicode(unicode); }
  // A missing name is a MissingKeyError.
  const Engine::SpriteCharacter& QueryByName(std::string_view name) const;

  // The shader "UI/EmojiText" with this sheet; null when the content lacks that shader.
  const std::shared_ptr<Engine::Material>& Material() const { return material_; }

 private:
  std::shared_ptr<Engine::SpriteSheet> sheet_;
  std::unordered_map<std::string_view, const Engine::SpriteCharacter*> loopUpTable;  // Points into the sheet.
  std::shared_ptr<Engine::Material> material_;
};

}  // namespace LumoKit::UI::Emoji
