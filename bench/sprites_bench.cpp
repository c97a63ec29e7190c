/*
 * Draws 1,000 sprites through the compositor and the same quads with bare GL, checks that the two
 * pictures are equal and compares the times. One loop adds each sprite to the world and its
 * counterpart to PlainQuads, so both hold the same cells. The compositor has to draw first,
 * because the plain drawing sets no target, texture or blending of its own. Last, collecting the
 * draw list is checked for allocations.
 */
#include <vector>

#include <GLES3/gl3.h>

#include "bench/bench.h"
#include "platform/base/vector_int.h"
#include "platform/render/camera.h"
#include "platform/render/compositor.h"
#include "platform/render/gl/gl_texture.h"
#include "platform/render/screen.h"
#include "platform/render/sprite_renderer.h"
#include "platform/render/stage.h"
#include "platform/scene/scene_object.h"
#include "platform/scene/world.h"

namespace {

using namespace Engine;

// 40 by 25 cells make the 1,000 sprites, and at 32 pixels a cell the screen is 1280 by 800. The
// atlas holds kKinds pictures side by side, 256 by 32 pixels in all.
constexpr int32_t kColumns = 40, kRows = 25, kSide = 32, kKinds = 8;
constexpr int32_t kWidth = kColumns * kSide, kHeight = kRows * kSide;

// The same quads, ready-made in clip space, drawn with the least that GL needs.
class PlainQuads {
 public:
  PlainQuads() {
    Attach(GL_VERTEX_SHADER, R"(#version 300 es
      layout(location = 0) in vec4 vertex; layout(location = 1) in vec4 color; out vec2 uv; out vec4 tint;
      void main() { gl_Position = vec4(vertex.xy, 0, 1); uv = vertex.zw; tint = color; })");
    Attach(GL_FRAGMENT_SHADER, R"(#version 300 es
      precision highp float; uniform sampler2D atlas; in vec2 uv; in vec4 tint; out vec4 color;
      void main() { color = texture(atlas, uv) * tint; })");
    glLinkProgram(program_);
    glGenVertexArrays(1, &array_);
    glGenBuffers(2, buffers_);
    glBindVertexArray(array_);
    glBindBuffer(GL_ARRAY_BUFFER, buffers_[0]);
    // The vertex array remembers this binding, but not that of GL_ARRAY_BUFFER, which is why
    // Draw() binds only the latter again.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers_[1]);
    glEnableVertexAttribArray(0);
    glEnableVertexAttribArray(1);
    glVertexAttribPointer(0, 4, GL_FLOAT, GL_FALSE, sizeof(Corner), nullptr);
    // The four colour bytes are normalised, so 255 reaches the shader as 1.0. They lie right
    // behind the Vector4, hence the offset.
    glVertexAttribPointer(1, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Corner), reinterpret_cast<void*>(sizeof(Vector4)));
  }

  // The indices go in first, because the number of corners so far is their base: the second quad
  // gets 4 5 6 and 6 7 4. They have 16 bits, which is enough for the 4,000 corners used here. In
  // uv, x and y belong to min, z and w to max.
  void Add(Vector2 min, Vector2 max, Vector4 uv) {
    for (int corner : {0, 1, 2, 2, 3, 0}) indices_.push_back(static_cast<uint16_t>(corners_.size() + corner));
    corners_.insert(corners_.end(), {{{min.x, min.y, uv.x, uv.y}},
                                     {{min.x, max.y, uv.x, uv.w}},
                                     {{max.x, max.y, uv.z, uv.w}},
                                     {{max.x, min.y, uv.z, uv.y}}});
  }

  // The target, the texture and the blending are as the frame before left them.
  void Draw() const {
    glClear(GL_COLOR_BUFFER_BIT);
    glUseProgram(program_);
    glBindVertexArray(array_);
    glBindBuffer(GL_ARRAY_BUFFER, buffers_[0]);
    glBufferData(GL_ARRAY_BUFFER, std::span(corners_).size_bytes(), corners_.data(), GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, std::span(indices_).size_bytes(), indices_.data(), GL_STREAM_DRAW);
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(indices_.size()), GL_UNSIGNED_SHORT, nullptr);
  }

 private:
  struct Corner {
    Vector4 place;
    Color32 color = Color32::White();
  };

  void Attach(GLenum kind, const char* source) const {
    const GLuint shader = glCreateShader(kind);
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);
    glAttachShader(program_, shader);
  }

  GLuint program_ = glCreateProgram();
  GLuint array_ = 0;
  GLuint buffers_[2] = {};
  std::vector<Corner> corners_;
  std::vector<uint16_t> indices_;
};

}  // namespace

LUMO_BENCH(sprites, bench) {
  const World world;
  Screen::SetResolution(kWidth, kHeight);
  const Ref<Camera> camera = SceneObject::Create()->AddComponent<Camera>();
  // Half the height of the view in world units. With the camera at {20, 12.5} the view covers x
  // from 0 to 40 and y from 0 to 25, so one unit is one cell.
  camera->OrthographicSize = kRows / 2.0f;
  camera->GetTransform().SetPosition({kColumns / 2.0f, kRows / 2.0f, -10});
  const auto atlas = std::make_shared<Texture2D>(kKinds * kSide, kSide);
  atlas->SetPixels(std::vector<Color>(kKinds * kSide * kSide, {1, 0.5f, 0, 0.8f}));

  // PlainQuads creates its GL program while it is constructed, so a context must be there first.
  GlContext::Require();
  PlainQuads plain;
  for (int32_t i = 0; i < kColumns * kRows; ++i) {
    // In clip space, which is 2 wide and 2 high, a cell measures 0.05 by 0.08. Sprite 41 is in
    // cell {1, 1} and its plain quad reaches from {-0.95, -0.92} to {-0.9, -0.84}.
    const Vector2 cell = Vector2Int{i % kColumns, i / kColumns}.ToFloat(),
                  size = Vector2{2, 2} / Vector2{kColumns, kRows};
    const Ref<SpriteRenderer> renderer = SceneObject::Create()->AddComponent<SpriteRenderer>();
    // Sprite 9 shows the second picture, at x = 32. A picture has 32 pixels at 32 to the unit and
    // so fills its cell.
    renderer->Sprite = std::make_shared<Sprite>(atlas, Rect{static_cast<float>(i % kKinds * kSide), 0, kSide, kSide},
                                                Vector2{}, kSide);
    // Gives 0, 7, 4, 1, 8 and so on, so the sprites do not arrive sorted. As the cells do not
    // overlap, the order leaves the picture unchanged.
    renderer->SortingOrder = i * 7 % 10;
    renderer->GetTransform().SetPosition(ToVector3(cell));
    plain.Add(cell * size - Vector2::One(), (cell + Vector2::One()) * size - Vector2::One(),
              renderer->Sprite->OuterUV());
  }

  const RenderTexture screen(kWidth, kHeight);
  const auto ours = [&] {
    Compositor::Get().DrawFrame(&screen);
    // Waits until GL has finished; otherwise the time would cover little more than issuing the
    // commands.
    glFinish();
  };
  ours();
  const std::vector<uint8_t> our_pixels = GlTexture::Read(screen, {0, 0, kWidth, kHeight});
  plain.Draw();
  bench.Count("pictures that differ from plain GL's", 0,
              our_pixels != GlTexture::Read(screen, {0, 0, kWidth, kHeight}));
  bench.Count("draw calls for 1,000 sprites of one atlas", 1, FrameStats::Counts().Batches);
  bench.Compare("draw 1,000 sprites", 1.3, ours, [&] {
    plain.Draw();
    glFinish();
  });

  // Kept outside the measured function, so that one list serves all the runs.
  DrawList list;
  const View view{camera.Get(), camera->WorldToClipMatrix(), Screen::Size()};
  bench.Allocations("allocations to sort and batch them", 0, [&] { Stage::Get().Collect(view, list); });
}
