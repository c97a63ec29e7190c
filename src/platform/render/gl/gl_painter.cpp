/*
 * Turns the batches of a list into driver state and indexed draw calls. Begin picks and clears the
 * target, Draw uploads the vertices and indices, and then each visible batch sets its scissor,
 * program, properties, blending, depth and stencil before it is drawn. Both vertex arrays read the
 * same index buffer. Programs come from GlProgram, and a shader that does not compile is replaced
 * by the error shader.
 */
#include "platform/render/gl/gl_painter.h"

#include <algorithm>
#include <cmath>
#include <cstddef>

#include "platform/render/built_in_shaders.h"
#include "platform/render/gl/gl_program.h"
#include "platform/render/gl/gl_texture.h"
#include "platform/render/material.h"

namespace Engine {
namespace {

// The size counts components, not bytes. Types other than float are normalised, so a colour byte
// of 255 reaches the shader as 1.0.
struct Attribute {
  GLint size;
  size_t offset;
  GLenum type = GL_FLOAT;
};

// In the order of the shaders' attribute locations.
constexpr Attribute kPlainAttributes[] = {{3, offsetof(PlainVertex, position)},
                                          {4, offsetof(PlainVertex, color), GL_UNSIGNED_BYTE},
                                          {2, offsetof(PlainVertex, uv)}};
constexpr Attribute kFullAttributes[] = {
    {3, offsetof(Vertex, position)}, {4, offsetof(Vertex, color), GL_UNSIGNED_BYTE},
    {4, offsetof(Vertex, uv0)},      {4, offsetof(Vertex, uv1)},
    {4, offsetof(Vertex, uv2)},      {4, offsetof(Vertex, uv3)},
    {3, offsetof(Vertex, normal)},   {4, offsetof(Vertex, tangent)}};

const void* BufferOffset(size_t offset) { return reinterpret_cast<const void*>(offset); }

// The array is bound first because it stores the index buffer binding. It does not store the
// GL_ARRAY_BUFFER binding; glVertexAttribPointer captures that for each attribute, so the vertex
// buffer must be bound before the loop.
void DescribeVertices(GLuint array, GLuint vertices, GLuint indices, std::span<const Attribute> attributes,
                      GLsizei stride) {
  glBindVertexArray(array);
  glBindBuffer(GL_ARRAY_BUFFER, vertices);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);
  for (GLuint location = 0; const Attribute& attribute : attributes) {
    glEnableVertexAttribArray(location);
    glVertexAttribPointer(location++, attribute.size, attribute.type, attribute.type != GL_FLOAT, stride,
                          BufferOffset(attribute.offset));
  }
}

// Replaces the buffer's whole storage, so the driver need not wait for draws that still read the
// old one. Binding an index buffer alters the bound vertex array, so the caller must have one of
// the painter's own bound. Without data the old contents stay.
template <class T>
void Fill(GLenum kind, GLuint buffer, std::span<const T> data) {
  if (data.empty()) return;
  glBindBuffer(kind, buffer);
  glBufferData(kind, static_cast<GLsizeiptr>(data.size_bytes()), data.data(), GL_STREAM_DRAW);
}

void Enable(GLenum capability, bool on) { on ? glEnable(capability) : glDisable(capability); }

// Alpha always builds up as coverage, so that a render texture ends up premultiplied.
void UseBlend(BlendMode mode) {
  Enable(GL_BLEND, mode != BlendMode::Opaque);
  switch (mode) {
    case BlendMode::Opaque: break;
    case BlendMode::Alpha:
      // Half-transparent paint on an empty target must leave alpha 0.5. With the colour's factors
      // used for alpha as well, it would leave 0.5 * 0.5 = 0.25.
      glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
      break;
    case BlendMode::Premultiplied: glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA); break;
    case BlendMode::Additive: glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE, GL_ZERO, GL_ONE); break;
    // The result is target * source + target * (1 - source alpha). A source of zero in all four
    // channels thus leaves the target unchanged, which is why masking fades the colour too in this
    // mode.
    case BlendMode::Multiply: glBlendFuncSeparate(GL_DST_COLOR, GL_ONE_MINUS_SRC_ALPHA, GL_ZERO, GL_ONE); break;
    case BlendMode::Screen: glBlendFuncSeparate(GL_ONE, GL_ONE_MINUS_SRC_COLOR, GL_ZERO, GL_ONE); break;
  }
}

// A mode that is neither Off nor Write compares against the stored depth without changing it.
void UseDepth(DepthMode mode) {
  Enable(GL_DEPTH_TEST, mode != DepthMode::Off);
  glDepthMask(mode == DepthMode::Write);
}

// The tables are indexed by the enum values, so they must keep the order of Stencil::Test and
// Stencil::Change. The change happens only where both the stencil and the depth test pass, and
// only in the bits of the mask.
void UseStencil(const Stencil& stencil) {
  static constexpr GLenum kTests[] = {GL_ALWAYS, GL_EQUAL, GL_NOTEQUAL};
  static constexpr GLenum kChanges[] = {GL_KEEP, GL_INCR, GL_DECR, GL_REPLACE};
  // The driver changes no stencil value while the test is disabled, so a batch that writes needs
  // it on even if it always passes.
  Enable(GL_STENCIL_TEST, stencil.test != Stencil::Test::Always || stencil.change != Stencil::Change::Keep);
  glStencilFunc(kTests[static_cast<size_t>(stencil.test)], stencil.reference, stencil.bits);
  glStencilOp(GL_KEEP, GL_KEEP, kChanges[static_cast<size_t>(stencil.change)]);
  glStencilMask(stencil.bits);
  glColorMask(stencil.writes_color, stencil.writes_color, stencil.writes_color, stencil.writes_color);
}

// The pixels whose centres lie in the box around the clip rectangle.
PixelRect ScissorOf(const GlPainter::Pass& pass, const std::optional<Rect>& clip) {
  if (!clip) return pass.viewport;
  // Written as a negation so that a size that is not a number also gives an empty rectangle, which
  // makes Draw skip the batch.
  if (!(clip->width > 0 && clip->height > 0)) return {};
  // The limits start at the opposite edges of clip space, so a box wholly outside comes out empty:
  // for x from 2 to 3, left stays 1 and right is clamped to 1, a width of 0. All four corners are
  // taken because the matrix may turn the rectangle.
  float left = 1, bottom = 1, right = -1, top = -1;
  for (float x : {clip->x, clip->x + clip->width}) {
    for (float y : {clip->y, clip->y + clip->height}) {
      const Vector3 corner = pass.world_to_clip.MultiplyPoint({x, y, 0});
      left = std::fmin(left, corner.x);
      right = std::fmax(right, corner.x);
      bottom = std::fmin(bottom, corner.y);
      top = std::fmax(top, corner.y);
    }
  }
  // Maps -1..1 to 0..size: 0.25 in a view 200 wide gives 125. Rounding decides by pixel centres: a
  // left edge at 10.4 becomes 10 and keeps the pixel centred on 10.5, while one at 10.6 becomes 11
  // and drops it.
  const auto pixel = [](float position, int32_t size) {
    return static_cast<int32_t>(std::lround((std::clamp(position, -1.0f, 1.0f) + 1) / 2 * static_cast<float>(size)));
  };
  const PixelRect& view = pass.viewport;
  const int32_t x = pixel(left, view.width), y = pixel(bottom, view.height);
  return {view.x + x, view.y + y, pixel(right, view.width) - x, pixel(top, view.height) - y};
}

// The program's locations run parallel to the shader's properties, so the two must belong
// together. A texture is sought in the overrides, then, for the main texture, in the paint, then
// in the material; white stands in when none has it. Numbers come from the overrides or else the
// material.
void BindProperties(const Shader& shader, const GlProgram::Variant& program, const Paint& paint) {
  GLint unit = 0;
  for (size_t i = 0; i < program.properties.size(); ++i) {
    const GLint location = program.properties[i];
    // The linker drops uniforms the code does not use. Skipping them also saves their texture
    // units, as units are counted only for textures that are bound.
    if (location < 0) continue;
    const Shader::Property& property = shader.Properties()[i];
    const MaterialPropertyBlock::Value* own = paint.overrides ? paint.overrides->Find(property.id) : nullptr;
    if (property.type == PropertyType::Texture) {
      const Texture* texture = own ? own->texture.get() : nullptr;
      if (!texture && property.id == PropertyId::MainTexture()) texture = paint.texture;
      if (!texture) texture = paint.material->GetTexture(property.id).get();
      glActiveTexture(GL_TEXTURE0 + unit);
      GlTexture::Bind(texture ? *texture : *Texture2D::WhiteTexture());
      glUniform1i(location, unit++);
      continue;
    }
    const Vector4 value = own ? own->numbers : paint.material->GetVector(property.id);
    if (property.type == PropertyType::Float) {
      glUniform1f(location, value.x);
    } else {
      glUniform4f(location, value.x, value.y, value.z, value.w);
    }
  }
}

// The cutoff matters only to batches that change the stencil, since a discarded fragment changes
// nothing there; for others -1 lets every alpha from 0 up pass. A missing clip becomes an empty
// rectangle, which does no harm while the softness is zero, as the shader then ignores it.
void UseMasking(const GlProgram::Variant& program, const DrawList::Batch& batch) {
  const Rect clip = batch.clip.value_or(Rect{});
  glUniform1f(program.alpha_cutoff, batch.stencil.change == Stencil::Change::Keep ? -1 : batch.stencil.alpha_cutoff);
  glUniform4f(program.clip_rect, clip.x, clip.y, clip.x + clip.width, clip.y + clip.height);
  glUniform2f(program.clip_softness, batch.clip_softness.x, batch.clip_softness.y);
}

void UseBatch(const GlPainter::Pass& pass, const DrawList::Batch& batch) {
  // Hard clip edges are left to the scissor, so only a soft edge or a stencil change needs the
  // masking variant.
  const bool masking = batch.stencil.change != Stencil::Change::Keep || batch.clip_softness != Vector2{};
  const Shader* shader = batch.paint.material->Shader().get();
  const GlProgram::Variant* program = GlProgram::TryCompile(*shader, masking);
  if (!program) {
    // From here on the shader's properties, blending and depth are the error shader's. Compile
    // throws where TryCompile gives null, so a fault in the error shader itself ends the draw.
    shader = BuiltInShader(kErrorShader).get();
    program = &GlProgram::Compile(*shader, masking);
  }
  glUseProgram(program->name);
  glUniformMatrix4fv(program->world_to_clip, 1, GL_FALSE, pass.world_to_clip.Data());
  // Without a matrix of its own, a batch has its vertices taken as world positions.
  glUniformMatrix4fv(program->object_to_world, 1, GL_FALSE, batch.object_to_world.value_or(Matrix4::Identity()).Data());
  glUniform1f(program->time, pass.time);
  BindProperties(*shader, *program, batch.paint);
  if (masking) UseMasking(*program, batch);
  UseBlend(shader->Blend());
  UseDepth(shader->Depth());
  UseStencil(batch.stencil);
}

void Begin(const GlPainter::Pass& pass) {
  if (pass.target) {
    GlTexture::BindAsTarget(*pass.target);
  } else {
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
  }
  const PixelRect& view = pass.viewport;
  glViewport(view.x, view.y, view.width, view.height);
  glEnable(GL_SCISSOR_TEST);
  glScissor(view.x, view.y, view.width, view.height);
  // glClear obeys the scissor and the write masks, which the last batch of an earlier pass may
  // have narrowed. They are opened before the clear, and the scissor confines it to the viewport.
  glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
  glDepthMask(GL_TRUE);
  glDepthFunc(GL_LEQUAL);
  glStencilMask(0xFF);
  if (pass.clear) glClearColor(pass.clear->r, pass.clear->g, pass.clear->b, pass.clear->a);
  glClear(GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT | (pass.clear ? GL_COLOR_BUFFER_BIT : 0));
}

}  // namespace

// The base class is built first, so Require has provided a context before any name is generated.
GlPainter::GlPainter() : GpuObject(GlContext::Require()) {
  glGenBuffers(kBufferCount, buffers_.data());
  glGenVertexArrays(2, arrays_.data());
  // This layout fills locations 0 to 2 only. Its two uv floats are completed with 0 and 1, and a
  // shader that reads a later attribute gets the driver's constant value.
  DescribeVertices(arrays_[0], buffers_[kPlainVertices], buffers_[kIndices], kPlainAttributes, sizeof(PlainVertex));
  DescribeVertices(arrays_[1], buffers_[kFullVertices], buffers_[kIndices], kFullAttributes, sizeof(Vertex));
}

GlPainter::~GlPainter() {
  for (GLuint array : arrays_) GlContext::Discard(*this, GlContext::Kind::VertexArray, array);
  for (GLuint buffer : buffers_) GlContext::Discard(*this, GlContext::Kind::Buffer, buffer);
}

void GlPainter::Draw(const Pass& pass, const DrawList& list, DrawCounts& counts) {
  // Done ahead of the viewport check, so that a pass with nothing to show still frees discarded
  // objects.
  GlContext::DeleteDiscarded();
  if (pass.viewport.IsEmpty()) return;
  Begin(pass);
  // The index upload below rebinds the index buffer in whichever array is bound; here that is the
  // buffer the array already has.
  glBindVertexArray(arrays_[0]);
  Fill(GL_ARRAY_BUFFER, buffers_[kPlainVertices], list.PlainVertices());
  Fill(GL_ARRAY_BUFFER, buffers_[kFullVertices], list.FullVertices());
  Fill(GL_ELEMENT_ARRAY_BUFFER, buffers_[kIndices], list.Indices());

  const Material* last_material = nullptr;
  for (const DrawList::Batch& batch : list.Batches()) {
    const PixelRect scissor = ScissorOf(pass, batch.clip);
    if (scissor.IsEmpty()) continue;
    glScissor(scissor.x, scissor.y, scissor.width, scissor.height);
    UseBatch(pass, batch);
    glBindVertexArray(arrays_[batch.full_vertices]);
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(batch.index_count), GL_UNSIGNED_INT,
                   BufferOffset(batch.first_index * sizeof(uint32_t)));
    ++counts.Batches;
    // Counts a batch whose material differs from that of the last one drawn: materials A, A, B, A
    // give 3. Batches clipped away are not counted, and the sums are added to what the caller
    // passed in.
    counts.SetPassCalls += std::exchange(last_material, batch.paint.material) != batch.paint.material;
    counts.Triangles += static_cast<int32_t>(batch.index_count / 3);
  }
}

}  // namespace Engine
