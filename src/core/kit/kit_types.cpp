/*
 * Describes the kit's C++ classes to the type registry, binding each member to the name by which
 * scripts reach it. RegisterKitTypes is the way in: it runs the Describe helpers and then the
 * other Register functions on the same registry. Most members are bound directly; small adapters
 * stand between where a log call or an overloaded Notify has no signature that can be bound as it
 * is. The quoted names are a contract of their own: renaming a C++ member leaves them as they
 * were, while changing one breaks whoever uses it.
 */
#include "core/kit/kit_types.h"

#include "core/kit/events/event_dispatcher.h"
#include "core/kit/logging/lumo_log.h"
#include "core/kit/settings/applet.h"
#include "core/kit/settings/build_infos.h"
#include "core/kit/settings/config.h"
#include "core/kit/settings/local_json.h"
#include "core/kit/utilities/optimize_lua_gc.h"
#include "platform/reflect/describe.h"
#include "platform/reflect/format_values.h"
#include "platform/render/importers.h"
#include "platform/scene/scene_types.h"

using namespace Engine;
using namespace Match3;

namespace LumoKit {
namespace {

void DescribeSettings(TypeRegistry& types) {
  types.Class<BuildInfos, Asset>("Match3.BuildInfos")
      .With(Importer{{".json"}, &ImportDescribed<BuildInfos>})
      .Field<&BuildInfos::production>("production")
      .Field<&BuildInfos::cheat>("cheat")
      .Field<&BuildInfos::buildTime>("buildTime")
      .Field<&BuildInfos::buildCode>("buildCode")
      .Field<&BuildInfos::buildHash>("buildHash")
      .Field<&BuildInfos::gameServer>("gameServer");

  using Settings = IChangableConfiguration;
  // The accessors are described once, on the interface. LocalJson names it as its base below and
  // so repeats none of them.
  types.Class<Settings>("LumoKit.IChangableConfiguration")
      .Method<&Settings::GetBool>("GetBool")
      .Method<&Settings::SetBool>("SetBool")
      .Method<&Settings::GetInt>("GetInt")
      .Method<&Settings::SetInt>("SetInt")
      .Method<&Settings::GetFloat>("GetFloat")
      .Method<&Settings::SetFloat>("SetFloat")
      .Method<&Settings::GetString>("GetString")
      .Method<&Settings::SetString>("SetString")
      .Method<&Settings::HasKey>("HasKey")
      .Method<&Settings::Load>("Load")
      .Method<&Settings::Save>("Save");
  // Two ways to make one: from a string alone, or from another LocalJson followed by a string.
  types.Class<LocalJson, Settings>("LumoKit.LocalJson")
      .Constructor<std::string>()
      .Constructor<std::shared_ptr<LocalJson>, std::string>();

  // The first three are bound as plain fields. The others are bound to functions that are given
  // without a setter, so they can be read but not assigned.
  types.StaticClass("Match3.Config")
      .Field<&Config::OssFolder>("OssFolder")
      .Field<&Config::ChannelProd>("ChannelProd")
      .Field<&Config::ChannelTest>("ChannelTest")
      .StaticProperty<&Config::PlatformName>("PlatformName")
      .StaticProperty<&Config::StreamingDirectory>("StreamingDirectory")
      .StaticProperty<&Config::PersistentDirectory>("PersistentDirectory")
      .StaticProperty<&Config::OssDomain>("OssDomain")
      .StaticProperty<&Config::CdnDomain>("CdnDomain")
      .StaticProperty<&Config::OssBucket>("OssBucket")
      .StaticProperty<&Config::OssRoot>("OssRoot")
      .StaticProperty<&Config::CdnRoot>("CdnRoot");

  // A property with one function can only be read. HotUpdateEnable, LogType and LogMore name a
  // second function, the setter, and are the ones here that can be assigned. A new setting that
  // scripts may change needs both.
  types.StaticClass("Match3.Applet")
      .Static<&Applet::Initialize>("Initialize")
      .StaticProperty<&Applet::LocalConfiguration>("LocalConfiguration")
      .StaticProperty<&Applet::Platform>("Platform")
      .StaticProperty<&Applet::StreamingDirectory>("StreamingDirectory")
      .StaticProperty<&Applet::PersistentDirectory>("PersistentDirectory")
      .StaticProperty<&Applet::PersistentAssetsDirectory>("PersistentAssetsDirectory")
      .StaticProperty<&Applet::BuildTime>("BuildTime")
      .StaticProperty<&Applet::BuildCode>("BuildCode")
      .StaticProperty<&Applet::BuildHash>("BuildHash")
      .StaticProperty<&Applet::DeviceId>("DeviceId")
      .StaticProperty<&Applet::GameCheat>("GameCheat")
      .StaticProperty<&Applet::GameServer>("GameServer")
      .StaticProperty<&Applet::GameProduction>("GameProduction")
      .StaticProperty<&Applet::LaunchTime>("LaunchTime")
      .StaticProperty<&Applet::PaymentServer>("PaymentServer")
      .StaticProperty<&Applet::PmtServer>("PmtServer")
      .StaticProperty<&Applet::PmtServerList>("PmtServerList")
      .StaticProperty<&Applet::PmtSecret>("PmtSecret")
      .StaticProperty<&Applet::SdkProduction>("SdkProduction")
      .StaticProperty<&Applet::TestUrl>("TestUrl")
      .StaticProperty<&Applet::Timestamp>("Timestamp")
      .StaticProperty<&Applet::TimestampMs>("TimestampMs")
      .StaticProperty<&Applet::HotUpdateEnable, &Applet::SetHotUpdateEnable>("HotUpdateEnable")
      .StaticProperty<&Applet::LogType, &Applet::SetLogType>("LogType")
      .StaticProperty<&Applet::LogMore, &Applet::SetLogMore>("LogMore");
}

// The engine's log has no place for a context object, so one that a script passes is not shown.
template <LogType kType>
void WriteValue(const Value& message, const Value& /*context*/) {
  // Asked before ToString, so that a disabled log does not pay for turning the value into text.
  if (LumoLog::IsEnabled()) LumoLog::Write(kType, message.ToString());
}

// The severity is a template argument because the registry binds a function with its
// script-visible parameters: each severity becomes a function of its own, and the script passes
// only the format and its values.
template <LogType kType>
void WriteFormat(std::string_view format, Arguments arguments) {
  // While the log is off the format is not even looked at, so a mistake in it shows only once the
  // log is on.
  if (LumoLog::IsEnabled()) LumoLog::Write(kType, FormatValues(format, arguments));
}

void DescribeLog(TypeRegistry& types) {
  // Exception is bound to the very function that serves Error, so an exception is written as its
  // text with the severity Error. Debug writes with LogType::Log.
  types.StaticClass("LumoKit.LumoLog")
      .Static<&LumoLog::IsEnabled>("IsEnabled")
      .Static<&WriteValue<LogType::Log>>("Debug")
      .Static<&WriteFormat<LogType::Log>>("DebugFormat")
      .Static<&WriteValue<LogType::Warning>>("Warning")
      .Static<&WriteFormat<LogType::Warning>>("WarningFormat")
      .Static<&WriteValue<LogType::Error>>("Error")
      .Static<&WriteFormat<LogType::Error>>("ErrorFormat")
      .Static<&WriteValue<LogType::Error>>("Exception");
}

void DescribeEvents(TypeRegistry& types) {
  using Core::EventDispatcher;
  using Name = const std::string&;
  // Await is left out on purpose of its contract: it is meant for host code, so handlers that come
  // through this description are always skipped after an error.
  types.StaticClass("Match3.Core.EventDispatcher")
      .Static<&EventDispatcher::Register>("Register")
      .Static<&EventDispatcher::Unregister>("Unregister")
      .StaticProperty<&EventDispatcher::BeforeNotify>("BeforeNotify")
      .StaticProperty<&EventDispatcher::AfterNotify>("AfterNotify")
      .Static<[](Name name, std::shared_ptr<Supports::EventArgs> args) {
        // Notify is overloaded, so its bare address would not say which one is meant. A lambda
        // without captures settles the signature and can still be a template argument. The name
        // arrives by reference and is copied into the parameter that Notify takes by value.
        EventDispatcher::Notify(name, std::move(args));
      }>("Notify")
      .Static<[](Name name, int32_t code, std::optional<std::string> info, List<Value> args) {
        // Shares its name with the entry above and differs in the number of parameters, four
        // against two. The behaviour differs too: this form does nothing for a name that was never
        // registered, whereas the other runs the hooks even then.
        EventDispatcher::Notify(name, code, std::move(info), std::move(args));
      }>("Notify");
}

}  // namespace

void RegisterKitTypes(TypeRegistry& types) {
  // Handed over as a function rather than called like the ones below, which leaves running it to
  // the registry.
  types.Include(&RegisterSceneTypes);
  DescribeSettings(types);
  DescribeLog(types);
  DescribeEvents(types);
  types.StaticClass("Match3.OptimizeLuaGC")
      .Static<&OptimizeLuaGC::CacheString>("CacheString")
      .Static<&OptimizeLuaGC::GetString>("GetString");
  RegisterServiceTypes(types);
  RegisterSdkValueTypes(types);
  RegisterQuasiTypes(types);
}

}  // namespace LumoKit
