/*
 * Converts levels and their configuration records to JSON text and back. VisitMembers serves both
 * directions: Writer visits a record to build an object, Reader visits it to fill the fields found
 * in one. Both choose an overload by the field's type and recurse through pointers, lists, maps
 * and grids down to plain numbers. Reader first creates a record with its defaults, so a member
 * missing from the JSON keeps its default.
 */
#include "editor/model/level/level_json.h"

#include "editor/model/level/level_config_fields.h"
#include "editor/model/level/level_meta.h"
#include "platform/base/json.h"
#include "platform/base/numbers.h"
#include "platform/reflect/json_reader.h"

namespace Match3Editor {

using namespace Engine;

namespace {

// visit(name, field) for each member of a record's JSON object; the record may be const.
template <class Record, class Visit>
void VisitMembers(Record& record, Visit visit) {
  using Plain = std::remove_const_t<Record>;
  if constexpr (std::same_as<Plain, LevelMeta>) {
    visit("level", record.level);
    visit("size", record.size);
    visit("items", record.items);
    visit("config", record.config);
    visit("ver", record.ver);
    visit("spawnItems", record.spawnItems);
    visit("pages", record.pages);
  } else if constexpr (std::same_as<Plain, PageItem>) {
    visit("size", record.size);
    visit("index", record.index);
    visit("layerData", record.layerData);
    visit("otherData", record.otherData);
    visit("targets", record.targets);
  } else if constexpr (std::same_as<Plain, ItemProperty>) {
    // The members x, y, hpMax, hpMin, showHp and page are not listed, so they are neither written
    // nor read back.
    visit("id", record.id);
    visit("width", record.width);
    visit("height", record.height);
    visit("spawn", record.spawn);
    visit("hp", record.hp);
    visit("group", record.group);
    visit("target", record.target);
    visit("targets", record.targets);
    visit("dirs", record.dirs);
    visit("color", record.color);
    visit("detail_targets_index", record.detail_targets_index);
    visit("detail_targets", record.detail_targets);
    visit("index", record.index);
  } else {
    // The other records are listed in level_config_fields.h; the member pointer turns a listed
    // field into a reference into this record, const if the record is.
    VisitFields(std::type_identity<Plain>(), [&](auto member, const char* name, const LevelMetaAttribute&) {
      visit(name, record.*member.kPointer);
    });
  }
}

// Structs, so that the overloads can call each other in any order.
struct Writer {
  static Json Write(int32_t number) { return number; }
  static Json Write(const std::optional<int32_t>& number) { return number ? Json(*number) : Json(); }

  template <class T>
  static Json Write(const std::shared_ptr<T>& shared) {
    return shared ? Write(*shared) : Json();
  }

  template <class T>
  static Json Write(const std::vector<T>& list) {
    Json array = Json::array();
    for (const T& element : list) array.push_back(Write(element));
    return array;
  }

  template <class T>
  static Json Write(const OrderedMap<std::string, T>& map) {
    Json object = Json::object();
    for (const auto& [key, value] : map) object[key] = Write(value);
    return object;
  }

  static Json Write(const Grid<int32_t>& grid) {
    Json rows = Json::array();
    for (int32_t y = 0; y < grid.Rows(); ++y) {
      // The offset is computed as ptrdiff_t, not in 32 bits. With 9 columns, row 2 starts at cell
      // 18.
      const auto row = grid.begin() + ptrdiff_t{y} * grid.Columns();
      rows.push_back(Json::array_t(row, row + grid.Columns()));
    }
    return rows;
  }

  // Overload resolution prefers the more specialised forms above, so this one is left with the
  // records.
  template <class Record>
  static Json Write(const Record& record) {
    // An element leaves out its null members, while other records write them as null. The test is
    // on the JSON value, so an empty list is still written as [].
    constexpr bool kWritesNull = !std::same_as<Record, ItemProperty>;
    Json object = Json::object();
    VisitMembers(record, [&](const char* name, const auto& field) {
      if (Json value = Write(field); kWritesNull || !value.is_null()) object[name] = std::move(value);
    });
    return object;
  }
};

struct Reader {
  static void Expect(bool holds, std::string_view expected, const Json& json) {
    if (!holds) throw FormatError(Format("expected {0}, found {1}", expected, json.type_name()));
  }

  static void Read(const Json& json, int32_t& number) {
    Expect(json.is_number_integer(), "a whole number", json);
    // An unsigned value is fetched as uint64_t, so one beyond the int64_t range reaches Narrow as
    // it is and not as a negative number.
    number = json.is_number_unsigned() ? Narrow<int32_t>(json.get<uint64_t>()) : Narrow<int32_t>(json.get<int64_t>());
  }

  static void Read(const Json& json, std::optional<int32_t>& number) { Read(json, number.emplace()); }

  template <class T>
  static void Read(const Json& json, std::shared_ptr<T>& shared) {
    if constexpr (std::same_as<T, PageItem>) {
      shared = std::make_shared<PageItem>(0, false);
    } else {
      shared = std::make_shared<T>();
    }
    Read(json, *shared);
  }

  template <class T>
  static void Read(const Json& json, std::vector<T>& list) {
    Expect(json.is_array(), "an array", json);
    list.clear();
    // A null element is not skipped as in a map: a number, list or record read from null fails its
    // type check.
    for (const Json& element : json) Read(element, list.emplace_back());
  }

  template <class T>
  static void Read(const Json& json, OrderedMap<std::string, T>& map) {
    Expect(json.is_object(), "an object", json);
    for (const auto& [key, value] : json.items()) {
      // Tested before map[key], which would create the entry.
      if (!value.is_null()) ReadAt(key, [&] { Read(value, map[key]); });
    }
  }

  static void Read(const Json& json, Grid<int32_t>& grid) {
    PairList rows;
    Read(json, rows);
    // The rows are read as lists first because a grid needs its size up front. The first row sets
    // the width, no rows give 0 x 0, and the constructor refuses a size over the board limits.
    grid = Grid<int32_t>(Narrow<int32_t>(rows.empty() ? 0 : rows[0].size()), Narrow<int32_t>(rows.size()));
    for (int32_t y = 0; y < grid.Rows(); ++y) {
      const IntArray& row = At(rows, y);
      // Without this test a longer row would lose its tail unnoticed: after a first row of 3, the
      // loop takes just 3 cells from a row of 5.
      if (row.size() != rows[0].size()) throw FormatError("the rows differ in length");
      for (int32_t x = 0; x < grid.Columns(); ++x) grid.At(x, y) = At(row, x);
    }
  }

  template <class Record>
  static void Read(const Json& json, Record& record) {
    Expect(json.is_object(), "an object", json);
    // The loop follows the record's fields and not the object's, so JSON members with other names
    // are ignored.
    VisitMembers(record, [&](const char* name, auto& field) {
      if (const Json* member = FindMember(json, name)) ReadAt(name, [&] { Read(*member, field); });
    });
  }
};

}  // namespace

template <class Record>
std::string ToJson(const Record& record) {
  return DumpJson(Writer::Write(record));
}

template <class Record>
std::shared_ptr<Record> FromJson(std::string_view json) {
  std::shared_ptr<Record> record;
  // Reading into the pointer creates the record, so a normal return is never null; a top value
  // that is not an object is a FormatError.
  Reader::Read(ParseJson(json), record);
  return record;
}

// The templates are defined in this source file, so other files can link just to the record types
// instantiated here. A new type needs a line for each direction it uses.
template std::string ToJson(const LevelMeta&);
template std::string ToJson(const LevelConfig&);
template std::string ToJson(const SpawnConfig&);
template std::string ToJson(const PageOrderTargets&);
template std::shared_ptr<LevelMeta> FromJson(std::string_view);
template std::shared_ptr<LevelConfig> FromJson(std::string_view);
template std::shared_ptr<SpawnConfig> FromJson(std::string_view);
template std::shared_ptr<PageOrderTargets> FromJson(std::string_view);

}  // namespace Match3Editor
