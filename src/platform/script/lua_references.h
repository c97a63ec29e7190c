// Lua values that the host holds. Internal to this folder.
#pragma once

#include "platform/script/lua_state.h"

namespace Engine {

// Keeps one Lua value alive. By itself it carries those that the host has no use for, such as coroutines.
class LuaReference {
 public:
  LuaReference(lua_State* lua, int index);
  LuaReference(const LuaReference&) = delete;
  LuaReference& operator=(const LuaReference&) = delete;
  ~LuaReference() { Release(); }

  // Nil once it is gone. Raises an error for a value of another environment that is still open.
  void Push(lua_State* lua) const {
    if (IsGone()) return lua_pushnil(lua);
    if (&LuaState::Of(lua) != state_.get()) ThrowForeign();
    lua_rawgeti(lua, LUA_REGISTRYINDEX, reference_);
  }
  void Release();
  bool IsGone() const { return reference_ == LUA_NOREF || !state_->IsOpen(); }
  int Number() const { return reference_; }

 protected:
  const std::shared_ptr<LuaState> state_;
  const void* const address_;

 private:
  [[noreturn]] static void ThrowForeign();

  int reference_;
};

class LuaTable final : public Table, public LuaReference {
 public:
  using LuaReference::LuaReference;

  Value Get(const Value& key) const override;
  void Set(const Value& key, const Value& value) override;
  int64_t Length() const override;
  std::vector<Entry> Entries() const override;
  void SetMetatable(const std::shared_ptr<Table>& metatable) override;
  const void* Identity() const override { return address_; }
  std::weak_ptr<const void> Tenure() const override { return state_->tenure; }
};

class LuaFunction : public Callable, public LuaReference {
 public:
  LuaFunction(lua_State* lua, int index, std::string origin) : LuaReference(lua, index), origin_(std::move(origin)) {}

  void Invoke(Arguments arguments, Results* results) final;
  const void* Identity() const final { return address_; }
  bool IsReleased() const final { return IsGone(); }
  bool MayDieInCall() const final { return true; }
  std::shared_ptr<Callable> AsCallback(const std::type_info& signature) final;
  const std::string& Origin() const { return origin_; }

 private:
  std::string origin_;
};

// A function that host delegates hold.
class LuaCallback final : public LuaFunction {
 public:
  using LuaFunction::LuaFunction;

  std::vector<const std::type_info*> signatures;
};

}  // namespace Engine
