// The fields of the configuration records, listed once for their JSON form and their type descriptions.
//
// VisitFields(std::type_identity<Record>(), visit) calls visit(MemberOf<&Record::field>(), name, attribute) for each
// field, in the order in which it is written and shown.
#pragma once

#include <type_traits>

#include "editor/model/level/level_config.h"
#include "editor/model/level/level_meta_attribute.h"

namespace Match3Editor {

// Describes the fields of each configuration record to a visitor. An overload is chosen by record
// type, and the macro makes three things from a field: a MemberOf tag that carries the member
// pointer in its type, the name as text, and an attribute. Through record.*member.kPointer one
// generic lambda can handle fields of different types. The JSON code takes its keys from these
// names, so renaming a field or leaving it out changes the stored form.
template <auto Pointer>
struct MemberOf {
  static constexpr auto kPointer = Pointer;
};

// clang-format off
#define LUMO_FIELD(name, title, type, ...) \
  visit(MemberOf<&Record::name>(), #name, \
        LevelMetaAttribute{.DisplayName = title, .Type = LevelMetaAttributeType::type, __VA_ARGS__})

// Record is a template parameter because the macro spells &Record::name; the constraint then ties
// each overload to its own record.
template <std::same_as<LevelConfig> Record>
void VisitFields(std::type_identity<Record>, auto visit) {
  // Designated initializers must follow the order in which LevelMetaAttribute declares its
  // members; those not named keep their defaults.
  LUMO_FIELD(move, "Move", NUMBER, .HideInOrder = true);
  // As a count, -1 asks for one computed from the board when the level is stored, as does any
  // count of 0 or less.
  LUMO_FIELD(targets, "Targets", ITEM_NUM_ARRAY, .WithTitle = true, .filterTargetItem = true, .HideInOrder = true,
             .DefaultIntValue = -1);
  LUMO_FIELD(maxOnBoard, "MaxOnBoard", ITEM_NUM_ARRAY, .WithTitle = true, .filterDropItem = true);
  LUMO_FIELD(initBoard, "InitBoard", ITEM_NUM_ARRAY, .WithTitle = true, .filterDropItem = true);
  LUMO_FIELD(mainDrop, "MainDrop", ITEM_NUM_ARRAY, .WithTitle = true, .filterDropItem = true);
  LUMO_FIELD(spawnConfigs, "SpawnPoint", SPAWN, .WithTitle = true, .filterDropItem = true);
  LUMO_FIELD(skillColorCount, "SkillColorCount", ITEM_NUM_ARRAY, .WithTitle = true, .filterDance = true);
  LUMO_FIELD(levelType, "LevelType", NUMBER);
  LUMO_FIELD(danceTheme, "DanceTheme", NUMBER, .filterDance = true);
  // The 60 equals the initial value of LevelConfig::orderTime but is held apart from it, so a
  // change to one does not reach the other.
  LUMO_FIELD(orderTime, "OrderTime", NUMBER, .WithTitle = true, .FilterOrder = true, .DefaultIntValue = 60,
             .DefaultFloatValue = 400);
  LUMO_FIELD(orderTargets, "OrderTargets", ORDER_TARGETS, .WithTitle = true, .FilterOrder = true);
}

template <std::same_as<SpawnConfig> Record>
void VisitFields(std::type_identity<Record>, auto visit) {
  LUMO_FIELD(weights, "Weights", ITEM_NUM_ARRAY, .WithTitle = true, .SpecialType = "spawn", .filterDropItem = true);
  LUMO_FIELD(spawnLimits, "SpawnLimits", ARRAY);
  LUMO_FIELD(stageWeights, "StageWeights", ARRAY);
  LUMO_FIELD(roundSpawns, "RoundSpawns", ARRAY);
  LUMO_FIELD(elimSpawns, "ElimSpawns", ARRAY);
  // SpawnConfig creates this record itself, so JSON without the member leaves an empty queue with
  // cycles at 1, not null.
  LUMO_FIELD(presetQueue, "PresetQueue", OBJECT, .WithTitle = true, .filterDropItem = true);
}

template <std::same_as<StageWeight> Record>
void VisitFields(std::type_identity<Record>, auto visit) {
  LUMO_FIELD(startMove, "StartMove", NUMBER);
  LUMO_FIELD(endMove, "EndMove", NUMBER);
  // Unlike the pair lists of LevelConfig, this one may be null, and is then written to JSON as
  // null.
  LUMO_FIELD(weights, "Weights", ITEM_NUM_ARRAY, .filterDropItem = true);
}

template <std::same_as<SpawnLimit> Record>
void VisitFields(std::type_identity<Record>, auto visit) {
  LUMO_FIELD(item, "Item", ITEM_SELECTOR, .filterDropItem = true);
  LUMO_FIELD(maxOnBoard, "MaxOnBoard", NUMBER);
  LUMO_FIELD(maxDropPerRound, "MaxDropPerRound", NUMBER);
  LUMO_FIELD(maxTotal, "MaxTotal", NUMBER);
  LUMO_FIELD(reduceRate, "ReduceRate", NUMBER);
}

template <std::same_as<RoundSpawn> Record>
void VisitFields(std::type_identity<Record>, auto visit) {
  LUMO_FIELD(item, "Item", ITEM_SELECTOR, .filterDropItem = true);
  LUMO_FIELD(startMove, "StartMove", NUMBER);
  LUMO_FIELD(minMove, "MinMove", NUMBER);
  LUMO_FIELD(maxMove, "MaxMove", NUMBER);
  LUMO_FIELD(maxDropPerRound, "MaxDropPerRound", NUMBER);
  LUMO_FIELD(maxTotal, "MaxTotal", NUMBER);
}

template <std::same_as<ElimSpawn> Record>
void VisitFields(std::type_identity<Record>, auto visit) {
  LUMO_FIELD(item, "Item", ITEM_SELECTOR, .filterDropItem = true);
  LUMO_FIELD(maxOnBoard, "MaxOnBoard", NUMBER);
  LUMO_FIELD(maxDropPerRound, "MaxDropPerRound", NUMBER);
  LUMO_FIELD(maxTotal, "MaxTotal", NUMBER);
}

template <std::same_as<PresetQueue> Record>
void VisitFields(std::type_identity<Record>, auto visit) {
  LUMO_FIELD(cycles, "Cycles", NUMBER);
  LUMO_FIELD(queue, "Queue", ITEM_ARRAY, .filterDropItem = true);
}

template <std::same_as<PageOrderTargets> Record>
void VisitFields(std::type_identity<Record>, auto visit) {
  LUMO_FIELD(pageTargets, "PageTargets", ARRAY);
}

template <std::same_as<PageTargetItem> Record>
void VisitFields(std::type_identity<Record>, auto visit) {
  LUMO_FIELD(gold, "Gold", NUMBER);
  // The JSON key is the member's name, oneOrder; TargetItem is just the display name.
  LUMO_FIELD(oneOrder, "TargetItem", ITEM_NUM_ARRAY, .filterTargetItem = true, .DefaultIntValue = -1);
}
// clang-format on

#undef LUMO_FIELD

}  // namespace Match3Editor
