// Adds the graphics of a canvas to a view's draw list. It reads the hierarchy as it is and keeps nothing between
// frames, so moving, reordering, fading and masking never rebuild a mesh.
#pragma once

namespace Engine {

class DrawList;
class RectTransform;
struct View;

void PaintCanvas(RectTransform& root, const View& view, DrawList& list);

}  // namespace Engine
