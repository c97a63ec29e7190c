/*
 * Describes to the type registry, for use by scripts, the SDK's error and session values, the
 * start-up operations with their errors, and the named events. RegisterSdkValueTypes runs one
 * describing function for each of these groups. Where a member cannot be registered directly, a
 * small template or lambda stands between: ErrorOf reads an error from the shared set, Arg reads
 * an event argument by a fixed index, and lambdas choose between overloads.
 */
#include "core/kit/events/event_args.h"
#include "core/kit/events/m3_events.h"
#include "core/kit/kit_types.h"
#include "core/kit/operations/triggers.h"
#include "core/kit/sdk_values/errors.h"
#include "core/kit/sdk_values/kq_session.h"
#include "platform/reflect/describe.h"

using namespace Engine;
using namespace brisvanegame;
using namespace Supports;

namespace LumoKit {
namespace {

void DescribeSdkValues(TypeRegistry& types) {
  // The quoted names are given apart from the C++ ones, so a member renamed in C++ can keep the
  // name that scripts already use.
  types.Class<KQError>("brisvanegame.KQError")
      .Constructor<>()
      .Field<&KQError::ErrorCode>("ErrorCode")
      .Field<&KQError::extra>("extra")
      .Field<&KQError::uniErrorCode>("uniErrorCode")
      .Field<&KQError::uniMsg>("uniMsg")
      .Field<&KQError::uniContext>("uniContext")
      .Field<&KQError::uniCause>("uniCause")
      .Field<&KQError::KQ_KQID_UNLOGIN_ERROR>("KQ_KQID_UNLOGIN_ERROR")
      .Field<&KQError::KQ_KQID_UNINITED_ERROR>("KQ_KQID_UNINITED_ERROR")
      .Field<&KQError::KQ_FAILED_TO_CREATE_WEB_REQUEST>("KQ_FAILED_TO_CREATE_WEB_REQUEST")
      .Field<&KQError::ErrorCodeTag>("ErrorCodeTag")
      .Field<&KQError::ExtraTag>("ExtraTag")
      .Field<&KQError::UniErrorCodeTag>("UniErrorCodeTag")
      .Field<&KQError::UniMsgTag>("UniMsgTag")
      .Field<&KQError::UniContextTag>("UniContextTag")
      .Field<&KQError::UniCauseTag>("UniCauseTag")
      .Static<&KQError::E>("E")
      .Method<&KQError::GetErrorCode>("GetErrorCode")
      .Method<&KQError::ToJsonString>("ToJsonString");

  types.Enum<KQAccountType>("brisvanegame.KQAccountType");
  types.Class<KQSession>("brisvanegame.KQSession")
      .Constructor<>()
      .Field<&KQSession::AccountType>("AccountType")
      .Field<&KQSession::Qvid>("Qvid")
      .Field<&KQSession::SessionKey>("SessionKey")
      .Field<&KQSession::Email>("Email")
      .Field<&KQSession::Mobile>("Mobile")
      .Field<&KQSession::SnsPlatform>("SnsPlatform")
      .Field<&KQSession::SnsId>("SnsId")
      .Field<&KQSession::SnsAccessToken>("SnsAccessToken")
      .Field<&KQSession::SnsName>("SnsName")
      .Field<&KQSession::ExpireOn>("ExpireOn");
}

template <auto kError>
Errors::Error ErrorOf() {
  // The member pointer is a template argument, so each error gets a getter of its own without
  // parameters. The result is a copy of the shared_ptr, not of the error: two reads of the same
  // property give the same object and compare equal.
  return Errors::Get().*kError;
}

void DescribeStartupOperations(TypeRegistry& types) {
  using SdkError = std::shared_ptr<KQError>;
  // SetFailure is registered three times under one name: Operation's own form, one that takes an
  // SDK error, and one that takes a step and an SDK error. The last two are lambdas because the
  // address of an overloaded method, used as a template argument, would be ambiguous.
  types.Class<OperationBase, Operation>("Supports.OperationBase")
      .Constructor<>()
      .Property<&OperationBase::Error, &OperationBase::SetError>("Error")
      .Method<&Operation::SetFailure>("SetFailure")
      .Method<[](OperationBase& self, SdkError error) { self.SetFailure(std::move(error)); }>("SetFailure")
      .Method<[](OperationBase& self, Operation& step, SdkError error) { self.SetFailure(step, std::move(error)); }>(
          "SetFailure");
  types.Class<TimeTrigger, OperationBase>("Supports.TimeTrigger").Constructor<float>();
  types.Class<NetworkConnectedTrigger, OperationBase>("Supports.NetworkConnectedTrigger").Constructor<>();

  // The codes are compile-time constants and are registered as fields. The errors are properties
  // whose getters ask the world for the set, so describing them here creates none. An error
  // without a code constant, such as M3RtmTokenNotReady with -1010, shows its code only through
  // the error object.
  types.StaticClass("Supports.Errors")
      .Field<&Errors::OkCode>("OkCode")
      .Field<&Errors::UnknownCode>("UnknownCode")
      .Field<&Errors::M3ParseSessionErrorCode>("M3ParseSessionErrorCode")
      .Field<&Errors::M3RtmTokenOutdatedCode>("M3RtmTokenOutdatedCode")
      .Field<&Errors::RtmLoginExceptionCode>("RtmLoginExceptionCode")
      .StaticProperty<&ErrorOf<&Errors::Ok>>("Ok")
      .StaticProperty<&ErrorOf<&Errors::UnknownError>>("UnknownError")
      .StaticProperty<&ErrorOf<&Errors::M3ParseSessionError>>("M3ParseSessionError")
      .StaticProperty<&ErrorOf<&Errors::M3RtmTokenNotReady>>("M3RtmTokenNotReady")
      .StaticProperty<&ErrorOf<&Errors::M3RtmTokenOutdated>>("M3RtmTokenOutdated")
      .StaticProperty<&ErrorOf<&Errors::QvAccountNotReady>>("QvAccountNotReady")
      .StaticProperty<&ErrorOf<&Errors::RtmUidNotNumerical>>("RtmUidNotNumerical")
      .StaticProperty<&ErrorOf<&Errors::RtmTokenIsNull>>("RtmTokenIsNull")
      .StaticProperty<&ErrorOf<&Errors::RtmCreateClientFail>>("RtmCreateClientFail")
      .StaticProperty<&ErrorOf<&Errors::RtmLoginError>>("RtmLoginError")
      .StaticProperty<&ErrorOf<&Errors::RtmLoginFailure>>("RtmLoginFailure");
}

template <int32_t kIndex>
Value Arg(const EventArgs& args) {
  // Fixes the index at compile time, which makes a getter that needs nothing but the event: Arg<2>
  // reads Get(2) and becomes the property Arg2. What an index beyond the arguments gives is up to
  // Get.
  return args.Get(kIndex);
}

void DescribeNamedEvents(TypeRegistry& types) {
  // Arg0 to Arg5 are shorthands for the first six arguments. A seventh, at index 6, is reached
  // through Get or the indexer, which are both operator[].
  types.Class<EventArgs>("Supports.EventArgs")
          .Constructor<>()
          .Field<&EventArgs::Code>("Code")
          .Field<&EventArgs::Info>("Info")
          .Field<&EventArgs::Args>("Args")
          .Property<&Arg<0>>("Arg0")
          .Property<&Arg<1>>("Arg1")
          .Property<&Arg<2>>("Arg2")
          .Property<&Arg<3>>("Arg3")
          .Property<&Arg<4>>("Arg4")
          .Property<&Arg<5>>("Arg5")
          .Method < &EventArgs::operator[]>("Get").Indexer < &EventArgs::operator[]>();

  auto names = types.StaticClass("Supports.M3Events");
// The event list applies this macro to each name, so a new event in the list is registered without
// a change here. An entry Foo becomes the property "Foo", whose getter returns M3Events::Foo.
#define LUMO_DESCRIBE_EVENT(name) names.StaticProperty<[] { return std::string_view(M3Events::name); }>(#name);
  LUMO_M3_EVENTS(LUMO_DESCRIBE_EVENT)
#undef LUMO_DESCRIBE_EVENT
}

}  // namespace

// Operation, the base that OperationBase names, is described by RegisterServiceTypes and not by
// any of these three functions.
void RegisterSdkValueTypes(TypeRegistry& types) {
  DescribeSdkValues(types);
  DescribeStartupOperations(types);
  DescribeNamedEvents(types);
}

}  // namespace LumoKit
