/*
 * Indexes the sprites of one sheet by name, makes a material with the sheet's texture, and shares
 * the result through a table of weak references held by the World. Sharing happens only through
 * GetSharedObject, as the constructor builds a new index each time. QueryByName rests on the
 * lookup that gives null and turns that null into an error.
 */
#include "ui/emoji/emoji_search.h"

#include "platform/base/errors.h"
#include "platform/base/format.h"
#include "platform/scene/world.h"

namespace LumoKit::UI::Emoji {
namespace {

using namespace Engine;

// A search keeps its sheet alive, so the key of a live entry names no other sheet.
struct SharedTable : std::unordered_map<const SpriteSheet*, std::weak_ptr<EmojiSearch>> {};

}  // namespace

EmojiSearch::EmojiSearch(std::shared_ptr<Engine::SpriteSheet> sheet) : sheet_(std::move(sheet)) {
  for (const SpriteCharacter& character : Deref(sheet_, "the sprite sheet").Characters()) {
    loopUpTable.try_emplace(character.Name, &character);
  }
  if (const auto shader = Shader::Find("UI/EmojiText")) {
    material_ = std::make_shared<Engine::Material>(shader);
    material_->SetTexture("_EmojiTex", sheet_->Texture());
  }
}

std::shared_ptr<EmojiSearch> EmojiSearch::GetSharedObject(const std::shared_ptr<Engine::SpriteSheet>& sheet) {
  if (!sheet) return nullptr;
  SharedTable& table = World::Get<SharedTable>();
  // Dead entries must go before the lookup: a new sheet may lie at the address of a freed one, and
  // would then find the old key and get null from lock().
  std::erase_if(table, [](const auto& entry) { return entry.second.expired(); });
  if (const auto known = table.find(sheet.get()); known != table.end()) return known->second.lock();
  const auto search = std::make_shared<EmojiSearch>(sheet);
  table.emplace(sheet.get(), search);
  return search;
}

const SpriteCharacter* EmojiSearch::TryGetSpriteCharacter(std::string_view name) const {
  const auto found = loopUpTable.find(name);
  return found == loopUpTable.end() ? nullptr : found->second;
}

const SpriteCharacter& EmojiSearch::QueryByName(std::string_view name) const {
  const SpriteCharacter* found = TryGetSpriteCharacter(name);
  if (!found) throw MissingKeyError(Format("the sheet '{0}' has no sprite '{1}'", sheet_->Name(), name));
  return *found;
}

}  // namespace LumoKit::UI::Emoji
