/*
 * Answers a recycling list's questions by calling script functions that the constructor has looked
 * up, unless a fixed count or size is set.
 */
#include "script_api/proxies/lua_scroller.h"

using namespace Engine;

namespace Match3::Lua::Proxy {

LuaScrollerDelegate::LuaScrollerDelegate(std::shared_ptr<Table> table, const std::optional<std::string>& prefix) {
  const LuaModule::LuaTableWrapper script(std::move(table));
  // With the prefix "Left" this looks for "LeftGetCellView", and without one for "GetCellView".
  const auto find = [&](const char* name) { return script.FindFunction(prefix.value_or("") + name); };
  get_number_of_cells_ = find("GetNumberOfCells");
  get_cell_view_size_ = find("GetCellViewSize");
  get_cell_view_ = find("GetCellView");
  // The table was moved into the wrapper, so it is reached through script. The tenure is kept as a
  // weak pointer, which does not prolong what Expired() tests.
  tenure_ = script.Table()->Tenure();
}

int32_t LuaScrollerDelegate::GetNumberOfCells(RecyclingList& list) {
  return OPTIMIZE_CELL_COUNT > 0 ? OPTIMIZE_CELL_COUNT : get_number_of_cells_.InvokeMemberFunc<int32_t>(list);
}

float LuaScrollerDelegate::GetCellViewSize(RecyclingList& list, int32_t data_index) {
  return OPTIMIZE_CELL_SIZE > 0 ? OPTIMIZE_CELL_SIZE : get_cell_view_size_.InvokeMemberFunc<float>(list, data_index);
}

Ref<CellView> LuaScrollerDelegate::GetCellView(RecyclingList& list, int32_t data_index, int32_t cell_index) {
  return get_cell_view_.InvokeMemberFunc<Ref<CellView>>(list, data_index, cell_index);
}

}  // namespace Match3::Lua::Proxy
