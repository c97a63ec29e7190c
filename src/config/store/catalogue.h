// The tables that the store serves. Everything that exists once per table comes from this list: to serve another table,
// add its schema and one line here.
#pragma once

#include <array>
#include <cstdint>
#include <string_view>

// In byte-wise order of the table name (not of the file name), which is the order of every walk over all tables.
#define LUMO_CONF_TABLES(TABLE)              \
  TABLE(Activity, IntMap)                    \
  TABLE(ActivityNotice, IntMap)              \
  TABLE(Album, IntMap)                       \
  TABLE(AlbumB, IntMap)                      \
  TABLE(AlbumBox, IntMap)                    \
  TABLE(AlbumCard, IntMap)                   \
  TABLE(AlbumCardPack, IntMap)               \
  TABLE(AlbumSet, IntMap)                    \
  TABLE(AlbumSprint, IntMap)                 \
  TABLE(AnimParams, IntMap)                  \
  TABLE(Area, IntMap)                        \
  TABLE(AreaLand, IntMap)                    \
  TABLE(AreaMessage, IntMap)                 \
  TABLE(BIgMapMergeBP, IntMap)               \
  TABLE(BIgMapMergeItemGroup, IntMap)        \
  TABLE(BIgMapMergeTaskProgress, IntMap)     \
  TABLE(BMMCollection, IntMap)               \
  TABLE(BakeRoomBox, IntMap)                 \
  TABLE(BakeRoomEvent, IntMap)               \
  TABLE(BakeRoomItem, IntMap)                \
  TABLE(BakeRoomMap, IntMap)                 \
  TABLE(BakeRoomMapB, IntMap)                \
  TABLE(BigMapMergeCatalog, IntMap)          \
  TABLE(BigMapMergeEvent, IntMap)            \
  TABLE(BigMapMergeItem, IntMap)             \
  TABLE(BigMapMergePathConf, IntMap)         \
  TABLE(BigMapMergeReward, IntMap)           \
  TABLE(BigMapMergeTask, IntMap)             \
  TABLE(BigMapPiece, IntMap)                 \
  TABLE(BigMapPiecesBoard, IntMap)           \
  TABLE(Box, IntMap)                         \
  TABLE(BoxView, IntMap)                     \
  TABLE(BusinessCard, IntMap)                \
  TABLE(CarFeverEvent, IntMap)               \
  TABLE(CoupletItem, IntMap)                 \
  TABLE(CoupletMutex, IntMap)                \
  TABLE(DailyMissionAction, IntMap)          \
  TABLE(DailyMissionEvent, IntMap)           \
  TABLE(DailyMissionItem, IntMap)            \
  TABLE(DiscoPass, IntMap)                   \
  TABLE(DiscoTime, IntMap)                   \
  TABLE(DiscoTimeStage, IntMap)              \
  TABLE(DogHouseBP, IntMap)                  \
  TABLE(DogHouseCollection, IntMap)          \
  TABLE(DogHouseEvent, IntMap)               \
  TABLE(DogHouseItem, IntMap)                \
  TABLE(DogHouseMap, IntMap)                 \
  TABLE(DynamicAddStep, IntMap)              \
  TABLE(DynamicScore, SingleRow)             \
  TABLE(DynamicV4LvState, IntMap)            \
  TABLE(DynamicV4LvStateB, IntMap)           \
  TABLE(DynamicV4LvStateC, IntMap)           \
  TABLE(DynamicV4Rules, IntMap)              \
  TABLE(FishingTourneyEvent, IntMap)         \
  TABLE(FishingTourneyGuide, IntMap)         \
  TABLE(FishingTourneyPoolThreshold, IntMap) \
  TABLE(FishingTourneyRoundPool, IntMap)     \
  TABLE(Goods, IntMap)                       \
  TABLE(Guide, IntMap)                       \
  TABLE(GuideItem, IntMap)                   \
  TABLE(IslandMission, IntMap)               \
  TABLE(IslandMissionStage, IntMap)          \
  TABLE(Item, IntMap)                        \
  TABLE(ItemNotice, IntMap)                  \
  TABLE(JuicePartyEvent, IntMap)             \
  TABLE(Lang, StringMap)                     \
  TABLE(LangCode, StringMap)                 \
  TABLE(Layer, IntMap)                       \
  TABLE(LevelHard, IntMap)                   \
  TABLE(LevelHardCommon, IntMap)             \
  TABLE(LevelItemUnlock, IntMap)             \
  TABLE(LevelMetaOtherData, IntMap)          \
  TABLE(LevelMisc, SingleRow)                \
  TABLE(LevelSets, IntMap)                   \
  TABLE(Milestone, IntMap)                   \
  TABLE(Misc, SingleRow)                     \
  TABLE(OneMinutePack, IntMap)               \
  TABLE(PackChain, IntMap)                   \
  TABLE(PackChainLong, IntMap)               \
  TABLE(PaperPlaneEvent, IntMap)             \
  TABLE(PaperPlaneStep10, IntMap)            \
  TABLE(PaperPlaneStep15, IntMap)            \
  TABLE(PaperPlaneStep7, IntMap)             \
  TABLE(PayRank, IntMap)                     \
  TABLE(PiggyBank, IntMap)                   \
  TABLE(PlayerStats, IntMap)                 \
  TABLE(ProfileBadge, IntMap)                \
  TABLE(ProfileCostume, IntMap)              \
  TABLE(ProfileFrame, IntMap)                \
  TABLE(ProfilePortrait, IntMap)             \
  TABLE(ProfileStats, IntMap)                \
  TABLE(ProfileStatsCategory, IntMap)        \
  TABLE(ProgressPackAction, IntMap)          \
  TABLE(ProgressPackEvent, IntMap)           \
  TABLE(ProgressPackItem, IntMap)            \
  TABLE(PubgDynamic, SingleRow)              \
  TABLE(PubgStep, IntMap)                    \
  TABLE(PubgmrRewardWeight, IntMap)          \
  TABLE(PubgmrStage, IntMap)                 \
  TABLE(PublishedLv, SingleRow)              \
  TABLE(Push, StringMap)                     \
  TABLE(PuzzleTimeEvent, IntMap)             \
  TABLE(PuzzleTimePicture, IntMap)           \
  TABLE(RankRobot, IntMap)                   \
  TABLE(RankRobotCarFever, IntMap)           \
  TABLE(RankRobotGroup, IntMap)              \
  TABLE(RewardPack, IntMap)                  \
  TABLE(Robot, IntMap)                       \
  TABLE(RobotEvent, SingleRow)               \
  TABLE(Shop, IntMap)                        \
  TABLE(ShopLevelStagePack, IntMap)          \
  TABLE(ShopRecommend, IntMap)               \
  TABLE(SlotMachineAnim, IntMap)             \
  TABLE(SlotMachineElement, IntMap)          \
  TABLE(SlotMachineEvent, IntMap)            \
  TABLE(SlotMachineNewbieWeight, IntMap)     \
  TABLE(SlotMachineReward, IntMap)           \
  TABLE(SlotMachineWeight, IntMap)           \
  TABLE(Story, IntMap)                       \
  TABLE(StoryPicture, IntMap)                \
  TABLE(Survey, IntMap)                      \
  TABLE(Task, IntMap)                        \
  TABLE(TeamIcon, Slice)                     \
  TABLE(Tournament, IntMap)                  \
  TABLE(TournamentReward, IntMap)            \
  TABLE(TreasureHuntBoard, IntMap)           \
  TABLE(TreasureHuntEvent, IntMap)           \
  TABLE(TreasureHuntItem, IntMap)            \
  TABLE(WeekendPack, IntMap)

namespace gen::conf::conf_loader {

// The second argument of each line in the table list names one of these values. A misspelt shape
// therefore stops the build at kCatalogue, and renaming a value means changing the list too.
enum class TableShape : uint8_t {
  IntMap,
  // Lang, LangCode and Push have this shape.
  StringMap,
  // TeamIcon has this shape.
  Slice,      // A list without keys.
  SingleRow,  // A slice that is read for its first row, so a patch stands alone instead of following the foundation.
};

// The numbers follow the list from 0: Activity is 0, ActivityNotice 1, Album 2. A table added in
// its sorted place moves every later one up by one, so a number that was stored before would then
// mean another table; the name does not shift. The underlying type has room for 256 tables, and
// one more would not compile.
enum class TableId : uint8_t {
// Only the name is used here. The macro is undefined right after the enum because kCatalogue
// defines it again with another body.
#define LUMO_TABLE(Name, Shape) Name,
  // The list applies whichever macro it is given to each of its lines, so TABLE(Item, IntMap)
  // becomes LUMO_TABLE(Item, IntMap) and leaves "Item," as an enumerator.
  LUMO_CONF_TABLES(LUMO_TABLE)
#undef LUMO_TABLE
};

// kCatalogue fills the fields by position, so their order must match the braces in its macro.
// Swapping name and file_name here would still compile, since both have the same type, but would
// exchange their contents.
struct TableInfo {
  TableId id;
  // The key of the list's sort order. Sorting by file_name would differ: Album comes before
  // AlbumB, but "AlbumBConf" comes before "AlbumConf".
  std::string_view name;
  // The name with "Conf" added, even where the name ends that way already: BigMapMergePathConf
  // gives "BigMapMergePathConfConf". FindTableSchema expects this form, not the bare name.
  std::string_view file_name;
  TableShape shape;

  // A shape that is added to the enum counts as a list until it is named here.
  constexpr bool IsMap() const { return shape == TableShape::IntMap || shape == TableShape::StringMap; }
};

// Expands the same list as TableId, so the entry at position i has the id with number i, and the
// two cannot drift apart. The line for Item becomes {TableId::Item, "Item", "ItemConf",
// TableShape::IntMap}; the compiler joins the two adjacent literals into the file name. The length
// is deduced, so no count has to be kept up to date. The views point to literals and stay valid
// for the whole run.
inline constexpr auto kCatalogue = std::to_array<TableInfo>({
#define LUMO_TABLE(Name, Shape) {TableId::Name, #Name, #Name "Conf", TableShape::Shape},
    LUMO_CONF_TABLES(LUMO_TABLE)
#undef LUMO_TABLE
});

// Gives a table's place in kCatalogue, or in any array with one element per table in list order:
// Album gives 2. The range is not checked, so an id cast from a number beyond the list gives an
// index beyond the array.
constexpr size_t IndexOf(TableId id) { return static_cast<size_t>(id); }

}  // namespace gen::conf::conf_loader
