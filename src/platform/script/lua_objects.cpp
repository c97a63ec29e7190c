// Host objects as userdata. Each type has one metatable, made on first use, whose members are found by one table
// look-up.

#include <algorithm>
#include <array>

#include "platform/base/format.h"
#include "platform/base/log.h"
#include "platform/reflect/adds_listener.h"
#include "platform/reflect/containers.h"
#include "platform/script/lua_values.h"

namespace Engine {
namespace {

// The upvalue of __index and __newindex: a closure for each method, a pointer for each field.
constexpr int kMembers = 1;

constexpr std::pair<const char*, std::string_view> kOperators[] = {{"__add", Operator::kAdd},
                                                                   {"__sub", Operator::kSubtract},
                                                                   {"__mul", Operator::kMultiply},
                                                                   {"__div", Operator::kDivide}};

// The host object that a metamethod is called on.
class Self {
 public:
  explicit Self(lua_State* lua) : value_(Find(lua)), loan_(lua, {&value_, 1}) {}
  const Value& operator*() const { return *value_; }
  const Value* operator->() const { return value_; }

 private:
  static const Value* Find(lua_State* lua) {
    const Box* box = Box::At(lua, 1);
    if (!box || !box->value.IsObject()) throw ArgumentError("expected a host object");
    return &box->value;
  }

  const Value* const value_;
  const Loan loan_;
};

int CallBoundMethod(lua_State* lua) { return CallMethod(lua, Upvalue<Method>(lua, 1), 1); }

// Most methods have one overload and are given exactly its arguments, so nothing has to be chosen or prepared.
template <int kCount>
int CallOnlyOverload(lua_State* lua) {
  const Overload& overload = Upvalue<Overload>(lua, 1);
  if (lua_gettop(lua) != kCount) return CallMethod(lua, *overload.method, 1);
  const StackArguments arguments(lua, 1, kCount, overload.float_parameters);
  StackResults results(lua);
  if (arguments.MayHoldTables()) {
    overload.method->Invoke(arguments, &results);
  } else {
    overload.thunk(overload, arguments, &results);
  }
  return results.Count();
}

// By the number of parameters.
constexpr auto kCallsOfOnlyOverload = []<int... kCount>(std::integer_sequence<int, kCount...>) {
  return std::array{HostFunction<CallOnlyOverload<kCount>>...};
}(std::make_integer_sequence<int, 8>());

int CallAddingListener(lua_State* lua) {
  const Method& method = Upvalue<Method>(lua, 1);
  if (lua_isnoneornil(lua, static_cast<int>(method.overloads[0].parameters.size()))) {
    luaL_where(lua, 1);
    Log::Warning(
        Format("{0}'{1}' got nil in place of a function, and adds nothing", lua_tostring(lua, -1), method.FullName()));
    lua_pop(lua, 1);
  }
  return CallBoundMethod(lua);
}

// A key that is no member goes to the indexer, unless it is a name and the indexer takes none.
int CallIndexer(lua_State* lua, std::string_view name) {
  const Type& type = *Self(lua)->GetType();
  const Method* indexer = type.FindMethod(name);
  bool takes_key = indexer && lua_type(lua, 2) != LUA_TSTRING;
  if (indexer && !type.list) {
    for (const Overload& overload : indexer->overloads) {
      const TypeKind kind = (type.map ? type.map->KeyType() : overload.parameters[1].type()).Kind();
      takes_key |= kind == TypeKind::String || kind == TypeKind::Any || kind == TypeKind::Enum;
    }
  }
  if (!takes_key) throw MissingKeyError(Format("{0} has no member '{1}'", type, ReadValue(lua, 2)));
  return CallMethod(lua, *indexer, 1);
}

int GetIndexed(lua_State* lua) { return lua_settop(lua, 2), CallIndexer(lua, Operator::kGetIndex); }

int GetField(lua_State* lua) {
  const Field& field = *static_cast<const Field*>(lua_touserdata(lua, -1));
  const Self self(lua);
  if (self->IsDestroyed()) {
    throw NullReferenceError(
        Format("cannot get '{0}': the {1} has been destroyed", field.FullName(), self->Describe()));
  }
  Push(lua, field.Get(*self));
  return 1;
}

// Every method call comes through here, so what may raise a host error is kept apart.
int GetMember(lua_State* lua) {
  lua_pushvalue(lua, 2);
  switch (lua_rawget(lua, lua_upvalueindex(kMembers))) {
    case LUA_TFUNCTION: return 1;
    case LUA_TNIL: return HostFunction<GetIndexed>(lua);
    default: return HostFunction<GetField>(lua);
  }
}

int SetMember(lua_State* lua) {
  lua_pushvalue(lua, 2);
  const int found = lua_rawget(lua, lua_upvalueindex(kMembers));
  const auto* field = static_cast<const Field*>(lua_touserdata(lua, -1));
  lua_settop(lua, 3);
  if (found == LUA_TNIL) return CallIndexer(lua, Operator::kSetIndex);
  if (!field) throw InvalidOperationError(Format("'{0}' is a method and cannot be assigned", ReadValue(lua, 2)));
  const Self self(lua);
  field->Set(*self, StackArguments(lua, 3)[0]);
  return 0;
}

int Collect(lua_State* lua) {
  Box* const box = Box::At(lua, 1);
  if (!box) return 0;
  if (Loan::Covers(lua, box->value)) {
    // Setting its metatable again has it finalised again, when it is next found unreachable.
    lua_getmetatable(lua, 1);
    lua_setmetatable(lua, 1);
  } else {
    // Emptied, not destroyed: a finaliser of the script's may still reach it.
    box->value = Value();
  }
  return 0;
}

int ToText(lua_State* lua) { return PushText(lua, Self(lua)->ToString()), 1; }

int Equal(lua_State* lua) {
  const Box* other = Box::At(lua, 2);
  return lua_pushboolean(lua, Box::At(lua, 1) && other && *Self(lua) == other->value), 1;
}

int Negate(lua_State* lua) { return lua_settop(lua, 1), CallBoundMethod(lua); }

int Count(lua_State* lua) { return Push(lua, Upvalue<Field>(lua, 1).Get(*Self(lua))), 1; }

int NextElement(lua_State* lua) {
  const Self list(lua);
  const ListAccess* access = list->GetType()->list;
  const lua_Unsigned index = static_cast<lua_Unsigned>(luaL_checkinteger(lua, 2)) + 1;
  if (!access || index >= access->Count(*list)) return 0;
  lua_pushinteger(lua, static_cast<lua_Integer>(index));
  Push(lua, access->Get(*list, static_cast<size_t>(index)));
  return 2;
}

// Walks the keys that were there when `pairs` was called, skipping those removed since.
int NextEntry(lua_State* lua) {
  const Self map(lua);
  const MapAccess* access = map->GetType()->map;
  for (lua_Integer next = lua_tointeger(lua, lua_upvalueindex(2)) + 1;
       access && lua_rawgeti(lua, lua_upvalueindex(1), next) != LUA_TNIL; ++next) {
    lua_pushinteger(lua, next);
    lua_replace(lua, lua_upvalueindex(2));
    if (const auto element = access->Find(*map, ReadValue(lua, -1))) return Push(lua, *element), 2;
    lua_pop(lua, 1);
  }
  return 0;
}

int Pairs(lua_State* lua) {
  const Self self(lua);
  if (const MapAccess* map = self->GetType()->map) {
    lua_newtable(lua);
    lua_Integer count = 0;
    for (const Value& key : map->Keys(*self)) Push(lua, key), lua_rawseti(lua, -2, ++count);
    lua_pushinteger(lua, 0);
    lua_pushcclosure(lua, HostFunction<NextEntry>, 2);
  } else {
    lua_pushcfunction(lua, HostFunction<NextElement>);
  }
  lua_pushvalue(lua, 1);
  lua_pushinteger(lua, -1);
  return 3;
}

void SetFunction(lua_State* lua, const char* name, lua_CFunction function, const void* upvalue = nullptr) {
  if (upvalue) PushPointer(lua, upvalue);
  lua_pushcclosure(lua, function, upvalue ? 1 : 0);
  lua_setfield(lua, -2, name);
}

// Lua fills its tables to the brim. In those that every call looks into, spare room keeps the keys from colliding.
void PushRoomyTable(lua_State* lua, size_t keys) { lua_createtable(lua, 0, static_cast<int>(keys * 4)); }

void PushMembers(lua_State* lua, const Type& type) {
  PushRoomyTable(lua, type.Methods().size() + type.Fields().size());
  for (const Method* method : type.Methods()) {
    if (method->host_only) continue;
    PushMethod(lua, *method);
    lua_setfield(lua, -2, method->name.c_str());
  }
  for (const Field* field : type.Fields()) {
    if (field->host_only) continue;
    PushPointer(lua, field);
    lua_setfield(lua, -2, field->name.c_str());
  }
}

void FillMetatable(lua_State* lua, const Type& type) {
  PushMembers(lua, type);
  lua_pushvalue(lua, -1);
  lua_pushcclosure(lua, GetMember, 1);
  lua_setfield(lua, -3, "__index");
  lua_pushcclosure(lua, HostFunction<SetMember>, 1);
  lua_setfield(lua, -2, "__newindex");
  for (const char* name : {"__name", "__metatable"}) PushText(lua, type.Name()), lua_setfield(lua, -2, name);
  SetFunction(lua, "__tostring", HostFunction<ToText>);
  SetFunction(lua, "__eq", HostFunction<Equal>);
  for (const auto& [metamethod, name] : kOperators) {
    if (const Method* method = type.FindMethod(name))
      SetFunction(lua, metamethod, HostFunction<CallBoundMethod>, method);
  }
  if (const Method* method = type.FindMethod(Operator::kNegate))
    SetFunction(lua, "__unm", HostFunction<Negate>, method);
  if (const Field* count = type.FindField("Count")) SetFunction(lua, "__len", HostFunction<Count>, count);
  if (type.list || type.map) SetFunction(lua, "__pairs", HostFunction<Pairs>);
}

// For a host function, which has no type, the metatable only collects.
void PushMetatable(lua_State* lua, const Type* type, bool collects) {
  // A struct holds nothing, and is cheaper to make without a finaliser.
  const void* key = reinterpret_cast<const char*>(type ? static_cast<const void*>(type) : &kMembers) + collects;
  lua_rawgeti(lua, LUA_REGISTRYINDEX, LuaState::Of(lua).metatables);
  if (lua_rawgetp(lua, -1, key) == LUA_TNIL) {
    luaL_checkstack(lua, 8, nullptr);
    lua_pop(lua, 1);
    PushRoomyTable(lua, 8);
    if (type) FillMetatable(lua, *type);
    if (collects) SetFunction(lua, "__gc", Collect);
    lua_pushvalue(lua, -1);
    lua_rawsetp(lua, -3, key);
  }
  lua_remove(lua, -2);
}

// Scripts can have each of any number of objects hold the one before, as an operation holds its result. Every such
// link is a copy of a box's owner, so that is where the recursion of their destructors is cut: what is let go of
// during a release waits for its end. A weak pointer made from such a copy expires with the copies, not the object.
struct ReleaseInTurn {
  void operator()(const void* /*address*/) {
    if (waiting) return waiting->push_back(std::move(owner));
    std::vector<std::shared_ptr<const void>> queue;
    waiting = &queue;
    for (owner = nullptr; !queue.empty(); owner = nullptr) {
      owner = std::move(queue.back());
      queue.pop_back();
    }
    waiting = nullptr;
  }

  static inline thread_local std::vector<std::shared_ptr<const void>>* waiting = nullptr;
  std::shared_ptr<const void> owner;
};

Value ReleasedInTurn(const Value& value) {
  const std::shared_ptr<const void>& owner = value.Owner();
  if (!owner || value.Kind() != ValueKind::Object || std::get_deleter<ReleaseInTurn>(owner)) return value;
  return Value::Shared(*value.GetType(), value.RawAddress(), {owner.get(), ReleaseInTurn{owner}});
}

void PushNewBox(lua_State* lua, const Value& value) {
  // The metatable comes first, so that no error can leave a value in a box that has no finaliser.
  PushMetatable(lua, value.GetType(), value.Owner() != nullptr);
  new (lua_newuserdatauv(lua, sizeof(Box), 0)) Box{.value = ReleasedInTurn(value)};
  lua_insert(lua, -2);
  lua_setmetatable(lua, -2);
}

}  // namespace

void PushObject(lua_State* lua, const Value& object) {
  if (object.Kind() == ValueKind::Struct) return PushNewBox(lua, object);
  // An object and its first member lie at one address, so the type is part of the key.
  const auto key = static_cast<lua_Integer>(reinterpret_cast<uintptr_t>(object.RawAddress()) +
                                            reinterpret_cast<uintptr_t>(object.GetType()) * 0x9E3779B97F4A7C15);
  lua_rawgeti(lua, LUA_REGISTRYINDEX, LuaState::Of(lua).objects);
  const Box* known = lua_rawgeti(lua, -1, key) != LUA_TNIL ? Box::At(lua, -1) : nullptr;
  if (!known || known->value.RawAddress() != object.RawAddress() || known->value.GetType() != object.GetType() ||
      known->value.Guard() != object.Guard() || (object.Owner() && !known->value.Owner())) {
    lua_pop(lua, 1);
    PushNewBox(lua, object);
    lua_pushvalue(lua, -1);
    lua_rawseti(lua, -3, key);
  }
  lua_remove(lua, -2);
}

void PushMethod(lua_State* lua, const Method& method) {
  // A list may have to be recast, like a table.
  const auto is_list = [](const Parameter& parameter) { return parameter.type().list != nullptr; };
  const Overload* only = method.overloads.size() == 1 ? &method.overloads[0] : nullptr;
  const bool adds_listener = method.attributes.Find<AddsListener>();
  if (only && !adds_listener && only->defaults.empty() && only->parameters.size() < kCallsOfOnlyOverload.size() &&
      std::ranges::none_of(only->parameters, is_list)) {
    PushPointer(lua, only);
    lua_pushcclosure(lua, kCallsOfOnlyOverload[only->parameters.size()], 1);
  } else {
    PushPointer(lua, &method);
    lua_pushcclosure(lua, adds_listener ? HostFunction<CallAddingListener> : HostFunction<CallBoundMethod>, 1);
  }
}

int CallMethod(lua_State* lua, const Method& method, int first) {
  StackResults results(lua);
  method.Invoke(StackArguments(lua, first), &results);
  return results.Count();
}

}  // namespace Engine
