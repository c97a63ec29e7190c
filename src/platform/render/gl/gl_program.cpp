/*
 * Assembles GLSL text around a shader's own code, links it and looks up its uniforms. Of ties the
 * programs to the shader and the present context, and starts afresh once the context has changed.
 * Compile links a variant, with or without masking, when it is first asked for; TryCompile does
 * the same but turns a fault into a log entry and null.
 */
#include "platform/render/gl/gl_program.h"

#include <algorithm>

#include "platform/base/errors.h"
#include "platform/base/format.h"
#include "platform/base/log.h"

namespace Engine {
namespace {

// The version line must open the source, so this text goes first and has no line break before it.
// Fragment shaders have no default precision for floats, hence the second line.
constexpr std::string_view kCommon = R"(#version 300 es
precision highp float;
uniform mat4 u_world_to_clip;
uniform mat4 u_object_to_world;
uniform float u_time;
)";

// The locations are those of GlPainter's vertex arrays.
constexpr std::string_view kVertexInputs = R"(
layout(location = 0) in vec3 a_position;
layout(location = 1) in vec4 a_color;
layout(location = 2) in vec4 a_uv0;
layout(location = 3) in vec4 a_uv1;
layout(location = 4) in vec4 a_uv2;
layout(location = 5) in vec4 a_uv3;
layout(location = 6) in vec3 a_normal;
layout(location = 7) in vec4 a_tangent;
out vec3 v_position, v_normal;
out vec4 v_color, v_uv0, v_uv1, v_uv2, v_uv3, v_tangent;
void PassThrough() {
  vec4 world = u_object_to_world * vec4(a_position, 1.0);
  gl_Position = u_world_to_clip * world;
  v_position = world.xyz;
  v_color = a_color;
  v_uv0 = a_uv0;
  v_uv1 = a_uv1;
  v_uv2 = a_uv2;
  v_uv3 = a_uv3;
  v_normal = a_normal;
  v_tangent = a_tangent;
}
)";

constexpr std::string_view kDefaultVertex = "void main() { PassThrough(); }\n";

constexpr std::string_view kFragmentInputs = R"(
in vec3 v_position, v_normal;
in vec4 v_color, v_uv0, v_uv1, v_uv2, v_uv3, v_tangent;
out vec4 o_color;
)";

// The shader's main has been renamed by a macro, which is undone here so that this one keeps its
// name. The cutoff is compared with the alpha before fading. With a softness of 10, a point 4
// inside an edge gets 0.4, and one outside gets 0; an axis with no softness gets 1. The two axes
// are multiplied.
constexpr std::string_view kMaskingMain = R"(
#undef main
uniform float u_alpha_cutoff;
uniform vec4 u_clip_rect;
uniform vec2 u_clip_softness;
void main() {
  UnmaskedMain();
  if (o_color.a < u_alpha_cutoff) discard;
  vec2 inside = min(v_position.xy - u_clip_rect.xy, u_clip_rect.zw - v_position.xy);
  vec2 ramp = clamp(inside / max(u_clip_softness, 1e-6), 0.0, 1.0);
  vec2 fade = mix(vec2(1.0), ramp, greaterThan(u_clip_softness, vec2(0.0)));
  o_color.FADED *= fade.x * fade.y;
}
)";

// Both stages get the same declarations, as linking fails if a uniform's type differs between
// them. Property names are pasted in unchanged and so must be valid GLSL identifiers. Types other
// than Float and Texture become vec4, to match BindProperties.
std::string Declarations(const Shader& shader) {
  std::string text(kCommon);
  for (const Shader::Property& property : shader.Properties()) {
    text += property.type == PropertyType::Float     ? "uniform float "
            : property.type == PropertyType::Texture ? "uniform sampler2D "
                                                     : "uniform vec4 ";
    text += property.id.Name() + ";\n";
  }
  return text;
}

// Serves shaders and programs alike, since both driver functions have the same signature. A log
// beyond 2047 characters is cut off.
std::string InfoLog(GLuint object, decltype(glGetShaderInfoLog) read) {
  std::string log(2048, '\0');
  GLsizei length = 0;
  read(object, static_cast<GLsizei>(log.size()), &length, log.data());
  log.resize(length);
  while (!log.empty() && log.back() == '\n') log.pop_back();
  return log;
}

// Returns the compiler's complaint, if it has one.
std::optional<std::string> AttachStage(GLuint program, GLenum kind, const std::string& source) {
  const GLuint stage = glCreateShader(kind);
  const char* text = source.c_str();
  glShaderSource(stage, 1, &text, nullptr);
  glCompileShader(stage);
  GLint compiled = 0;
  glGetShaderiv(stage, GL_COMPILE_STATUS, &compiled);
  auto error = compiled ? std::nullopt : std::optional(InfoLog(stage, glGetShaderInfoLog));
  glAttachShader(program, stage);
  // This only marks the stage; it lives on until its program is deleted, so LinkStages has just
  // the program to clean up.
  glDeleteShader(stage);
  return error;
}

// Reports only the first fault: the fragment stage is not tried after a faulty vertex stage, nor
// linking after either. The program is deleted before the throw.
GLuint LinkStages(const std::string& vertex, const std::string& fragment, const std::string& file) {
  const GLuint program = glCreateProgram();
  std::optional<std::string> error = AttachStage(program, GL_VERTEX_SHADER, vertex);
  if (!error) error = AttachStage(program, GL_FRAGMENT_SHADER, fragment);
  if (!error) {
    GLint linked = 0;
    glLinkProgram(program);
    glGetProgramiv(program, GL_LINK_STATUS, &linked);
    if (linked) return program;
    error = InfoLog(program, glGetProgramInfoLog);
  }
  glDeleteProgram(program);
  throw FormatError(Format("{0}: {1}", file, *error));
}

}  // namespace

GlProgram::~GlProgram() {
  for (const auto& variant : variants_) {
    if (variant) GlContext::Discard(*this, GlContext::Kind::Program, variant->name);
  }
}

GlProgram& GlProgram::Of(const Shader& shader) {
  // Holds is false both for a shader without programs and for programs of an earlier context.
  // Replacing them invalidates references to their variants, so callers should fetch a variant for
  // each use and not keep it.
  if (!GlContext::Holds(shader.gpu_.get())) shader.gpu_ = std::make_unique<GlProgram>();
  return static_cast<GlProgram&>(*shader.gpu_);
}

GlProgram::Variant GlProgram::Link(const Shader& shader, bool masking) {
  std::string vertex = Declarations(shader);
  std::string fragment = vertex;
  vertex.append(kVertexInputs).append(shader.vertex_source_.empty() ? kDefaultVertex : shader.vertex_source_);
  fragment += kFragmentInputs;
  if (masking) {
    // Alpha blending multiplies the colour by alpha itself, so fading alpha to a half is enough;
    // fading the colour as well would leave a quarter. The modes named here do not scale the
    // source colour by its alpha, so all four channels must fade.
    const bool premultiplied = shader.Blend() == BlendMode::Premultiplied || shader.Blend() == BlendMode::Multiply ||
                               shader.Blend() == BlendMode::Screen;
    fragment += premultiplied ? "#define FADED rgba\n" : "#define FADED a\n";
    fragment.append("#define main UnmaskedMain\n").append(shader.fragment_source_).append(kMaskingMain);
  } else {
    fragment += shader.fragment_source_;
  }

  const GLuint name = LinkStages(vertex, fragment, shader.file_);
  // A name the program does not use gives -1, which the glUniform calls ignore.
  const auto find = [name](const char* uniform) { return glGetUniformLocation(name, uniform); };
  Variant variant{name,
                  find("u_world_to_clip"),
                  find("u_object_to_world"),
                  find("u_time"),
                  find("u_alpha_cutoff"),
                  find("u_clip_rect"),
                  find("u_clip_softness")};
  // Absent properties are kept as -1, so that positions still match those in Properties().
  for (const Shader::Property& property : shader.Properties())
    variant.properties.push_back(find(property.id.Name().c_str()));
  return variant;
}

const GlProgram::Variant& GlProgram::Compile(const Shader& shader, bool masking) {
  // Slot 0 is the plain variant, slot 1 the masking one. If Link throws, the slot stays empty.
  std::optional<Variant>& variant = Of(shader).variants_[masking];
  if (!variant) variant = Link(shader, masking);
  return *variant;
}

// One fault bars both variants, so a broken shader is compiled and logged once instead of at every
// batch. The inner Compile finds the same GlProgram, as the context does not change in between.
const GlProgram::Variant* GlProgram::TryCompile(const Shader& shader, bool masking) {
  GlProgram& self = Of(shader);
  if (self.faulty_) return nullptr;
  try {
    return &Compile(shader, masking);
  } catch (const FormatError& error) {
    self.faulty_ = true;
    Log::Error(error.what());
    return nullptr;
  }
}

}  // namespace Engine
