/*
 * Gathers the labels asked for during a frame and draws them as one mesh. The input phase empties
 * the list, the end of the canvases' layout turns it into the mesh, and drawing only hands that
 * mesh on. A label must therefore be added after the first of these steps and before the second to
 * be seen in the same frame.
 */
#include "platform/ui/text/gui.h"

#include <cmath>

#include "platform/render/fonts/glyph_atlas.h"
#include "platform/render/screen.h"
#include "platform/scene/world.h"
#include "platform/ui/canvas_updates.h"
#include "platform/ui/text/text_mesh.h"

namespace Engine {
namespace {

constexpr float kPadding = 4;

class Labels : public Drawable {
 public:
  Labels() {
    World::OnPhase(Phase::Input, [this] { labels_.clear(); });
    CanvasUpdates::Shared().LaidOut.Add([this] { Rebuild(); });
    SetShown(true);
  }

  void Add(std::string_view text, const GuiStyle& style) {
    labels_.push_back({{StyledText::Plain(text), nullptr, style.FontStyle, TextDirection::LeftToRight}, style});
  }

 private:
  struct Label {
    TextLayout layout;
    GuiStyle style;
  };

  void Rebuild() {
    mesh_.Clear();
    float top = Screen::Size().y;
    for (auto& [layout, style] : labels_) {
      const TextFormat format{.size = style.FontSize, .alignment = style.Alignment, .wrap = false};
      const Vector2 size = layout.Measure(format);
      // Text 16.2 high gets a panel of 17 + 8 = 25, so on a screen 600 high the first panel spans
      // 575 to 600 and the next one hangs from 575. Rounding up keeps the edges whole.
      const float bottom = top - std::ceil(size.y) - 2 * kPadding;
      const GlyphQuad panel = GlyphAtlas::Shared().Solid({0, bottom, size.x + 2 * kPadding, top});
      mesh_.AddQuad(panel.corners, panel.uv, Color32::From(style.Background));
      // The box is as large as the measured text, so the alignment only shifts lines against each
      // other, not the label on the screen.
      layout.Arrange(format, {kPadding, bottom + kPadding, size.x, size.y});
      AddGlyphs(mesh_, layout, style.TextColor);
      top = bottom;
    }
  }

  std::optional<Placement> Place(const View& view) override {
    // Drawn only in the view without a camera, else each camera would show the labels again.
    if (view.camera || mesh_.VertexCount() == 0) return std::nullopt;
    const int32_t last_layer = SortingLayer::NameToID(SortingLayer::Names().back());
    return Placement{.sorting_layer = last_layer, .sorting_order = INT32_MAX};
  }

  void Draw(const View&, DrawList& list) override {
    // The panels come from the glyph atlas too, so one texture and one draw serve everything.
    list.Add({.texture = GlyphAtlas::Shared().Texture().get()}, mesh_.Vertices(), mesh_.Triangles(), {});
  }

  std::vector<Label> labels_;
  MeshBuilder mesh_;
};

}  // namespace

void Gui::Label(std::string_view text, const GuiStyle& style) { World::Get<Labels>().Add(text, style); }

}  // namespace Engine
