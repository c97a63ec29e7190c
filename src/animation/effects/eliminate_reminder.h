// The board's hint: a line round a group of cells, drawn by line renderers while the animator on this object plays.
//
// A cell is (row, column), with rows counted downwards. The object moves onto one of the cells, and the line's points
// are in cells from there. Rows, squares and the shapes L, T, S and plus come out right; a U does not, as two inner
// corners are never joined.
#pragma once

#include <optional>
#include <vector>

#include "platform/render/line_renderer.h"

namespace Engine {
class Animator;
}

namespace Match3 {

class EliminateReminder : public Engine::Component {
 public:
  // With no cells the lines stay as they are.
  void StartPropmrtView(const std::optional<std::vector<Engine::Vector2>>& cells);
  void ClosePropmrtView();

  std::vector<Engine::Ref<Engine::LineRenderer>> _lineRenderer;
  float _gridWdth = 1.42f;  // The size of a cell in the parent's space.

 protected:
  void OnCreate() override;

 private:
  void Show(const std::vector<Engine::Vector3>& outline);

  Engine::Ref<Engine::Animator> _anim;
};

}  // namespace Match3
