// The editor's fixed numbers and names.
#pragma once

#include <array>
#include <cstdint>
#include <string_view>
#include <vector>

namespace Match3Editor::LEGlobal {

inline constexpr int32_t GRID_ROW_MAX = 11, GRID_COL_MAX = 9;
inline constexpr int32_t GRID_ROW_MIN = 4, GRID_COL_MIN = 4;
inline constexpr int32_t GRID_WIDTH = 9, GRID_HEIGHT = 11;
inline constexpr int32_t ORDER_GRID_WIDTH = 9, ORDER_GRID_HEIGHT = 9;
// The highest level id that a designer may enter.
inline constexpr int32_t LEVEL_CREATE_LIMIT = 10'000'000;
// In a level's rules, this plus i stands for its spawn item i.
inline constexpr int32_t SPAWN_ITEMS_OFFSET = 90'000;

// Higher ids are elements again, such as 990067.
constexpr bool IsSpawnItemId(int32_t id) { return id >= SPAWN_ITEMS_OFFSET && id < 100'000; }

inline constexpr std::string_view LAYER_ELEMENTS = "elements";
inline constexpr std::string_view LAYER_SPAWN_POINT = "spawnPoint";
inline constexpr std::string_view LAYER_DELETE_GRID = "deleteGrid";
inline constexpr std::string_view LAYER_PIPE_GRID = "pipeGrid";
inline constexpr std::string_view LAYER_BAN_MARK = "banMark";
inline constexpr std::string_view LAYER_DROP_EXIT = "dropExit";
inline constexpr std::string_view LAYER_BAN_MARK_1 = "banMark1";
inline constexpr std::string_view LAYER_PORTAL_ENTRY = "portalEntry";
inline constexpr std::string_view LAYER_PORTAL_EXIT = "portalExit";
inline constexpr std::string_view LAYER_BAN_MARK_2 = "banMark2";
inline constexpr std::string_view LAYER_BAN_MARK_3 = "banMark3";
inline constexpr std::string_view LAYER_PLANE_PRIORITY = "planePriority";
inline constexpr std::string_view LAYER_BAN_MARK_BEER = "banMarkBeer";
inline constexpr std::string_view LAYER_FIREWORK_PRIORITY = "fireworkPriority";
inline constexpr std::string_view LAYER_BAN_MARK_Carpet = "banMarkCarpet";
inline constexpr std::string_view LAYER_BAN_MARK_Cup3 = "banMarkCup3";
inline constexpr std::string_view LAYER_BAN_MARK_Bottle = "banMarkBottle";
inline constexpr std::string_view LAYER_BAN_MARK_Letter = "banMarkLetter";
inline constexpr std::string_view LAYER_BAN_MARK_Booster3 = "banMarkBooster3";

// The target lists that the property editors offer as presets; the empty one clears the targets.
using TargetPresets = std::array<std::vector<int32_t>, 2>;
inline const TargetPresets DefaultTargets21 = {{{10001, 10002, 10003, 10004}, {}}};
inline const TargetPresets DefaultTargets48 = {{{1, 2, 3, 4}, {}}};
inline const TargetPresets DefaultTargetsLightBox = {{{4, 1, 2, 3}, {}}};

}  // namespace Match3Editor::LEGlobal
