/*
 * Turns a protobuf row into plain members, and the entries of its feature column into flags and
 * numbers. The row constructor copies the columns and hands the entries to Features, which splits
 * each into a name and a value, lets SetFeature fill the member of that name, and records the name
 * in one joined string. ContainFeature searches that string, so it also finds names that have no
 * member.
 */
#include "editor/model/tables/element_data.h"

#include "platform/base/errors.h"
#include "platform/base/numbers.h"
#include "platform/base/regex.h"
#include "platform/base/text.h"
#include "rawdata/ItemConf.pb.h"

namespace Match3Editor {

using namespace Engine;

namespace {

template <class Repeated>
auto ToVector(const Repeated& values) {
  // Parentheses matter: with braces, the deduced type would be a vector holding the two iterators.
  return std::vector(values.begin(), values.end());
}

bool ParseFlag(std::string_view value) {
  // A flag is switched on by its bare name, so "drop" gives true and "drop=1" throws. No entry can
  // state false.
  if (!value.empty()) throw FormatError("CAN NOT convert to type [bool]");
  return true;
}

std::vector<int32_t> ParseSteps(std::string_view value) {
  if (value.empty()) throw FormatError("hp_scale needs numbers separated by |");
  std::vector<int32_t> steps;
  for (const std::string& step : Text::Split(value, "|", Text::Empties::Drop)) steps.push_back(Parse<int32_t>(step));
  return steps;
}

void SetFeature(ElementData::Features& features, std::string_view name, std::string_view value) {
  // An unknown name matches none of these lines and passes without an error. If a name comes
  // twice, the later value replaces the earlier one.
  if (name == "showHp") features.showHp = ParseFlag(value);
  if (name == "target") features.target = ParseFlag(value);
  if (name == "drop") features.drop = ParseFlag(value);
  if (name == "eraseGroup") features.eraseGroup = ParseFlag(value);
  if (name == "hp_scale") features.hp_scale = ParseSteps(value);
  if (name == "hp_init") features.hp_init = Parse<int32_t>(value);
  if (name == "hp_fake") features.hp_fake = Parse<int32_t>(value);
}

}  // namespace

ElementData::Features::Features(const std::vector<std::string>& entries) {
  static const Regex assign(R"((\w+)=(.*))");
  std::vector<std::string> names;
  for (const std::string& entry : entries) {
    std::string name = entry, value;
    if (Text::Contains(entry, "=")) {
      const auto match = assign.Match(entry);
      // An entry such as "=5" has no name before the sign, so it is left out of the joined names
      // too.
      if (!match) continue;
      name = match->Group(1);
      value = match->Group(2);
    }
    SetFeature(*this, names.emplace_back(Text::Trim(name)), Text::Trim(value));
  }
  features = Text::Join(";", names);
}

ElementData::ElementData(const rawdata::Item& row)
    : Id(row.id()),
      Attr(ToVector(row.attr())),
      Category(row.category()),
      EditCategory(row.editcategory()),
      editTargetCategory(row.edittargetcategory()),
      editTargetCategory2(row.edittargetcategory2()),
      CollectPrefab(row.collectprefab()),
      CollectSprite(row.collectsprite()),
      Comment(row.comment()),
      FlyCurve(row.flycurve()),
      HpLimit(ToVector(row.hplimit())),
      Layer(row.layer()),
      Name(row.name()),
      Path(row.path()),
      Prefab(row.prefab()),
      PrefabPattern(row.prefabpattern()),
      Prop(ToVector(row.prop())),
      ShadowCurve(row.shadowcurve()),
      Size(ToVector(row.size())),
      SpritePattern(row.spritepattern()),
      features_(ToVector(row.editfeature())) {}

ElementData::ElementData(int32_t id, std::string name, std::string path, int32_t layer)
    : Id(id), Layer(layer), Name(std::move(name)), Path(std::move(path)) {}

bool ElementData::ContainFeature(std::string_view name) const {
  // A pattern can match the end of an empty string, so an empty list is ruled out first.
  return !features_.features.empty() && Regex(std::string(name) + "(;|$)").IsMatch(features_.features);
}

}  // namespace Match3Editor
