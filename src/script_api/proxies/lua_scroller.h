// A recycling list whose cells come from a script.
#pragma once

#include "core/lua/lua_table_wrapper.h"
#include "platform/ui/controls/recycling_list.h"

namespace Match3::Lua::Proxy {

// Calls the table's methods <prefix>GetNumberOfCells, <prefix>GetCellViewSize and <prefix>GetCellView, which are looked
// up once. A missing one is an error when the list first needs it.
class LuaScrollerDelegate final : public Engine::ListDataSource {
 public:
  LuaScrollerDelegate(std::shared_ptr<Engine::Table> table, const std::optional<std::string>& prefix);

  int32_t GetNumberOfCells(Engine::RecyclingList& list) override;
  float GetCellViewSize(Engine::RecyclingList& list, int32_t data_index) override;
  Engine::Ref<Engine::CellView> GetCellView(Engine::RecyclingList& list, int32_t data_index,
                                            int32_t cell_index) override;
  bool Expired() const override { return tenure_.expired(); }

  // Above 0, each is the answer, and saves the calls of the script.
  int32_t OPTIMIZE_CELL_COUNT = 0;
  float OPTIMIZE_CELL_SIZE = 0;

 private:
  std::weak_ptr<const void> tenure_;
  LuaModule::LuaFunctionWrapper get_number_of_cells_;
  LuaModule::LuaFunctionWrapper get_cell_view_size_;
  LuaModule::LuaFunctionWrapper get_cell_view_;
};

struct LuaScrollerCellView : Engine::CellView {
  // The scripts' own object for the cell.
  Engine::Value Script;
};

}  // namespace Match3::Lua::Proxy
