/*
 * Reads a shader's text line by line into a Shader: first the header, then the GLSL of its
 * sections. ReadLine sends each line either to ReadHeader or, once a section has begun, unchanged
 * into that section's source. When all lines are read, Parse checks that the required parts are
 * there and searches the GLSL for the inputs it uses. Any fault throws a FormatError that carries
 * the current line number.
 */
#include <algorithm>
#include <optional>
#include <span>
#include <utility>

#include "platform/base/errors.h"
#include "platform/base/format.h"
#include "platform/base/numbers.h"
#include "platform/base/text.h"
#include "platform/render/shader.h"

namespace Engine {
namespace {

template <class T>
using Keyword = std::pair<std::string_view, T>;

constexpr Keyword<BlendMode> kBlendModes[] = {
    {"opaque", BlendMode::Opaque},     {"alpha", BlendMode::Alpha},       {"premultiplied", BlendMode::Premultiplied},
    {"additive", BlendMode::Additive}, {"multiply", BlendMode::Multiply}, {"screen", BlendMode::Screen}};
constexpr Keyword<DepthMode> kDepthModes[] = {
    {"off", DepthMode::Off}, {"test", DepthMode::Test}, {"write", DepthMode::Write}};
constexpr Keyword<PropertyType> kPropertyTypes[] = {{"float", PropertyType::Float},
                                                    {"vector", PropertyType::Vector},
                                                    {"color", PropertyType::Color},
                                                    {"texture", PropertyType::Texture}};

// A plain text search: "_uv1" is also found in a longer name or in a GLSL comment. Such a hit
// merely makes the shader claim more than it needs.
bool Mentions(std::string_view source, std::initializer_list<std::string_view> names) {
  return std::ranges::any_of(names, [source](std::string_view name) { return source.find(name) != source.npos; });
}

// True unless every use of the first UV channel picks only its x and y.
bool ReadsWideUv0(std::string_view source) {
  constexpr std::string_view kName = "_uv0";
  for (size_t at = source.find(kName); at != source.npos; at = source.find(kName, at + 1)) {
    std::string_view after = source.substr(at + kName.size());
    // Without a swizzle the whole vector is used, as in texture(_MainTex, v_uv0).
    if (!after.starts_with('.')) return true;
    // Cuts out the swizzle's letters: ".xy)" leaves "xy", which is narrow, while ".xyz" fails the
    // next test because of its z. At the end of the source the count is huge and substr stops at
    // the end.
    after = after.substr(1, after.find_first_not_of("xyzwrgbastpq", 1) - 1);
    if (after.find_first_not_of("xyrgst") != after.npos) return true;
  }
  return false;
}

}  // namespace

// Fills one Shader, whose private fields it may write as a friend. Use a new parser for each text,
// since the section and the line number carry over.
class ShaderParser {
 public:
  ShaderParser(Shader& shader, std::string_view file) : shader_(shader) {
    shader_.file_ = file;
    // These come first, so a header that declares _MainTex or _Color again is refused as a
    // duplicate.
    shader_.properties_ = {{PropertyId::MainTexture(), PropertyType::Texture, {}},
                           {PropertyId::MainColor(), PropertyType::Color, {1, 1, 1, 1}}};
  }

  void Parse(std::string_view text) {
    for (const std::string& line : Text::Split(Text::WithoutByteOrderMark(text), "\n")) {
      // Counted before the line is read, so errors number lines from 1. The checks after the loop
      // report the last line.
      ++line_;
      ReadLine(line);
    }
    if (shader_.Name().empty()) Fail("the line 'shader NAME' is missing");
    // The 'fragment' line itself adds a #line directive, so this tells whether the section was
    // opened, not whether it holds code. The vertex section may be absent.
    if (shader_.fragment_source_.empty()) Fail("the section 'fragment' is missing");
    const std::string source = shader_.vertex_source_ + shader_.fragment_source_;
    shader_.reads_full_vertex_ =
        Mentions(source, {"_uv1", "_uv2", "_uv3", "_normal", "_tangent"}) || ReadsWideUv0(source);
    shader_.reads_object_space_ = Mentions(source, {"a_position", "u_object_to_world"});
  }

 private:
  using Words = std::span<const std::string>;

  [[noreturn]] void Fail(std::string_view problem) const { throw FormatError(Format("line {0}: {1}", line_, problem)); }

  void ReadLine(std::string_view line) {
    // Comments are cut only for finding words. Splitting at "\r" as well lets files with Windows
    // line ends through.
    const auto words = Text::SplitAny(Text::SplitOnce(line, "//").first, " \t\r", Text::Empties::Drop);
    if (words.size() == 1 && (words[0] == "vertex" || words[0] == "fragment")) {
      // A section opened a second time continues its earlier source.
      section_ = words[0] == "vertex" ? &shader_.vertex_source_ : &shader_.fragment_source_;
      // So that the driver's complaints carry the file's own line numbers.
      *section_ += "#line " + std::to_string(line_ + 1) + "\n";
    } else if (section_) {
      // Blank lines and comments go in too, otherwise the line numbers after them would slip.
      section_->append(line).append("\n");
    } else if (!words.empty()) {
      ReadHeader(words);
    }
  }

  void ReadHeader(Words words) {
    if (words.size() < 2) Fail(Format("'{0}' needs a value", words[0]));
    if (words[0] == "shader") {
      // A name may contain spaces, though each run of blanks becomes a single one.
      shader_.SetName(Text::Join(" ", words.subspan(1)));
    } else if (words[0] == "blend") {
      shader_.blend_ = Choose<BlendMode>(kBlendModes, words[1]);
    } else if (words[0] == "depth") {
      shader_.depth_ = Choose<DepthMode>(kDepthModes, words[1]);
    } else {
      // Any other first word must be a property type, so a misspelt keyword ends as an unknown
      // word in Choose.
      ReadProperty(Choose<PropertyType>(kPropertyTypes, words[0]), words[1], words.subspan(2));
    }
  }

  void ReadProperty(PropertyType type, std::string_view name, Words numbers) {
    const size_t expected = type == PropertyType::Texture ? 0 : type == PropertyType::Float ? 1 : 4;
    // The numbers may be left out, which means zeros. This check must come before the loop, which
    // would otherwise write past the four values.
    if (!numbers.empty() && numbers.size() != expected) Fail(Format("'{0}' takes {1} numbers", name, expected));
    if (shader_.FindProperty(name)) Fail(Format("the property '{0}' exists already", name));
    float values[4] = {};
    for (float* value = values; std::string_view number : numbers) {
      const std::optional<float> parsed = TryParse<float>(number);
      if (!parsed) Fail(Format("'{0}' is not a number", number));
      *value++ = *parsed;
    }
    // "float _Amount 1" is stored as {1, 0, 0, 0}.
    shader_.properties_.push_back({name, type, {values[0], values[1], values[2], values[3]}});
  }

  // Callers spell out T, because it cannot be deduced from an array passed as a span.
  template <class T>
  T Choose(std::span<const Keyword<T>> keywords, std::string_view word) const {
    const auto found = std::ranges::find(keywords, word, &Keyword<T>::first);
    if (found == keywords.end()) Fail(Format("unknown word '{0}'", word));
    return found->second;
  }

  Shader& shader_;
  // Null while the header is read, then one of the shader's two sources. It never returns to null,
  // so properties must stand before the first section.
  std::string* section_ = nullptr;
  int32_t line_ = 0;
};

std::shared_ptr<Shader> Shader::Parse(std::string_view text, std::string_view file) {
  auto shader = std::make_shared<Shader>();
  // A fault throws out of here, so the caller gets a fully parsed shader or none.
  ShaderParser(*shader, file).Parse(text);
  return shader;
}

}  // namespace Engine
