/*
 * Describes the service layer to the type registry: the service interfaces, the operations, the
 * components that implement the services, and the remote log. Classes name their interfaces as
 * bases and do not list the inherited methods again, so a method added to an interface is
 * registered once, with that interface. Lambdas adapt the signatures that a script cannot use as
 * they are, such as a coroutine, an optional body, an overload or an atomic flag.
 */
#include "core/kit/kit_types.h"
#include "core/kit/logging/remote_log_client.h"
#include "core/kit/network/io.h"
#include "core/kit/network/network_service.h"
#include "core/kit/network/network_state_service.h"
#include "core/kit/operations/operation.h"
#include "core/kit/operations/operation_service.h"
#include "platform/net/net_types.h"
#include "platform/net/web_request.h"
#include "platform/reflect/describe.h"
#include "platform/scene/scene_object.h"
#include "platform/scene/script_task.h"

using namespace Engine;

namespace LumoKit {
namespace {

// None of the types described here registers a constructor. A script works with an instance that
// it is given, for example by Services.Retrieve.
void DescribeInterfaces(TypeRegistry& types) {
  types.Class<IService>("LumoKit.IService");
  // Scripts see shorter names than C++ does: RegisterValue is "Register" and RetrieveValue is
  // "Retrieve".
  types.StaticClass("LumoKit.Services")
      .Static<&Services::RegisterValue>("Register")
      .Static<&Services::RetrieveValue>("Retrieve");

  types.Class<IOperationService, IService>("LumoKit.IOperationService")
      .Method<&IOperationService::StartOperation>("StartOperation");
  types.Class<ICoroutineService, IService>("LumoKit.ICoroutineService")
      .Method<[](ICoroutineService& service, std::shared_ptr<Callable> step /*function() -> wait: any*/) {
        // A script passes a plain function, not a C++ coroutine. RunScriptSteps turns it into the
        // coroutine that the service expects, and the function is moved into that call because
        // nothing here needs it afterwards.
        return service.StartCoroutine(RunScriptSteps(std::move(step)));
      }>("StartCoroutine")
      .Method<&ICoroutineService::StopCoroutine>("StopCoroutine")
      .Method<&ICoroutineService::StopAllCoroutines>("StopAllCoroutines");
  types.Class<IHttpService, IService>("LumoKit.IHttpService")
      .Method<&IHttpService::HttpGet>("HttpGet")
      .Method<[](IHttpService& http, const std::string& url, std::optional<Bytes> body, HttpResult result) {
        // An absent body is posted as an empty one, so a script may leave it out although HttpPost
        // itself takes bytes and not an optional.
        http.HttpPost(url, body.value_or(""), std::move(result));
      }>("HttpPost")
      .Method<&IHttpService::Request>("Request")
      .Method<&IHttpService::DownloadSync>("DownloadSync");

  using Network = INetworkStateService;
  // A listener can be removed by its number or by the listener itself. Both forms share one name,
  // and each lambda states its parameter type, because a bare pointer to the overloaded method
  // would not say which is meant.
  types.Class<Network, IService>("LumoKit.INetworkStateService")
      .Property<&Network::StateCode>("StateCode")
      .Property<&Network::Connected>("Connected")
      .Method<&Network::AddStateChangeListener>("AddStateChangeListener")
      .Method<[](Network& service, int32_t id) { service.RemoveStateChangeListener(id); }>("RemoveStateChangeListener")
      .Method<[](Network& service, const Network::Listener& listener) { service.RemoveStateChangeListener(listener); }>(
          "RemoveStateChangeListener");

  // The figures are registered with getters alone, so a script can read them but not assign them.
  // Toggle is the one method.
  types.Class<IProfilingService, IService>("LumoKit.IProfilingService")
      .Property<&IProfilingService::FrameTime>("FrameTime")
      .Property<&IProfilingService::FPS>("FPS")
      .Property<&IProfilingService::GCMemory>("GCMemory")
      .Property<&IProfilingService::SystemMemory>("SystemMemory")
      .Property<&IProfilingService::Batches>("Batches")
      .Property<&IProfilingService::SetPassCalls>("SetPassCalls")
      .Property<&IProfilingService::StatsText>("StatsText")
      .Method<&IProfilingService::Toggle>("Toggle");
  types.Class<IOssService, IService>("LumoKit.IOssService")
      .Method<&IOssService::ListObjects>("ListObjects")
      .Method<&IOssService::PostObject>("PostObject")
      .Method<&IOssService::PostObjectBytes>("PostObjectBytes");
}

void DescribeOperations(TypeRegistry& types) {
  types.Class<IOperation>("LumoKit.IOperation")
      .Property<&IOperation::IsDone>("IsDone")
      .Method<&IOperation::Start>("Start")
      .Method<&IOperation::Update>("Update")
      .Method<&IOperation::Finish>("Finish");

  using Callback = const Operation::Callback&;
  types.Enum<Operation::EStatus>("LumoKit.Operation.EStatus");
  // Status, result and progress have getters only, so a script cannot assign them and reports an
  // outcome through SetSuccess or SetFailure. Completed is registered as a pair of add and remove
  // functions, which lets a script subscribe without handing it the callback list itself.
  types.Class<Operation, IOperation>("LumoKit.Operation")
      .Property<&Operation::Status>("Status")
      .Property<&Operation::IsRunning>("IsRunning")
      .Property<&Operation::IsSuccess>("IsSuccess")
      .Property<&Operation::IsFailure>("IsFailure")
      .Property<&Operation::ErrorCode>("ErrorCode")
      .Property<&Operation::ErrorInfo>("ErrorInfo")
      .Property<&Operation::Object>("Object")
      .Property<&Operation::Progress>("Progress")
      .Field<&Operation::Magic>("Magic")
      .Event<[](Operation& self, Callback callback) { self.Completed().Add(callback); },
             [](Operation& self, Callback callback) { self.Completed().Remove(callback); }>("Completed")
      .Method<&Operation::Perform>("Perform")
      .Method<&Operation::SetSuccess>("SetSuccess")
      .Method<&Operation::SetFailure>("SetFailure")
      .Method<&Operation::Clear>("Clear")
      .Method<&Operation::Abort>("Abort");

  // StartOperation is not listed because it comes with IOperationService, which is named as a
  // base.
  types.Class<OperationService, Component, IOperationService>("LumoKit.OperationService")
      .Static<&OperationService::Launch>("Launch")
      .StaticProperty<&OperationService::DefaultService>("DefaultService")
      .Method<&OperationService::DestroyAll>("DestroyAll");
}

void DescribeNetwork(TypeRegistry& types) {
  // One component provides both coroutines and HTTP. Those methods come from its two interfaces,
  // so only the static Launch is added here.
  types.Class<NetworkService, Component, ICoroutineService, IHttpService>("LumoKit.NetworkService")
      .Static<&NetworkService::Launch>("Launch");
  types.Class<NetworkStateService, Component, INetworkStateService>("LumoKit.NetworkStateService")
      .Field<&NetworkStateService::OK>("OK")
      .Field<&NetworkStateService::NR>("NR")
      .Static<&NetworkStateService::Launch>("Launch");
  // Registered with its base but without members of its own, so scripts see it just as a
  // Component.
  types.Class<AssetUpdate::IO, Component>("AssetUpdate.IO");
}

template <std::atomic<bool> RemoteLogClient::* kFlag>
void DescribeFlag(ClassBuilder<RemoteLogClient>& builder, std::string_view name) {
  // An atomic cannot be copied in or out like a plain field, so the flag becomes a property that
  // loads and stores it. The member pointer has to be a template argument: a lambda that is itself
  // a template argument cannot capture it from a parameter.
  builder.Property<[](RemoteLogClient& client) { return (client.*kFlag).load(); },
                   [](RemoteLogClient& client, bool on) { client.*kFlag = on; }>(name);
}

void DescribeRemoteLog(TypeRegistry& types) {
  using Client = RemoteLogClient;
  // The builder is kept in a variable, unlike in the functions above, because DescribeFlag adds
  // the three capture flags to it after the chain ends.
  auto client = types.Class<Client, Component>("LumoKit.RemoteLogClient");
  client.Field<&Client::serverUrl>("serverUrl")
      .Field<&Client::feishuWebhookUrl>("feishuWebhookUrl")
      .Field<&Client::flushInterval>("flushInterval")
      .Field<&Client::flushThreshold>("flushThreshold")
      .StaticProperty<&Client::Instance>("Instance")
      .Static<&Client::IsEnabled>("IsEnabled")
      .Static<&Client::Launch>("Launch")
      .Static<&Client::StartSession>("StartSession")
      .Static<&Client::SendLogFromLua>("SendLogFromLua")
      .Static<&Client::SendCustomLog>("SendCustomLog")
      .Static<&Client::Flush>("Flush")
      .Static<&Client::IsInternalLog>("IsInternalLog")
      .Static<&Client::MapLogType>("MapLogType")
      .Static<&Client::Shorten>("Shorten")
      .Static<&Client::EscapeJson>("EscapeJson")
      .Method<&Client::StartWithUid>("StartWithUid")
      .Method<&Client::SendLog>("SendLog")
      .Method<&Client::FlushNow>("FlushNow")
      .Method<&Client::NotifyFeishu>("NotifyFeishu")
      .Method<&Client::GetUid>("GetUid")
      .Method<&Client::GetSessionId>("GetSessionId");
  DescribeFlag<&Client::captureLog>(client, "captureLog");
  DescribeFlag<&Client::captureWarning>(client, "captureWarning");
  DescribeFlag<&Client::captureError>(client, "captureError");
}

}  // namespace

void RegisterServiceTypes(TypeRegistry& types) {
  // Hands over the function's address and does not call it, so it is the registry that runs
  // RegisterNetTypes.
  types.Include(&RegisterNetTypes);
  // Described before the rest because later classes name these interfaces as bases:
  // OperationService names IOperationService, and NetworkService names ICoroutineService and
  // IHttpService.
  DescribeInterfaces(types);
  DescribeOperations(types);
  DescribeNetwork(types);
  DescribeRemoteLog(types);
}

}  // namespace LumoKit
