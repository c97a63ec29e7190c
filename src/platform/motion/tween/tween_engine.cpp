/*
 * Owns the tweens of each engine and steps them once per Animation phase. Start fills in what a
 * tween needs from its engine, stores it and gives out a handle. Killing only marks a tween and
 * counts it; the list shrinks solely at the end of Update, so loops over it can run callbacks that
 * start or kill tweens.
 */
#include "platform/motion/tween/tween_engine.h"

#include "platform/base/log.h"
#include "platform/motion/tween/tween_state.h"
#include "platform/scene/time.h"
#include "platform/script/script_environment.h"

namespace Engine {
namespace {

// Gives each letter a type of its own, by which World::Get tells the two engines apart.
template <char Name>
struct Instance final : TweenEngine {};

}  // namespace

TweenEngine& TweenEngine::A() { return World::Get<Instance<'A'>>(); }

TweenEngine& TweenEngine::B() { return World::Get<Instance<'B'>>(); }

TweenEngine::TweenEngine() {
  World::OnPhase(Phase::Animation, [this] { Update(); });
}

TweenEngine::~TweenEngine() = default;

void TweenEngine::Reserve(size_t tweens, size_t sequences) { tweens_.reserve(tweens + sequences); }

Tween TweenEngine::Start(std::unique_ptr<TweenState> tween, Ref<Object> target) {
  tween->engine_ = this;
  tween->scripted_ = ScriptEnvironment::IsAnyRunning();
  tween->target_ = target.GetHandle();
  // The formula is fixed here, so a later change of DefaultEase does not reach tweens that already
  // exist.
  tween->ease_ = FormulaOrDefault(Ease::Unset);
  return Tween(tweens_.emplace_back(std::move(tween))->GetHandle());
}

EaseFunction TweenEngine::FormulaOrDefault(Ease ease) const {
  if (const EaseFunction formula = FormulaOf(ease)) return formula;
  // DefaultEase may itself have no formula. The fallback keeps the result from being null, which
  // matters because Eased calls it unchecked.
  return FormulaOf(FormulaOf(DefaultEase) ? DefaultEase : Ease::OutQuad);
}

void TweenEngine::Update() {
  const float scaled = Time::DeltaTime(), unscaled = Time::UnscaledDeltaTime();
  // The count is taken beforehand, so tweens started by callbacks wait for the next frame. Access
  // is by index because such a start may move the list's storage; the states themselves stay in
  // place.
  for (size_t i = 0, count = tweens_.size(); i < count; ++i) {
    TweenState& tween = *tweens_[i];
    // A setter that fails would fail in every frame.
    if (!CatchAndLog([&] { tween.Advance(scaled, unscaled); })) tween.Kill();
  }
  if (std::exchange(dead_, 0) > 0) std::erase_if(tweens_, [](const auto& tween) { return tween->dead_; });
}

template <class Matches>
int32_t TweenEngine::KillWhere(bool complete, Matches matches) {
  int32_t reached = 0;
  for (size_t i = 0, count = tweens_.size(); i < count; ++i) {
    TweenState& tween = *tweens_[i];
    // A callback of an earlier match may have killed this one already, and it must not be counted
    // again.
    if (tween.dead_ || !matches(tween)) continue;
    ++reached;
    if (complete) tween.Complete();
    tween.Kill();
  }
  return reached;
}

int32_t TweenEngine::KillTarget(Ref<Object> target, bool complete) {
  const Handle handle = target.GetHandle();
  // Tweens without a target hold an unset handle, so a null target would match all of them.
  return handle.IsSet() ? KillWhere(complete, [&](const TweenState& tween) { return tween.target_ == handle; }) : 0;
}

int32_t TweenEngine::KillId(std::string_view id, bool complete) {
  // A tween may have extras without having an id, and an empty id would match it.
  if (id.empty()) return 0;
  return KillWhere(complete, [&](const TweenState& tween) { return tween.extras_ && tween.extras_->id == id; });
}

int32_t TweenEngine::KillAll(bool complete) {
  return KillWhere(complete, [](const TweenState&) { return true; });
}

int32_t TweenEngine::KillScripted(bool complete) {
  return KillWhere(complete, [](const TweenState& tween) { return tween.scripted_; });
}

}  // namespace Engine
