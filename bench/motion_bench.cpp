#include "bench/bench.h"
#include "platform/base/clock.h"
#include "platform/motion/motion_types.h"
#include "platform/motion/tween/tween_engine.h"
#include "platform/reflect/type_registry.h"
#include "platform/scene/scene_object.h"
#include "platform/scene/world.h"

namespace {

using namespace Engine;

// Longer than any run, so that no tween ends.
constexpr float kDuration = 1e7f;
constexpr float kFrame = 1.0f / 60;

// What a script would keep to move an object by hand.
struct PlainMove {
  Ref<Transform> mover;
  Vector3 start;
  Vector3 end;
  float elapsed = 0;
};

void StepByHand(std::vector<PlainMove>& moves) {
  for (PlainMove& move : moves) {
    move.elapsed += kFrame;
    const float t = move.elapsed / kDuration;
    move.mover->SetLocalPosition(Vector3::LerpUnclamped(move.start, move.end, t * (2 - t)));
  }
}

}  // namespace

LUMO_BENCH(tweens, bench) {
  Types().Include(RegisterMotionTypes);
  // One goal at both sizes: the cost grows as the plain loop's does.
  for (const auto& [count, name] :
       {std::pair{10'000, "step one of 10,000 moves"}, {100'000, "step one of 100,000 moves"}}) {
    ManualClock clock;
    const World world;
    std::vector<PlainMove> moves;
    for (int32_t i = 0; i < count; ++i) moves.push_back({SceneObject::Create()->GetTransform(), {}, {1, 2, 3}});
    for (const PlainMove& move : moves) TweenEngine::A().LocalMove(move.mover, move.end, kDuration);
    const auto frame = [&] {
      clock.Advance(kFrame);
      World::RunFrame();
    };
    frame();
    bench.Compare(name, 4, frame, [&] { StepByHand(moves); }, count);
    bench.Allocations("allocations in such a frame", 0, frame);
  }
}
