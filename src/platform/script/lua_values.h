// Between Lua's stack and Value. Internal to this folder.
#pragma once

#include <new>
#include <span>
#include <utility>

#include "platform/script/lua_state.h"

namespace Engine {

// The userdata of every host object. Scripts can give any userdata any metatable, but cannot write inside one, so it is
// the size and the mark that tell ours from the others.
struct Box {
  static constexpr uint64_t kMark = 0x4C756D6F'486F7374;

  // Null for any other value; a light userdata has the length 0.
  static Box* At(lua_State* lua, int index) {
    Box* box = static_cast<Box*>(lua_touserdata(lua, index));
    return box && lua_rawlen(lua, index) == sizeof(Box) && box->mark == kMark ? box : nullptr;
  }

  uint64_t mark = kMark;
  Value value;
};

void PushOther(lua_State* lua, const Value& value);

// Needs four free slots.
inline void Push(lua_State* lua, const Value& value) {
  switch (value.Kind()) {
    case ValueKind::Integer: return lua_pushinteger(lua, value.AsInteger());
    case ValueKind::Number: return lua_pushnumber(lua, value.AsNumber());
    default: return PushOther(lua, value);
  }
}

// A string is borrowed from the stack, until the Value is copied or moved.
Value ReadValue(lua_State* lua, int index);

// Says that a host function is using these values where they lie. Being on the stack does not save a box from its
// finaliser: that may be due already, if a finaliser of the script's has brought the box back.
class Loan {
 public:
  Loan(lua_State* lua, std::span<const Value* const> lent)
      : values(lent), innermost_(LuaState::Of(lua).loan), outer_(std::exchange(innermost_, this)) {}
  Loan(const Loan&) = delete;
  Loan& operator=(const Loan&) = delete;
  ~Loan() { innermost_ = outer_; }

  static bool Covers(lua_State* lua, const Value& value);

  std::span<const Value* const> values;

 private:
  const Loan*& innermost_;
  const Loan* const outer_;
};

// The values on the stack from `first` up, without copying strings or host objects.
class StackArguments {
 public:
  StackArguments(lua_State* lua, int first);
  // For a caller that knows the top. A bit of `floats` says that the argument is wanted as a float, which saves asking
  // whether it is an integer.
  StackArguments(lua_State* lua, int first, int top, uint32_t floats);
  StackArguments(const StackArguments&) = delete;
  StackArguments& operator=(const StackArguments&) = delete;
  operator Arguments() const { return Arguments(loan_.values); }
  const Value& operator[](size_t index) const { return Arguments(*this)[index]; }
  bool MayHoldTables() const { return may_hold_tables_; }

 private:
  static constexpr size_t kFew = 10;

  // Only the values that are used are constructed.
  struct Storage {
    Storage() {}
    ~Storage() {
      for (Value* value = values; owning != 0; owning >>= 1, ++value) {
        if (owning & 1) value->~Value();
      }
    }
    union {
      Value values[kFew];
    };
    uint32_t owning = 0;  // A bit for each value that may hold something; a number needs no destructor.
  };

  struct Overflow {
    std::vector<Value> values;
    std::vector<const Value*> pointers;
  };

  void ReadMany(lua_State* lua, int first, size_t count);

  Storage storage_;
  const Value* few_pointers_[kFew];
  std::unique_ptr<Overflow> overflow_;
  Loan loan_;
  bool may_hold_tables_ = false;
};

[[gnu::always_inline]] inline StackArguments::StackArguments(lua_State* lua, int first, int top, uint32_t floats)
    : loan_(lua, {}) {
  const size_t count = top >= first ? static_cast<size_t>(top - first + 1) : 0;
  if (count > kFew) {
    ReadMany(lua, first, count);
    return;
  }
#pragma unroll 4
  for (int i = 0, index = first; index <= top; ++index, ++i) {
    // The first is mostly a host object, and asking for its address says so sooner than asking for its type.
    if (const Box* box = i == 0 && !(floats & 1) ? Box::At(lua, index) : nullptr) {
      few_pointers_[i] = &box->value;
      continue;
    }
    Value* const place = &storage_.values[i];
    const int type = lua_type(lua, index);
    if (type == LUA_TNUMBER) {
      few_pointers_[i] = floats >> i & 1 || !lua_isinteger(lua, index) ? new (place) Value(lua_tonumber(lua, index))
                                                                       : new (place) Value(lua_tointeger(lua, index));
    } else if (const Box* box = type == LUA_TUSERDATA ? Box::At(lua, index) : nullptr) {
      few_pointers_[i] = &box->value;
    } else {
      few_pointers_[i] = new (place) Value(ReadValue(lua, index));
      storage_.owning |= 1u << i;
      may_hold_tables_ |= type == LUA_TTABLE;
    }
  }
  loan_.values = {few_pointers_, count};
}

// Pushes results as they come.
class StackResults final : public Results {
 public:
  explicit StackResults(lua_State* lua) : lua_(lua) {}
  void Add(const Value& result) override;
  int Count() const { return count_; }

 private:
  lua_State* lua_;
  int count_ = 0;
};

// lua_objects.cpp: the userdata of a host object, and the closure that calls a method.
void PushObject(lua_State* lua, const Value& object);
void PushMethod(lua_State* lua, const Method& method);
// Calls the method with the values on the stack from `first` up, and gives the number of its results.
int CallMethod(lua_State* lua, const Method& method, int first);

// lua_namespaces.cpp: the global tables through which scripts find the described types.
void OpenNamespaces(lua_State* lua);

}  // namespace Engine
