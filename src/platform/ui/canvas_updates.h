// The toolkit's work before a frame is drawn: canvases follow the screen, marked layouts run, marked graphics rebuild.
// When nothing is marked it touches no graphic and allocates nothing.
#pragma once

#include <cstdint>
#include <vector>

#include "platform/base/event.h"

namespace Engine {

class Canvas;
class Graphic;

class CanvasUpdates {
 public:
  CanvasUpdates();
  static CanvasUpdates& Shared();

  void Run();
  // The first half of Run, after which every rectangle is right.
  void RunLayout();

  // The enabled canvases, in the order in which they were enabled.
  const std::vector<Canvas*>& Canvases() const { return canvases_; }
  void Add(Canvas& canvas) { canvases_.push_back(&canvas); }
  void Remove(Canvas& canvas) { std::erase(canvases_, &canvas); }
  void Enqueue(Graphic& graphic);

  // Since the start.
  int64_t RebuiltGraphics() const { return rebuilt_graphics_; }
  int64_t RebuiltLayouts() const { return rebuilt_layouts_; }

  // Raised in each pass of Run between layout and rebuilding, for what follows from sizes and for text outside
  // canvases. Another pass follows whenever the glyph atlas was emptied.
  Event<> LaidOut;

 private:
  void RebuildGraphics();

  std::vector<Canvas*> canvases_;
  std::vector<Ref<Graphic>> queue_;
  std::vector<Ref<Graphic>> rebuilding_;
  int64_t rebuilt_graphics_ = 0;
  int64_t rebuilt_layouts_ = 0;
  uint32_t glyph_generation_ = 0;
  bool running_ = false;
};

}  // namespace Engine
