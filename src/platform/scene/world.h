// Everything that runs: the scenes, the frame loop, and the state of every subsystem. One World exists at a time, on
// the main thread; the program makes one, and so does each test.
#pragma once

#include <memory>

#include "platform/base/delegate.h"

namespace Engine {

// Where a subsystem can hook into the frame, which runs:
//
//   Input, Network, posted calls, Start, Events,
//   FixedUpdate and Physics for each fixed step that is due,
//   Update, waiting tasks and delayed calls, Animation,
//   LateUpdate, Layout, Render, end-of-frame tasks, deferred destruction.
enum class Phase { Input, Network, Events, Physics, Animation, Layout, Render };

class World {
 public:
  World();
  World(const World&) = delete;
  World& operator=(const World&) = delete;
  // Destroys every object, with its callbacks, drops the tasks, runs the OnEnd steps, then ends the states in reverse
  // order of creation.
  ~World();

  static bool Exists();

  // The world's one T, made on first use. What would otherwise be a static variable lives in such a state, so that it
  // ends in good order and each test begins afresh.
  template <class T>
  static T& Get() {
    if (!state_of<T>) {
      RequireWorld();
      std::unique_ptr<T> made(new T());
      state_of<T> = made.get();
      Adopt({made.release(), [](void* state) {
               state_of<T> = nullptr;
               delete static_cast<T*>(state);
             }});
    }
    return *state_of<T>;
  }

  // Null when nobody has asked for it yet, or when it has ended: what a destructor should use.
  template <class T>
  static T* Find() {
    return state_of<T>;
  }

  // Runs `step` in every frame, after those added before it. Its error is logged and the frame goes on. A state may
  // capture itself here: no frame runs once the states begin to end.
  static void OnPhase(Phase phase, Action<> step);

  // Runs `step` at the world's end, when the objects are gone and every state still exists: for whatever may reach any
  // state while it ends, as a script's finaliser can. What it leaves in the scene is destroyed too.
  static void OnEnd(Action<> step);

  // Takes the frame's length from the Clock.
  static void RunFrame();

 private:
  using State = std::unique_ptr<void, void (*)(void*)>;

  template <class T>
  static inline T* state_of = nullptr;

  static void RequireWorld();
  static void Adopt(State state);
};

}  // namespace Engine
