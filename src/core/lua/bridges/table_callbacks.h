// The optional functions of a script's table that a bridge calls as its methods, one for each member of the
// enumeration `Slot`, whose members count from 0. They are looked up once, when the table is bound.
#pragma once

#include <string>
#include <vector>

#include "core/lua/lua_utils.h"
#include "platform/base/enum_names.h"

namespace LumoKit::Bridges {

template <Engine::NamedEnum Slot>
class TableCallbacks {
 public:
  // A function's name is the prefix and then its slot's.
  void Bind(std::shared_ptr<Engine::Table> table, std::string_view prefix = {}) {
    if (!table) Engine::ThrowNullReference("the Lua table");
    const LuaModule::LuaTableWrapper wrapper(std::move(table));
    std::vector<LuaModule::LuaFunctionWrapper> found;
    for (const auto& slot : NamesOf(Slot{}).Members()) {
      found.push_back(LuaUtils::QueryFunction(wrapper, std::string(prefix).append(slot.name)));
    }
    functions_ = std::move(found);
  }
  void Release() { functions_.clear(); }

  bool Has(Slot slot) const { return !functions_.empty() && functions_[static_cast<size_t>(slot)]; }
  // The function may release the callbacks, or bind others.
  template <class... Args>
  void Call(Slot slot, Args&&... args) const {
    if (Has(slot)) functions_[static_cast<size_t>(slot)].InvokeMemberAction(std::forward<Args>(args)...);
  }

 private:
  std::vector<LuaModule::LuaFunctionWrapper> functions_;
};

}  // namespace LumoKit::Bridges
