#include "platform/ui/canvas_updates.h"

#include "platform/base/log.h"
#include "platform/render/compositor.h"
#include "platform/render/fonts/glyph_atlas.h"
#include "platform/scene/world.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/graphic.h"
#include "platform/ui/hierarchy.h"
#include "platform/ui/layout/layout_rebuilder.h"

namespace Engine {
namespace {

// A rebuild may mark more, and the glyph atlas may fill up and grow several times.
constexpr int32_t kMostPasses = 8;

}  // namespace

CanvasUpdates::CanvasUpdates() {
  World::OnPhase(Phase::Layout, [this] { Run(); });
  Compositor::Get().WillDraw.Add([this] { Run(); });
}

CanvasUpdates& CanvasUpdates::Shared() { return World::Get<CanvasUpdates>(); }

void CanvasUpdates::Enqueue(Graphic& graphic) { queue_.emplace_back(graphic); }

void CanvasUpdates::RunLayout() {
  // By index: a canvas that changes its size tells components, which may do anything.
  for (size_t i = 0; i < canvases_.size(); ++i) canvases_[i]->FitToScreen();
  rebuilt_layouts_ += LayoutRebuilder::RebuildMarked();
}

void CanvasUpdates::Run() {
  if (std::exchange(running_, true)) return;
  const ScopeExit done([&] { running_ = false; });
  GlyphAtlas& atlas = GlyphAtlas::Shared();
  for (int32_t pass = 0; pass < kMostPasses; ++pass) {
    RunLayout();
    // Before any glyph of this pass is placed, so that the test below sees every emptying.
    if (Change(glyph_generation_, atlas.Generation())) {
      for (Canvas* canvas : std::vector(canvases_)) NotifyBelow(canvas->Box(), &UiComponent::OnGlyphsStale);
    }
    CatchAndLog([&] { LaidOut.Invoke(); });
    rebuilt_layouts_ += LayoutRebuilder::RebuildMarked();
    RebuildGraphics();
    if (queue_.empty() && glyph_generation_ == atlas.Generation()) break;
  }
  atlas.Settle();
}

void CanvasUpdates::RebuildGraphics() {
  rebuilding_.clear();
  rebuilding_.swap(queue_);
  for (const Ref<Graphic>& graphic : rebuilding_) {
    if (!graphic) continue;
    graphic->queued_ = false;
    if (!graphic->IsActive()) continue;
    CatchAndLog([&] { graphic->Rebuild(); });
    ++rebuilt_graphics_;
  }
}

}  // namespace Engine
