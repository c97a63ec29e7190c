// Server records that the scripts parse, change, pack and keep in files. Nothing here raises: a failure is null or
// false. Main thread only.
#pragma once

#include <memory>
#include <optional>
#include <string_view>

#include "formats/runtime/pack.h"
#include "platform/base/bytes.h"

namespace Engine {
class Type;
}

namespace Lua::FbsAgents {

using OptionalBytes = std::optional<std::string_view>;

class IDataWrap {
 public:
  virtual ~IDataWrap() = default;
  // False for no bytes and for damaged ones, which change no field.
  virtual bool Parse(OptionalBytes data) = 0;
  // True when the builder now holds the finished record, and nothing else.
  virtual bool Pack(Formats::Builder& builder) = 0;
};

class WrapCreator {
 public:
  // `type` is a described kind of IDataWrap. These two log nothing.
  static std::shared_ptr<IDataWrap> FromData(const Engine::Type* type, OptionalBytes data);
  static std::shared_ptr<IDataWrap> FromFile(const Engine::Type* type, std::optional<std::string_view> path);

  static std::optional<Engine::Bytes> Pack(IDataWrap* wrap);
  // Makes the folders on the way.
  static bool Save(IDataWrap* wrap, std::optional<std::string_view> path);
};

}  // namespace Lua::FbsAgents
