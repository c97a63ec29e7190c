// The shaders that exist without any content.
#pragma once

#include <memory>
#include <string_view>

namespace Engine {

class Shader;

inline constexpr std::string_view kSpriteShader = "Sprites/Default";
inline constexpr std::string_view kPremultipliedShader = "Sprites/Premultiplied";
inline constexpr std::string_view kErrorShader = "Hidden/Error";

// Null when there is none of this name.
std::shared_ptr<Shader> BuiltInShader(std::string_view name);

}  // namespace Engine
