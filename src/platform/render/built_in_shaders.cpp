/*
 * Makes the built-in shaders on request. A table gives each one a name, header lines and a
 * fragment body; BuiltInShader joins them into shader source, has it parsed and keeps the result,
 * so later requests for the name share one Shader.
 */
#include "platform/render/built_in_shaders.h"

#include <array>
#include <string>

#include "platform/render/shader.h"

namespace Engine {
namespace {

constexpr std::string_view kTinted = "o_color = texture(_MainTex, v_uv0.xy) * v_color * _Color;";
// The tinted colour is scaled by its own alpha: a red of 0.8 at alpha 0.5 comes out as 0.4, and at
// alpha 0 the colour is black.
constexpr std::string_view kTintedByAlpha =
    "o_color = texture(_MainTex, v_uv0.xy) * v_color * _Color; o_color.rgb *= o_color.a;";

// The header holds settings, one to a line, and the body holds the statements that go inside main.
struct Source {
  std::string_view name;
  std::string_view header;
  std::string_view body;
};

constexpr Source kSources[] = {
    {kSpriteShader, "blend alpha", kTinted},
    {"Sprites/Additive", "blend additive", kTinted},
    {"Sprites/Multiply", "blend multiply", kTintedByAlpha},
    {"Sprites/Screen", "blend screen", kTintedByAlpha},
    // For a texture whose colours already carry its alpha, such as a camera's target.
    {kPremultipliedShader, "blend premultiplied",
     "vec4 tint = v_color * _Color; o_color = texture(_MainTex, v_uv0.xy) * vec4(tint.rgb * tint.a, tint.a);"},
    {"Unlit/Transparent", "blend alpha\ndepth test", kTinted},
    {"Unlit/Texture", "blend opaque\ndepth write",
     "o_color = vec4((texture(_MainTex, v_uv0.xy) * v_color * _Color).rgb, 1.0);"},
    {kErrorShader, "blend opaque", "o_color = vec4(1.0, 0.0, 1.0, 1.0);"},
};

}  // namespace

std::shared_ptr<Shader> BuiltInShader(std::string_view name) {
  // Slot i belongs to kSources[i], and the size follows the table, so a new entry needs no change
  // here.
  static std::array<std::shared_ptr<Shader>, std::size(kSources)> parsed;
  for (size_t i = 0; i < parsed.size(); ++i) {
    const Source& source = kSources[i];
    if (source.name != name) continue;
    if (!parsed[i]) {
      std::string text = "shader ";
      text.append(name).append("\n").append(source.header);
      text.append("\nfragment\nvoid main() { ").append(source.body).append(" }\n");
      // The slot is filled only after Parse returns, so if it throws, the next request tries
      // again.
      parsed[i] = Shader::Parse(text, name);
    }
    return parsed[i];
  }
  return nullptr;
}

}  // namespace Engine
