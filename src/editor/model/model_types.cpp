/*
 * Fills the type registry with the editor's records, so that their fields can be reached by name.
 * DescribeRules takes the field list and marks of a rule record from VisitFields, while
 * ItemProperty is listed by hand and carries no marks.
 */
#include "editor/model/model_types.h"

#include "editor/model/bus/editor_bus.h"
#include "editor/model/level/item_property.h"
#include "editor/model/level/level_config_fields.h"
#include "platform/reflect/describe.h"

namespace Match3Editor {

using namespace Engine;

namespace {

// Registers the class under its name with the namespace in front, then a factory and its fields.
// The optional attribute marks the record itself, as opposed to its fields.
template <class Record>
void DescribeRules(TypeRegistry& types, std::optional<LevelMetaAttribute> attribute = {}) {
  auto record = types.Class<Record>("Match3Editor." + ClassName<Record>());
  if (attribute) record.With(*attribute);
  record.template Factory<[] { return std::make_shared<Record>(); }>();
  // No record is needed here: type_identity only selects the field list, and the member's type
  // carries its pointer as a constant, which Field takes as a template argument.
  VisitFields(std::type_identity<Record>(), [&](auto member, const char* name, const LevelMetaAttribute& mark) {
    record.template Field<decltype(member)::kPointer>(name).With(mark);
  });
}

}  // namespace

void RegisterEditorModelTypes(TypeRegistry& types) {
  types.Class<Mediator>("Match3Editor.Mediator");

  using enum LevelMetaAttributeType;
  DescribeRules<LevelConfig>(types, {{.DisplayName = "Config"}});
  DescribeRules<SpawnConfig>(types, {{.Type = OBJECT, .SpecialType = "spawn"}});
  DescribeRules<PageOrderTargets>(types, {{.Type = OBJECT, .SpecialType = "OrderTargets"}});
  DescribeRules<StageWeight>(types);
  DescribeRules<SpawnLimit>(types);
  DescribeRules<RoundSpawn>(types);
  DescribeRules<ElimSpawn>(types);
  DescribeRules<PresetQueue>(types);
  DescribeRules<PageTargetItem>(types);

  // A new field of ItemProperty has to be added here too, or this registration will not cover it.
  types.Class<ItemProperty>("Match3Editor.ItemProperty")
      .Field<&ItemProperty::id>("id")
      .Field<&ItemProperty::x>("x")
      .Field<&ItemProperty::y>("y")
      .Field<&ItemProperty::width>("width")
      .Field<&ItemProperty::height>("height")
      .Field<&ItemProperty::spawn>("spawn")
      .Field<&ItemProperty::hp>("hp")
      .Field<&ItemProperty::group>("group")
      .Field<&ItemProperty::target>("target")
      .Field<&ItemProperty::targets>("targets")
      .Field<&ItemProperty::dirs>("dirs")
      .Field<&ItemProperty::hpMax>("hpMax")
      .Field<&ItemProperty::hpMin>("hpMin")
      .Field<&ItemProperty::showHp>("showHp")
      .Field<&ItemProperty::color>("color")
      .Field<&ItemProperty::detail_targets_index>("detail_targets_index")
      .Field<&ItemProperty::detail_targets>("detail_targets")
      .Field<&ItemProperty::index>("index")
      .Field<&ItemProperty::page>("page");
}

}  // namespace Match3Editor
