/*
 * Creates wraps from their described type and turns them back into bytes or files. FromFile reads
 * and hands over to FromData; Save goes through Pack and then writes. Pack borrows one shared
 * builder, so the finished bytes are taken out of it before another record is packed.
 */
#include "script_api/agents/wrap_creator.h"

#include "core/kit/logging/lumo_log.h"
#include "platform/base/errors.h"
#include "platform/base/files.h"
#include "platform/reflect/convert.h"
#include "platform/scene/world.h"

using namespace Engine;
using LumoKit::LumoLog;

namespace Lua::FbsAgents {
namespace {

struct SharedBuilder {
  Formats::Builder builder{51200};
};

void LogFailure(std::string_view operation, const IDataWrap& wrap, const Error& error) {
  const Type* type = FindDescribedType(typeid(wrap));
  LumoLog::ErrorFormat("fbs/agent/> wrap {0} error: {1} {2}", operation, type ? type->ShortName() : "",
                       error.Message());
}

}  // namespace

std::shared_ptr<IDataWrap> WrapCreator::FromData(const Type* type, OptionalBytes data) {
  // Tested before Create, which needs the default constructor; the IsA test makes the conversion
  // below possible.
  if (!type || !type->IsA(ClassType<IDataWrap>()) || !type->HasDefaultConstructor()) return nullptr;
  const auto wrap = FromValue<std::shared_ptr<IDataWrap>>(type->Create());
  return wrap->Parse(data) ? wrap : nullptr;
}

std::shared_ptr<IDataWrap> WrapCreator::FromFile(const Type* type, std::optional<std::string_view> path) {
  try {
    return path ? FromData(type, Files::TryRead(*path)) : nullptr;
  } catch (const Error&) {
    return nullptr;
  }
}

std::optional<Bytes> WrapCreator::Pack(IDataWrap* wrap) {
  if (!wrap) return std::nullopt;
  Formats::Builder& builder = World::Get<SharedBuilder>().builder;
  try {
    // A wrap that declines, such as one that is empty, leaves no log line; a raised Error does.
    if (wrap->Pack(builder)) return Formats::FinishedBytes(builder);
  } catch (const Error& error) {
    LogFailure("pack", *wrap, error);
  }
  return std::nullopt;
}

bool WrapCreator::Save(IDataWrap* wrap, std::optional<std::string_view> path) {
  if (!path || path->empty()) return false;
  // Packing comes before the write, so a record that cannot be packed leaves the file alone. It
  // also rules out a null wrap for the handler below.
  const auto bytes = Pack(wrap);
  if (!bytes) return false;
  try {
    Files::Write(*path, *bytes);
    return true;
  } catch (const Error& error) {
    LogFailure("save", *wrap, error);
    return false;
  }
}

}  // namespace Lua::FbsAgents
