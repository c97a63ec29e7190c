/*
 * Enters the proxy classes and their helpers in the type registry, each under the name that
 * scripts use for it. RegisterProxyTypes first describes UIEventListener and then calls
 * DescribeListener once for each kind of listener, which adds to that same class. The particle,
 * animation, scroller and web types follow, and last the engine conveniences. The names are plain
 * strings, apart from the C++ names, so renaming a C++ member leaves the scripts working while
 * changing a string does not.
 */
#include "platform/net/web_request.h"
#include "platform/reflect/adds_listener.h"
#include "platform/reflect/describe.h"
#include "script_api/engine_ext.h"
#include "script_api/proxies/animation_event_proxy.h"
#include "script_api/proxies/lua_scroller.h"
#include "script_api/proxies/particle_proxy.h"
#include "script_api/proxies/ui_event_listener.h"
#include "script_api/proxies/web_proxies.h"
#include "script_api/script_api_types.h"

using namespace Engine;
using namespace Match3;
using namespace Match3::Lua::Proxy;
using LumoKit::EngineExt;

namespace ScriptApi {
namespace {

// Builds all the names from kind: "Click" gives the class Match3.ClickListener with the field
// onClick, and the functions AddClick and RemoveClick on UIEventListener. The kind must therefore
// fit the listener type, which the compiler cannot check.
template <class Listener>
void DescribeListener(TypeRegistry& types, const std::string& kind) {
  types.Class<Listener, EventTrigger>("Match3." + kind + "Listener").template Field<&Listener::callbacks>("on" + kind);
  types.Extend<UIEventListener>()
      .Static<&UIEventListener::Add<Listener>>("Add" + kind)
      .With(AddsListener{})
      .template Static<&UIEventListener::Remove<Listener>>("Remove" + kind);
}

// Encrypt and Decrypt are names that the scripts call; this build has no cipher behind them, and they answer nil.
std::optional<Bytes> NoCipher(Arguments) { return std::nullopt; }

}  // namespace

void RegisterProxyTypes(TypeRegistry& types) {
  types.Class<UIEventListener, EventTrigger>("Match3.UIEventListener");
  DescribeListener<ClickListener>(types, "Click");
  DescribeListener<DownListener>(types, "Down");
  DescribeListener<EnterListener>(types, "Enter");
  DescribeListener<ExitListener>(types, "Exit");
  DescribeListener<UpListener>(types, "Up");
  DescribeListener<DragListener>(types, "Drag");

  types.Class<AnimationEventProxy, Component>("Match3.Lua.Proxy.AnimationEventProxy")
      .Field<&AnimationEventProxy::guiSkeletonList>("guiSkeletonList")
      .Field<&AnimationEventProxy::onEvent>("onEvent")
      .Method<&AnimationEventProxy::OnSkeletonEvent>("OnSkeletonEvent")
      .Method<&AnimationEventProxy::OnAnimationEvent>("OnAnimationEvent");
  // Particles is entered as a property although it is a method, so reading it for the first time
  // makes the search that Play and Pause then reuse. HostOnly() is repeated after each member.
  types.Class<ParticleProxy, Component>("Match3.Lua.Proxy.ParticleProxy")
      .Property<&ParticleProxy::Particles>("Particles")
      .HostOnly()
      .Method<&ParticleProxy::Play>("Play")
      .HostOnly()
      .Method<&ParticleProxy::Pause>("Pause")
      .HostOnly();

  // The two OPTIMIZE fields can be set through the registry, and the methods entered here honour
  // them too: with OPTIMIZE_CELL_COUNT at 20, GetNumberOfCells answers 20 without calling the
  // script's function.
  types.Class<LuaScrollerDelegate, ListDataSource>("Match3.Lua.Proxy.LuaScrollerDelegate")
      .Constructor<std::shared_ptr<Table>, std::optional<std::string>>()
      .Field<&LuaScrollerDelegate::OPTIMIZE_CELL_COUNT>("OPTIMIZE_CELL_COUNT")
      .Field<&LuaScrollerDelegate::OPTIMIZE_CELL_SIZE>("OPTIMIZE_CELL_SIZE")
      .Method<&LuaScrollerDelegate::GetNumberOfCells>("GetNumberOfCells")
      .Method<&LuaScrollerDelegate::GetCellViewSize>("GetCellViewSize")
      .Method<&LuaScrollerDelegate::GetCellView>("GetCellView");
  types.Class<LuaScrollerCellView, CellView>("Match3.Lua.Proxy.LuaScrollerCellView")
      .Field<&LuaScrollerCellView::Script>("Script")
      .Transient();

  types.Class<LuaCertificateHandler, CertificateHandler>("Match3.Lua.Proxy.LuaCertificateHandler").Constructor<>();
  types.StaticClass("Match3.Lua.Proxy.SystemInvokeProxy")
      .Static<&SystemInvokeProxy::UriToLocalFile>("UriToLocalFile")
      .Static<&SystemInvokeProxy::UriToLocalFileFull>("UriToLocalFileFull");
  // Encrypt and Decrypt share one function, which ignores its arguments. A caller gets no bytes
  // back, not even its input unchanged, and has to allow for that.
  types.StaticClass("LumoKit.EngineExt")
      .Static<&EngineExt::NewHttpPost>("NewHttpPost")
      .Static<&EngineExt::NewHttpPostBytes>("NewHttpPostBytes")
      .Static<&EngineExt::TweenRestart>("TweenRestart")
      .Static<&EngineExt::TweenPlayBackwards>("TweenPlayBackwards")
      .Static<&NoCipher>("Encrypt")
      .Static<&NoCipher>("Decrypt");
}

}  // namespace ScriptApi
