#include "platform/motion/motion_types.h"
#include "platform/motion/tween/designer_tween.h"
#include "platform/reflect/describe.h"
#include "platform/render/sprite_renderer.h"
#include "platform/ui/canvas_group.h"
#include "platform/ui/graphics/graphic.h"

namespace Engine {
namespace {

template <class Target, class End>
using Starter = Tween (TweenEngine::*)(Ref<Target>, End, float);

// A setting gives its handle back as what it was, so that a sequence stays one along a script's chain.
template <class Self, auto Setting>
struct Chained;

template <class Self, class... Args, Tween (Tween::*Setting)(Args...) const>
struct Chained<Self, Setting> {
  static Self Call(const Self& self, Args... arguments) {
    (self.*Setting)(arguments...);
    return self;
  }
};

template <class T>
ClassBuilder<T> WithSettings(ClassBuilder<T> builder) {
  return builder.template Method<&Chained<T, &Tween::SetEase>::Call>("SetEase")
      .template Method<&Chained<T, &Tween::SetCurve>::Call>("SetCurve")
      .template Method<&Chained<T, &Tween::SetDelay>::Call>("SetDelay")
      .template Method<&Chained<T, &Tween::SetLoops>::Call>("SetLoops")
      .Defaults(LoopType::Restart)
      .template Method<&Chained<T, &Tween::SetUnscaled>::Call>("SetUnscaled")
      .Defaults(true)
      .template Method<&Chained<T, &Tween::SetAutoKill>::Call>("SetAutoKill")
      .Defaults(true)
      .template Method<&Chained<T, &Tween::SetTarget>::Call>("SetTarget")
      .template Method<&Chained<T, &Tween::SetId>::Call>("SetId")
      .template Method<&Chained<T, &Tween::OnStart>::Call>("OnStart")
      .template Method<&Chained<T, &Tween::OnUpdate>::Call>("OnUpdate")
      .template Method<&Chained<T, &Tween::OnComplete>::Call>("OnComplete")
      .template Method<&Chained<T, &Tween::Play>::Call>("Play")
      .template Method<&Chained<T, &Tween::PlayBackwards>::Call>("PlayBackwards")
      .template Method<&Chained<T, &Tween::Pause>::Call>("Pause");
}

void RegisterHandles(TypeRegistry& types) {
  WithSettings(types.Class<Tween>("Engine.Tween"))
      .Method<&Tween::Rewind>("Rewind")
      .Method<&Tween::Restart>("Restart")
      .Method<&Tween::Complete>("Complete")
      .Method<&Tween::Kill>("Kill")
      .Defaults(false)
      .Method<&Tween::IsActive>("IsActive")
      .Method<&Tween::IsPlaying>("IsPlaying")
      .Method<&Tween::IsComplete>("IsComplete")
      .Method<&Tween::Duration>("Duration")
      .Method<&Tween::Elapsed>("Elapsed")
      .Static<[](Tween a, Tween b) { return a == b; }>(Operator::kEqual);
  WithSettings(types.Class<Sequence, Tween>("Engine.Sequence"))
      .Method<&Sequence::Append>("Append")
      .Method<&Sequence::AppendInterval>("AppendInterval")
      .Method<&Sequence::AppendCallback>("AppendCallback")
      .Method<&Sequence::Join>("Join")
      .Method<&Sequence::Insert>("Insert")
      .Method<&Sequence::InsertCallback>("InsertCallback");
}

void RegisterEngine(TypeRegistry& types) {
  using T = TweenEngine;
  types.Class<T>("Engine.TweenEngine")
      .StaticProperty<[] { return &T::A(); }>("A")
      .StaticProperty<[] { return &T::B(); }>("B")
      .Field<&T::DefaultEase>("DefaultEase")
      .Property<&T::ActiveCount>("ActiveCount")
      .Method<&T::Move>("Move")
      .Method<&T::LocalMove>("LocalMove")
      .Method<Starter<Transform, Vector3>{&T::Scale}>("Scale")
      .Method<Starter<Transform, float>{&T::Scale}>("Scale")
      .Method<&T::AnchoredMove>("AnchoredMove")
      .Method<&T::MoveAxis>("MoveAxis")
      .Method<&T::LocalMoveAxis>("LocalMoveAxis")
      .Method<&T::ScaleAxis>("ScaleAxis")
      .Method<&T::AnchoredMoveAxis>("AnchoredMoveAxis")
      .Method<Starter<Transform, Vector3>{&T::Rotate}>("Rotate")
      .Method<Starter<Transform, Vector3>{&T::LocalRotate}>("LocalRotate")
      .Method<Starter<CanvasGroup, float>{&T::Fade}>("Fade")
      .Method<Starter<Graphic, float>{&T::Fade}>("Fade")
      .Method<Starter<SpriteRenderer, float>{&T::Fade}>("Fade")
      .Method<Starter<Graphic, Color>{&T::Tint}>("Tint")
      .Method<Starter<SpriteRenderer, Color>{&T::Tint}>("Tint")
      .Method<&T::Path>("Path")
      .Defaults(PathType::Linear, false)
      .Method<&T::Shake>("Shake")
      .Defaults(10, 90, true)
      .Method<&T::To>("To")
      .Method<static_cast<Tween (T::*)(float, float, float, Action<float>)>(&T::Between)>("Between")
      .Method<&T::NewSequence>("NewSequence")
      .Method<&T::KillTarget>("KillTarget")
      .Defaults(false)
      .Method<&T::KillId>("KillId")
      .Defaults(false)
      .Method<&T::KillAll>("KillAll")
      .Defaults(false);
}

void RegisterComponents(TypeRegistry& types) {
  types.Class<DesignerTween, Component>("Engine.DesignerTween")
      .Field<&DesignerTween::Id>("Id")
      .Field<&DesignerTween::Duration>("Duration")
      .Field<&DesignerTween::Delay>("Delay")
      .Field<&DesignerTween::Ease>("Ease")
      .Field<&DesignerTween::Curve>("Curve")
      .Field<&DesignerTween::Loops>("Loops")
      .Field<&DesignerTween::LoopType>("LoopType")
      .Field<&DesignerTween::Relative>("Relative")
      .Field<&DesignerTween::Unscaled>("Unscaled")
      .Field<&DesignerTween::AutoPlay>("AutoPlay")
      .Field<&DesignerTween::AutoKill>("AutoKill")
      .Field<&DesignerTween::OnComplete>("OnComplete")
      .Property<&DesignerTween::GetTween>("Tween")
      .Method<&DesignerTween::Play>("Play")
      .Method<&DesignerTween::PlayBackwards>("PlayBackwards")
      .Method<&DesignerTween::Pause>("Pause")
      .Method<&DesignerTween::Restart>("Restart")
      .Method<&DesignerTween::Rewind>("Rewind")
      .Method<&DesignerTween::Kill>("Kill");
  types.Class<TweenAnimation, DesignerTween>("Engine.TweenAnimation")
      .Field<&TweenAnimation::Kind>("Kind")
      .Field<&TweenAnimation::EndValue>("EndValue")
      .Field<&TweenAnimation::EndColor>("EndColor");
  types.Class<TweenPath, DesignerTween>("Engine.TweenPath")
      .Field<&TweenPath::Waypoints>("Waypoints")
      .Field<&TweenPath::PathType>("PathType")
      .Field<&TweenPath::Local>("Local");
}

}  // namespace

void RegisterTweenTypes(TypeRegistry& types) {
  types.Enum<Ease>("Engine.Ease");
  types.Enum<LoopType>("Engine.LoopType");
  types.Enum<PathType>("Engine.PathType");
  types.Enum<TweenKind>("Engine.TweenKind");
  RegisterHandles(types);
  RegisterEngine(types);
  RegisterComponents(types);
}

}  // namespace Engine
