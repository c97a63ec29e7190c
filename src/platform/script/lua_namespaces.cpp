// Namespaces and classes are plain tables that fill themselves as scripts ask for their members.

#include <set>

#include "platform/base/format.h"
#include "platform/reflect/convert.h"
#include "platform/reflect/type_registry.h"
#include "platform/script/lua_values.h"

namespace Engine {
namespace {

// Gives scripts the reflected types as a tree of tables that grows on demand. OpenNamespaces makes
// globals of just the first parts of the type names. From there a missing key runs __index, which
// joins the table's full name and the key for PushNamed, and Remember stores what was found. A
// class table carries its Type as an upvalue and first tries static fields, methods and enum
// names; a namespace table carries its dotted name.
bool PushNamed(lua_State* lua, const std::string& name);

// Testing the type first keeps lua_tostring from converting a number key in place.
std::string_view Key(lua_State* lua) { return lua_type(lua, 2) == LUA_TSTRING ? lua_tostring(lua, 2) : ""; }

// Stores the value on top under the key that was asked for, so that the next look-up does not come here.
int Remember(lua_State* lua) {
  luaL_checktype(lua, 1, LUA_TTABLE);
  lua_pushvalue(lua, 2);
  lua_pushvalue(lua, -2);
  // A raw write, since an ordinary one on a class table would run __newindex and end in SetStatic.
  lua_rawset(lua, 1);
  return 1;
}

const Field* StaticField(const Type& type, std::string_view name) {
  const Field* field = type.FindField(name);
  return field && field->is_static && !field->host_only ? field : nullptr;
}

int GetStatic(lua_State* lua) {
  const Type& type = Upvalue<Type>(lua, 1);
  const std::string_view key = Key(lua);
  // A field is read afresh each time. Once stored in the table, its value would go stale and
  // assignments would no longer reach SetStatic.
  if (const Field* field = StaticField(type, key)) return Push(lua, field->Get({})), 1;
  if (const Method* method = type.FindMethod(key); method && !method->host_only) {
    PushMethod(lua, *method);
  } else if (const auto member = type.enum_names ? type.enum_names->ValueOf(key) : std::nullopt) {
    lua_pushinteger(lua, *member);
  } else if (!PushNamed(lua, Format("{0}.{1}", type, key))) {
    throw MissingKeyError(Format("{0} has no static member '{1}'", type, ReadValue(lua, 2)));
  }
  return Remember(lua);
}

int SetStatic(lua_State* lua) {
  const Type& type = Upvalue<Type>(lua, 1);
  const Field* field = StaticField(type, Key(lua));
  if (!field) throw MissingKeyError(Format("{0} has no static field '{1}'", type, ReadValue(lua, 2)));
  // Lua passes table, key and value at 1, 2 and 3, so counting from 3 the value is argument 0.
  field->Set({}, StackArguments(lua, 3)[0]);
  return 0;
}

int Construct(lua_State* lua) { return CallMethod(lua, Upvalue<Type>(lua, 1).Constructors(), 2); }

int ClassName(lua_State* lua) { return PushText(lua, Upvalue<Type>(lua, 1).Name()), 1; }

void PushClass(lua_State* lua, const Type& type) {
  // luaL_setfuncs stores false for the null __metatable, so getmetatable gives scripts false and
  // setmetatable raises an error.
  static constexpr luaL_Reg kMetamethods[] = {{"__index", HostFunction<GetStatic>},
                                              {"__newindex", HostFunction<SetStatic>},
                                              {"__call", HostFunction<Construct>},
                                              {"__tostring", HostFunction<ClassName>},
                                              {"__metatable", nullptr},
                                              {nullptr, nullptr}};
  lua_newtable(lua);
  luaL_newlibtable(lua, kMetamethods);
  PushPointer(lua, &type);
  luaL_setfuncs(lua, kMetamethods, 1);
  lua_setmetatable(lua, -2);

  lua_rawgeti(lua, LUA_REGISTRYINDEX, LuaState::Of(lua).class_types);
  lua_pushvalue(lua, -2);
  PushPointer(lua, &type);
  lua_rawset(lua, -3);
  lua_pop(lua, 1);
}

// An unknown name is nil, so that scripts can keep things of their own in a namespace.
int GetInNamespace(lua_State* lua) {
  return PushNamed(lua, Format("{0}.{1}", lua_tostring(lua, lua_upvalueindex(1)), Key(lua))) ? Remember(lua) : 0;
}

bool PushNamed(lua_State* lua, const std::string& name) {
  if (const Type* type = Types().Find(name)) return PushClass(lua, *type), true;
  if (!Types().IsNamespace(name)) return false;
  lua_newtable(lua);
  lua_newtable(lua);
  PushText(lua, name);
  lua_pushcclosure(lua, HostFunction<GetInNamespace>, 1);
  lua_setfield(lua, -2, "__index");
  lua_setmetatable(lua, -2);
  return true;
}

// The type object of a class or of a host object; nil for anything else.
int TypeOfValue(lua_State* lua) {
  const Value value = ReadValue(lua, 1);
  // A value that is itself a type object is returned as it is, not the type that describes type
  // objects.
  Push(lua, value.GetType() == &TypeOf<Type>() ? value : ToValue(value.GetType()));
  return 1;
}

}  // namespace

void OpenNamespaces(lua_State* lua) {
  std::set<std::string> roots;
  for (const Type* type : Types().All()) {
    const std::string name = type->Name();
    // "A.B.C" gives "A"; without a dot, find returns npos and the whole name is kept.
    roots.insert(name.substr(0, name.find('.')));
  }
  for (const std::string& root : roots) {
    if (PushNamed(lua, root)) lua_setglobal(lua, root.c_str());
  }
  lua_register(lua, "typeof", HostFunction<TypeOfValue>);
}

}  // namespace Engine
