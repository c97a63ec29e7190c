/*
 * Measures how a ribbon along a path of corners copes with a moving tail: first the allocations of
 * a move and of a rebuild, then the time per corner on a long path against a short one. Both paths
 * come from Carpet, and one shared indent moves their tails.
 */
#include "animation/effects/candy_cane/candy_cane_path.h"
#include "animation/effects/effects_types.h"
#include "bench/bench.h"
#include "platform/reflect/type_registry.h"
#include "platform/scene/scene_object.h"
#include "platform/scene/world.h"

namespace {

using namespace Engine;
using Match3::Effects::CandyCane::CandyCanePath;

// A carpet up a staircase, so that every cell is a corner.
Ref<CandyCanePath> Carpet(int32_t cells) {
  const Ref<CandyCanePath> carpet = SceneObject::Create()->AddComponent<CandyCanePath>();
  carpet->ConfigureCarpetSpawnerRuntime(nullptr, nullptr, 1.42f, 0.18f, 0, 0);
  // The last two arguments run (0, 0), (0, 1), (1, 1), (1, 2), so each step changes one axis and
  // the next step the other.
  for (int32_t cell = 0; cell < cells; ++cell) carpet->AddRuntimeGridPoint(0, 0, cell / 2, (cell + 1) / 2);
  carpet->EndRuntimeCellPath();
  return carpet;
}

}  // namespace

LUMO_BENCH(ribbon, bench) {
  const World world;
  Types().Include(Match3::RegisterEffectsTypes);
  // The first and last cells are no corners, so 22 cells make 20 corners and 202 make 200.
  const Ref<CandyCanePath> brief = Carpet(22), lengthy = Carpet(202);
  float indent = 0;
  const auto move_tail = [&](const Ref<CandyCanePath>& carpet) {
    // Each call sets a new distance, wrapped to stay below 2, so the tail really moves every time.
    indent = Mathf::Repeat(indent + 0.1f, 2);
    carpet->SetTailIndentDistance(indent, false);
  };
  bench.Allocations("move the tail: allocations", 0, [&] { move_tail(brief); });
  bench.Allocations("rebuild: allocations", 0, [&] { brief->Rebuild(); });
  const auto ten_brief = [&] {
    for (int i = 0; i < 10; ++i) move_tail(brief);
  };
  // Both sides handle 200 corners in a call. Linear cost gives a ratio near 1, while quadratic
  // cost would give 10, from 200 squared against ten times 20 squared.
  bench.Compare("rebuild 200 corners against 10 times 20, a corner", 1.5, [&] { move_tail(lengthy); }, ten_brief, 200);
}
