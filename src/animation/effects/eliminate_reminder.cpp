#include "animation/effects/eliminate_reminder.h"

#include <algorithm>

#include "platform/motion/clips/animator.h"
#include "platform/scene/scene_object.h"

namespace Match3 {
namespace {

using namespace Engine;

constexpr int32_t kCornerVertices = 10;
// From the middle of a cell, with y up: clockwise from the lower left.
constexpr Vector2 kCorners[] = {{-0.5f, -0.5f}, {-0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, -0.5f}};

// A corner of a cell at which the outline turns.
struct PointInfo {
  Vector2 vec;    // The cell.
  int32_t point;  // Of kCorners.
  bool isCorner;  // An inner one: three of the four cells round it are hinted.
};

bool Has(const std::vector<Vector2>& points, Vector2 point) { return std::ranges::find(points, point) != points.end(); }

// The order decides where the line starts and which way it goes. Its rule is no ordering, so no sort may be used.
void Insert(std::vector<PointInfo>& turns, PointInfo turn) {
  auto place = turns.end();
  while (place != turns.begin() && !(turn.isCorner && turn.point > (place - 1)->point)) --place;
  turns.insert(place, turn);
}

std::vector<PointInfo> FindTurns(const std::vector<Vector2>& cells) {
  std::vector<PointInfo> turns;
  for (const Vector2 cell : cells) {
    for (int32_t corner = 0; corner < 4; ++corner) {
      const Vector2 row{-2 * kCorners[corner].y, 0}, column{0, 2 * kCorners[corner].x};
      const int32_t neighbours = Has(cells, cell + row) + Has(cells, cell + column) + Has(cells, cell + row + column);
      if (neighbours % 2 == 0) Insert(turns, {cell, corner, neighbours > 0});
    }
  }
  return turns;
}

bool PointIsCanConnect(Vector2 a, Vector2 b, const std::vector<Vector2>& inner_corners) {
  if (!(Mathf::Abs(a.x - b.x) < kVectorTolerance || Mathf::Abs(a.y - b.y) < kVectorTolerance)) return false;
  if (Has(inner_corners, a) && Has(inner_corners, b)) return false;
  // The edge is level or upright, so what is in its box is on it.
  return std::ranges::none_of(inner_corners, [&](Vector2 inner) {
    return inner != a && inner != b &&
           inner == Vector2::Max(Vector2::Min(a, b), Vector2::Min(inner, Vector2::Max(a, b)));
  });
}

// From the first turn, always on to the first unused one that can be reached.
std::vector<Vector3> TraceOutline(const std::vector<PointInfo>& turns) {
  std::vector<Vector2> unused, inner_corners;
  for (const PointInfo& turn : turns) {
    const Vector2 cells = turn.vec - turns.front().vec;
    const Vector2 point = Vector2{cells.y, -cells.x} + kCorners[turn.point];
    if (!Has(unused, point)) unused.push_back(point);
    if (turn.isCorner) inner_corners.push_back(point);
  }
  std::vector<Vector3> outline;
  for (auto next = unused.begin(); next != unused.end();) {
    const Vector2 last = *next;
    outline.push_back(ToVector3(last));
    unused.erase(next);
    next = std::ranges::find_if(unused, [&](Vector2 point) { return PointIsCanConnect(last, point, inner_corners); });
  }
  return outline;
}

}  // namespace

void EliminateReminder::StartPropmrtView(const std::optional<std::vector<Vector2>>& cells) {
  if (_anim) _anim->SetEnabled(true);
  if (!cells) return;
  const std::vector<PointInfo> turns = FindTurns(*cells);
  if (turns.empty()) return;
  const Vector2 origin = turns.front().vec;
  GetTransform().SetLocalPosition({origin.y * _gridWdth, -origin.x * _gridWdth, 0});
  Show(TraceOutline(turns));
}

void EliminateReminder::ClosePropmrtView() {
  Show({});
  if (_anim) _anim->SetEnabled(false);
}

void EliminateReminder::OnCreate() {
  for (const Ref<LineRenderer>& line : _lineRenderer) {
    if (line) line->NumCornerVertices = kCornerVertices;
  }
  _anim = GetComponent<Animator>();
  ClosePropmrtView();
}

void EliminateReminder::Show(const std::vector<Vector3>& outline) {
  for (const Ref<LineRenderer>& line : _lineRenderer) {
    if (!line) continue;
    line->Positions = outline;
    line->Loop = !outline.empty();
    line->SetEnabled(!outline.empty());
  }
}

}  // namespace Match3
