/*
 * Gives shader property names their numbers and finds shaders by name. A PropertyId is an index
 * into one process-wide list that only grows, so equal names compare as equal integers. Find asks
 * the built-in shaders first, then the running revision, then the application's library.
 */
#include "platform/render/shader.h"

#include <algorithm>
#include <deque>
#include <unordered_map>

#include "platform/base/errors.h"
#include "platform/base/format.h"
#include "platform/render/built_in_shaders.h"
#include "platform/render/gl/gl_program.h"
#include "platform/scene/content.h"
#include "platform/scene/world.h"

namespace Engine {
namespace {

struct PropertyNames {
  // A deque never moves its strings, so the map can point at them.
  std::deque<std::string> names{"_MainTex", "_Color"};
  // Numbers 0 and 1 are fixed, as PropertyId::MainTexture() and MainColor() use them unchecked.
  // The member names must be declared first, because this initializer reads it.
  std::unordered_map<std::string_view, int32_t> numbers{{names[0], 0}, {names[1], 1}};
};

PropertyNames& Names() {
  // Made on first use, so that a static PropertyId in another file can be built during start-up.
  static PropertyNames names;
  return names;
}

struct Revision {
  std::function<std::shared_ptr<Shader>(const std::string& location)> find;
};

std::string LocationOf(std::string_view shader) { return Format("shaders/{0}", shader); }

}  // namespace

PropertyId::PropertyId(std::string_view name) {
  auto& [names, numbers] = Names();
  if (const auto found = numbers.find(name); found != numbers.end()) {
    number_ = found->second;
    return;
  }
  number_ = static_cast<int32_t>(names.size());
  // The key views the string just stored and not the caller's, which may be gone soon after.
  numbers.emplace(names.emplace_back(name), number_);
}

PropertyId PropertyId::FromNumber(int32_t number) {
  // The cast turns a negative number into a huge one, so one comparison refuses both ends.
  if (static_cast<uint32_t>(number) >= Names().names.size()) {
    throw ArgumentError(Format("No shader property has the id {0}", number));
  }
  return PropertyId(number, {});
}

const std::string& PropertyId::Name() const { return Names().names[number_]; }

std::shared_ptr<Shader> Shader::Find(std::string_view name) {
  const auto& find = World::Get<Revision>().find;
  auto shader = find && !BuiltInShader(name) ? find(LocationOf(name)) : nullptr;
  return shader ? shader : FindIn(Resources::Library(), name);
}

void Shader::SetRevision(std::function<std::shared_ptr<Shader>(const std::string& location)> revision) {
  // An empty function switches the revision off, as Find tests it before calling.
  World::Get<Revision>().find = std::move(revision);
}

std::shared_ptr<Shader> Shader::FindIn(ContentLibrary& content, std::string_view name) {
  if (auto shader = BuiltInShader(name)) return shader;
  return content.TryLoad<Shader>(LocationOf(name));
}

const Shader::Property* Shader::FindProperty(PropertyId id) const {
  // The pointer leads into properties_ and holds only until that vector grows, as it does during
  // parsing.
  const auto found = std::ranges::find(properties_, id, &Property::id);
  return found == properties_.end() ? nullptr : &*found;
}

void ShaderVariantCollection::WarmUp() const {
  if (!GlContext::Exists()) return;
  for (const auto& shader : Shaders) {
    if (shader) GlProgram::TryCompile(*shader, false);
  }
}

}  // namespace Engine
