// Markers: elements that exist only in the editor. Each has a layer of its own, with the marker's id, which a level
// stores as a list of cells instead of a grid.
#pragma once

#include <algorithm>
#include <cstdint>
#include <string_view>

#include "editor/model/tables/le_global.h"

namespace Match3Editor {

inline constexpr int32_t kSpawnPointId = 1000;
inline constexpr int32_t kDeleteGridId = 1001;
inline constexpr int32_t kPipeGridId = 1002;
inline constexpr int32_t kPortalEntryId = 1006;
inline constexpr int32_t kPortalExitId = 1007;

constexpr bool IsPortal(int32_t id) { return id == kPortalEntryId || id == kPortalExitId; }
// These take their cell out of the board.
constexpr bool RemovesCell(int32_t id) { return id == kDeleteGridId || id == kPipeGridId; }

struct Marker {
  int32_t id;
  std::string_view layer;
  // In the editor's atlas. The portals have none, since their rows come from the element table.
  std::string_view sprite = {};
  std::string_view palette_group = {};
};

// In the order in which the editor lists their layers.
inline constexpr Marker kMarkers[] = {
    {kSpawnPointId, LEGlobal::LAYER_SPAWN_POINT, "spawn_point", "Flag"},
    {kDeleteGridId, LEGlobal::LAYER_DELETE_GRID, "delete_grid", "Flag"},
    {kPipeGridId, LEGlobal::LAYER_PIPE_GRID, "pipe_grid", "Flag"},
    {1003, LEGlobal::LAYER_BAN_MARK, "ban_mark", "BanMark"},
    {1004, LEGlobal::LAYER_DROP_EXIT, "drop_exit", "Flag"},
    {1005, LEGlobal::LAYER_BAN_MARK_1, "ban_mark_1", "BanMark"},
    {1008, LEGlobal::LAYER_BAN_MARK_2, "ban_mark_2", "BanMark"},
    {kPortalEntryId, LEGlobal::LAYER_PORTAL_ENTRY},
    {kPortalExitId, LEGlobal::LAYER_PORTAL_EXIT},
    {1009, LEGlobal::LAYER_BAN_MARK_3, "ban_mark_3", "BanMark"},
    {1010, LEGlobal::LAYER_PLANE_PRIORITY, "ban_mark_4", "BanMark"},
    {1011, LEGlobal::LAYER_BAN_MARK_BEER, "ban_mark_5", "BanMark"},
    {1012, LEGlobal::LAYER_FIREWORK_PRIORITY, "ban_mark_7", "BanMark"},
    {1013, LEGlobal::LAYER_BAN_MARK_Carpet, "ban_mark_6", "BanMark"},
    {1014, LEGlobal::LAYER_BAN_MARK_Cup3, "ban_mark_egg", "BanMark"},
    {1015, LEGlobal::LAYER_BAN_MARK_Bottle, "ban_mark_8", "BanMark"},
    {1016, LEGlobal::LAYER_BAN_MARK_Letter, "ban_mark_9", "BanMark"},
    {1017, LEGlobal::LAYER_BAN_MARK_Booster3, "ban_mark_pony", "BanMark"},
};

// 0 for a layer that is no marker's.
constexpr int32_t MarkerOfLayer(std::string_view layer) {
  const auto* marker = std::ranges::find(kMarkers, layer, &Marker::layer);
  return marker != std::end(kMarkers) ? marker->id : 0;
}

}  // namespace Match3Editor
