/*
 * Steps the enabled clip players in the Animation phase from one roster. A player joins when it is
 * enabled, and leaves only at the end of a step that finds it disabled or gone; `on_roster_` keeps
 * it from being listed twice if it is enabled again before that.
 */
#include "platform/motion/clips/clip_player.h"

#include "platform/base/format.h"
#include "platform/base/log.h"
#include "platform/motion/clips/animation_clip.h"
#include "platform/scene/scene_object.h"
#include "platform/scene/time.h"

namespace Engine {

struct ClipPlayer::Roster {
  Roster() {
    World::OnPhase(Phase::Animation, [this] { Step(); });
  }

  void Step() {
    // Goes by index up to the old count, because a callback may enable further players and make
    // the vector grow. Those are first stepped in the next phase.
    for (size_t i = 0, count = players.size(); i < count; ++i) {
      ClipPlayer* player = players[i].Get();
      if (player && player->IsActiveAndEnabled()) CatchAndLog([&] { player->Animate(Time::DeltaTime()); });
    }
    std::erase_if(players, [](Ref<ClipPlayer> player) {
      if (player) player->on_roster_ = player->IsActiveAndEnabled();
      return !player || !player->on_roster_;
    });
  }

  std::vector<Ref<ClipPlayer>> players;
};

void ClipPlayer::OnEnable() {
  if (!std::exchange(on_roster_, true)) World::Get<Roster>().players.emplace_back(this);
}

void ClipPlayer::Send(const std::vector<AnimationEvent>& events) {
  for (const AnimationEvent& event : events) {
    // Asked before each event, since the one before may have destroyed or deactivated the object.
    if (!IsAlive() || !GetObject().ActiveInHierarchy()) return;
    CatchAndLog([&] {
      if (GetObject().SendMessage(event.Function, event.Argument)) return;
      Log::Warning(Format("No component of '{0}' takes the animation event '{1}'", Name(), event.Function));
    });
  }
}

}  // namespace Engine
