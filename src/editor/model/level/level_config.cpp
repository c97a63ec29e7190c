/*
 * Turns the rule records of a level into one-line texts, sets the starting element lists of a new
 * level, and lets a list that may be null be read as an empty one.
 */
#include "editor/model/level/level_config.h"

#include "platform/base/text.h"

namespace Match3Editor {

using namespace Engine;

std::string StageWeight::ToString() const {
  std::string entries;
  // Each entry has its own brackets with nothing between them: {1, 100} and {2, 50} give
  // [1,100][2,50]. A null list gives no text.
  for (const IntArray& entry : OrEmpty(weights)) entries += "[" + Text::Join(",", entry) + "]";
  return Format("startMove={0},endMove={1}, weights={2}", startMove, endMove, entries);
}

std::string SpawnLimit::ToString() const {
  return Format("item={0}, maxOnBoard={1}, maxDropPerRound={2}, maxTotal={3}, reduceRate={4}", item, maxOnBoard,
                maxDropPerRound, maxTotal, reduceRate);
}

std::string RoundSpawn::ToString() const {
  return Format("item={0}, startMove={1}, minMove={2}, maxMove={3}, maxDropPerRound={4}, maxTotal={5}", item, startMove,
                minMove, maxMove, maxDropPerRound, maxTotal);
}

std::string ElimSpawn::ToString() const {
  return Format("item={0},maxOnBoard={1},maxDropPerRound={2},maxTotal={3}", item, maxOnBoard, maxDropPerRound,
                maxTotal);
}

std::string PresetQueue::ToString() const { return Format("cycles={0}, queue={1}", cycles, Text::Join(",", queue)); }

void LevelConfig::FillDefaultValue() { initBoard = mainDrop = {{1, 100}, {2, 100}, {3, 100}, {4, 100}}; }

const PairList& OrEmpty(const List<IntArray>& list) {
  // Static, because the returned reference must outlive the call.
  static const PairList empty;
  return list ? *list : empty;
}

}  // namespace Match3Editor
