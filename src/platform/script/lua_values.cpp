/*
 * Turns what lies on Lua's stack into a Value and back again. Reading wraps a script's own
 * functions, tables and foreign userdata in reference objects, while a host object or host
 * function that comes back is unwrapped to the Value it was pushed with, so round trips do not
 * pile up wrappers. Pushing chooses by the value's kind and undoes the same wrapping. A host call
 * reads its arguments through StackArguments, which keeps them on loan, and pushes what it returns
 * through StackResults.
 */
#include "platform/script/lua_values.h"

#include <algorithm>

#include "platform/reflect/convert.h"
#include "platform/script/lua_references.h"

namespace Engine {
namespace {

// The innermost lines of script that led here: "ui/home:12 < main:3".
std::string CallChain(lua_State* lua) {
  // Level 0 is the running function, so the walk starts at its caller. Frames without a line, such
  // as C functions, are left out but still use up one of the three levels.
  constexpr int kLevels = 3;
  std::string chain;
  lua_Debug frame;
  for (int level = 1; level <= kLevels && lua_getstack(lua, level, &frame); ++level) {
    lua_getinfo(lua, "Sl", &frame);
    if (frame.currentline < 0) continue;
    if (!chain.empty()) chain += " < ";
    chain.append(frame.short_src).append(":").append(std::to_string(frame.currentline));
  }
  return chain;
}

int CallHostFunction(lua_State* lua) {
  const auto function = Box::At(lua, lua_upvalueindex(1))->value.AsFunction();
  StackResults results(lua);
  function->Invoke(StackArguments(lua, 1), &results);
  return results.Count();
}

// A script's function goes back as itself. Any other becomes a closure with its box as upvalue 1,
// where CallHostFunction and ReadFunction look for it.
void PushFunction(lua_State* lua, const Value& value) {
  if (const auto* own = dynamic_cast<const LuaFunction*>(value.AsFunction().get())) return own->Push(lua);
  PushObject(lua, value);
  lua_pushcclosure(lua, HostFunction<CallHostFunction>, 1);
}

Value ReadFunction(lua_State* lua, int index) {
  if (lua_tocfunction(lua, index) != HostFunction<CallHostFunction>) {
    return std::shared_ptr<Callable>(std::make_shared<LuaFunction>(lua, index, CallChain(lua)));
  }
  const StackGuard guard(lua);
  lua_getupvalue(lua, index, 1);
  return Box::At(lua, -1)->value;
}

// A class stands for its type object.
Value ReadTable(lua_State* lua, int index) {
  const StackGuard guard(lua);
  // The table itself is the key into the class types. The raw read runs no metamethods.
  lua_rawgeti(lua, LUA_REGISTRYINDEX, LuaState::Of(lua).class_types);
  lua_pushvalue(lua, index);
  if (lua_rawget(lua, -2) != LUA_TNIL) return ToValue(*static_cast<const Type*>(lua_touserdata(lua, -1)));
  return std::shared_ptr<Table>(std::make_shared<LuaTable>(lua, index));
}

// Of what the host has no use for, and only hands back. It is named for the messages.
const Type& ForeignType() {
  static const Type& type = []() -> const Type& {
    Type& made = Detail::EditClassType<LuaReference>();
    made.SetName("a coroutine or userdata");
    return made;
  }();
  return type;
}

}  // namespace

void PushOther(lua_State* lua, const Value& value) {
  switch (value.Kind()) {
    case ValueKind::Bool: return lua_pushboolean(lua, value.AsBool());
    case ValueKind::String: return PushText(lua, value.AsString());
    case ValueKind::Function: return PushFunction(lua, value);
    // Only a LuaTable can go back to Lua; for another kind of Table the cast throws std::bad_cast.
    case ValueKind::Table: return dynamic_cast<const LuaTable&>(*value.AsTable()).Push(lua);
    case ValueKind::Struct: return PushObject(lua, value);
    case ValueKind::Object:
      if (value.GetType() == &ForeignType()) return FromValue<const LuaReference&>(value).Push(lua);
      return PushObject(lua, value);
    default: return lua_pushnil(lua);
  }
}

Value ReadValue(lua_State* lua, int index) {
  // ReadTable and ReadFunction push before they are done with the index, and a relative one such
  // as -1 would then mean another value.
  index = lua_absindex(lua, index);
  switch (lua_type(lua, index)) {
    case LUA_TNONE:
    case LUA_TNIL: return {};
    case LUA_TBOOLEAN: return lua_toboolean(lua, index) != 0;
    case LUA_TNUMBER:
      return lua_isinteger(lua, index) ? Value(lua_tointeger(lua, index)) : Value(lua_tonumber(lua, index));
    case LUA_TSTRING: return Value::Borrow({lua_tostring(lua, index), static_cast<size_t>(lua_rawlen(lua, index))});
    case LUA_TFUNCTION: return ReadFunction(lua, index);
    case LUA_TTABLE: return ReadTable(lua, index);
    default: break;
  }
  if (const Box* box = Box::At(lua, index)) return box->value;
  const auto reference = std::make_shared<LuaReference>(lua, index);
  return Value::Shared(ForeignType(), reference.get(), reference);
}

// Compares addresses, not contents, and follows the loans outwards, so that values lent to an
// outer host call still count during a nested one.
bool Loan::Covers(lua_State* lua, const Value& value) {
  for (const Loan* loan = LuaState::Of(lua).loan; loan; loan = loan->outer_) {
    if (std::ranges::count(loan->values, &value) > 0) return true;
  }
  return false;
}

StackArguments::StackArguments(lua_State* lua, int first) : StackArguments(lua, first, lua_gettop(lua), 0) {}

void StackArguments::ReadMany(lua_State* lua, int first, size_t count) {
  may_hold_tables_ = true;
  overflow_ = std::make_unique<Overflow>();
  // The pointers lead into this vector, so it must not grow and move its elements.
  overflow_->values.reserve(count);
  for (size_t i = 0; i < count; ++i) {
    overflow_->pointers.push_back(&overflow_->values.emplace_back(ReadValue(lua, first + static_cast<int>(i))));
  }
  loan_.values = overflow_->pointers;
}

// From the ninth result on, each call asks for eight free slots, more than the four that Push
// needs.
void StackResults::Add(const Value& result) {
  // A C function starts with room for twenty values.
  if (++count_ > 8) luaL_checkstack(lua_, 8, "too many results");
  Push(lua_, result);
}

}  // namespace Engine
