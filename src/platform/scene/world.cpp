/*
 * Owns the subsystems' states and drives them through each frame in a fixed order. States are
 * listed as they are created and end from the back of that list, so one may use those made before
 * it while it ends. RunFrame mixes the hooks added by OnPhase with component callbacks and waiting
 * tasks; the destructor empties the scenes, runs the end steps and then ends the states.
 */
#include "platform/scene/world.h"

#include <array>
#include <vector>

#include "platform/base/checked.h"
#include "platform/base/log.h"
#include "platform/scene/lifecycle.h"
#include "platform/scene/main_thread.h"
#include "platform/scene/scene_manager.h"
#include "platform/scene/task_scheduler.h"
#include "platform/scene/time.h"

namespace Engine {
namespace {

constinit bool world_exists = false;
constinit std::vector<std::unique_ptr<void, void (*)(void*)>> states;

struct FrameLoop {
  void Run(Phase phase) const {
    const auto& list = steps[static_cast<size_t>(phase)];
    // The count is taken first, so a step added to this phase while it runs has its first turn in
    // the next frame.
    for (size_t i = 0, count = list.size(); i < count; ++i) CatchAndLog(list[i]);
  }

  // The size comes from Render, which must therefore stay the last Phase.
  std::array<std::vector<Action<>>, static_cast<size_t>(Phase::Render) + 1> steps;
  std::vector<Action<>> end_steps;
  bool in_frame = false;
};

void EmptyScenes() {
  World::Get<SceneList>().DestroyEverything();
  World::Get<TaskScheduler>().StopAll();
  World::Get<Lifecycle>().FreeDestroyed();
}

}  // namespace

World::World() {
  if (world_exists) throw InvalidOperationError("There is a world already");
  world_exists = true;
  // These come first so that they end last: other states use them while they end.
  Get<FrameClock>();
  Get<TaskScheduler>();
  Get<Lifecycle>();
  Get<SceneList>();
  Get<FrameLoop>();
}

World::~World() {
  EmptyScenes();
  for (const Action<>& step : std::exchange(Get<FrameLoop>().end_steps, {})) CatchAndLog(step);
  // Again, because the end steps may have made objects or started tasks.
  EmptyScenes();
  while (!states.empty()) {
    // Taken off the list before it is destroyed, since its destructor may call Get and so add a
    // new state. The loop then ends that one too, and world_exists stays true until then to allow
    // it.
    const State last = std::move(states.back());
    states.pop_back();
  }
  world_exists = false;
}

bool World::Exists() { return world_exists; }

void World::RequireWorld() {
  if (!world_exists) throw InvalidOperationError("There is no world: a test needs the SceneTest fixture");
}

// Get adopts a state after its constructor has run, so a state whose constructor first asks for
// another is listed after it and ends before it.
void World::Adopt(State state) { states.push_back(std::move(state)); }

void World::OnPhase(Phase phase, Action<> step) {
  Get<FrameLoop>().steps[static_cast<size_t>(phase)].push_back(std::move(step));
}

void World::OnEnd(Action<> step) { Get<FrameLoop>().end_steps.push_back(std::move(step)); }

void World::RunFrame() {
  FrameLoop& loop = Get<FrameLoop>();
  if (loop.in_frame) throw InvalidOperationError("A frame cannot run inside a frame");
  loop.in_frame = true;
  // Also clears the flag when something below throws; otherwise each later frame would be refused.
  const ScopeExit leave([&] { loop.in_frame = false; });
  FrameClock& clock = Get<FrameClock>();
  Lifecycle& components = Get<Lifecycle>();
  TaskScheduler& tasks = Get<TaskScheduler>();

  clock.BeginFrame();
  loop.Run(Phase::Input);
  loop.Run(Phase::Network);
  MainThread::RunPosted();
  components.RunStarts();
  loop.Run(Phase::Events);
  // This must run until false, or Update would see the fixed step's length as DeltaTime.
  while (clock.NextFixedStep()) {
    components.Run(FrameCallback::FixedUpdate);
    loop.Run(Phase::Physics);
  }
  components.Run(FrameCallback::Update);
  tasks.Resume(ResumePoint::AfterUpdate);
  loop.Run(Phase::Animation);
  components.Run(FrameCallback::LateUpdate);
  loop.Run(Phase::Layout);
  loop.Run(Phase::Render);
  tasks.Resume(ResumePoint::EndOfFrame);
  components.DestroyDue();
  components.FreeDestroyed();
  // After both Resume calls, so a task that failed earlier in the frame could still be awaited by
  // those resumed there before its error is reported.
  tasks.ReportFailures();
}

}  // namespace Engine
