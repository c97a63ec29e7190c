/*
 * Writes an event name and a script table as one JSON object, in two ways that share the value
 * rules of Converter. TreeConverter makes the text of each member first, so it can replace the
 * name, fill gaps in lists and write a repeated table as null. StreamConverter appends straight to
 * the output and keeps no members. Both turn a table that contains itself into null there, and
 * raise an ArgumentError when nesting or size passes its limit.
 */
#include "script_api/analytics/event_json.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <unordered_set>

#include "platform/base/errors.h"
#include "platform/base/format.h"
#include "platform/base/numbers.h"
#include "platform/base/ordered_map.h"
#include "platform/base/text.h"
#include "script_api/analytics/json_text.h"

using namespace Engine;

namespace Match3 {
namespace {

constexpr std::string_view kNameKey = "eventName";
// The parameter table counts as the first level, so 63 more may be open inside it.
constexpr size_t kMaxDepth = 64;
// Tables that share their parts can make a text that is exponentially longer than they are.
constexpr size_t kMaxBytes = 16 << 20;
// Above this, a lone key is an id or a time stamp rather than a place in a list.
constexpr int32_t kMaxSparseIndex = 65536;

using Entries = std::vector<Table::Entry>;

std::string KeyText(const Value& key) {
  // A whole number can still be of kind Number when it is too large for an integer, such as 1e20.
  if (key.Kind() == ValueKind::Number && std::trunc(key.AsNumber()) == key.AsNumber())
    return ToText(key.AsNumber(), "0");
  return key.ToString();
}

std::optional<int32_t> PositiveIndex(std::string_view text) {
  const auto index = TryParse<int32_t>(text);
  // An empty optional compares below 0, so text that is no number is turned away together with "0"
  // and "-3".
  return index > 0 ? index : std::nullopt;
}

// Lua makes an integer of every whole number that is used as a key.
std::optional<int32_t> PositiveIndex(const Value& key) {
  if (key.Kind() == ValueKind::String) return PositiveIndex(key.AsString());
  if (key.Kind() != ValueKind::Integer || key.AsInteger() < 1 || key.AsInteger() > INT32_MAX) return std::nullopt;
  return static_cast<int32_t>(key.AsInteger());
}

// The entries whose keys are indices. Of the keys 2 and "2", the number counts.
struct Elements {
  // by_index points into the entries, which must outlive this object.
  explicit Elements(const Entries& entries) {
    for (const auto& [key, value] : entries) {
      const auto index = PositiveIndex(key);
      has_other_keys |= !index;
      // Holds in either order of arrival: an integer key overwrites, while a text key just fills a
      // free place.
      if (index && (key.Kind() == ValueKind::Integer || !by_index.contains(*index))) by_index[*index] = &value;
    }
  }

  // The indices are distinct and at least 1, so the largest equals their count exactly when there
  // is no gap: 1, 2, 3 gives 3 and 3, but 1, 3 gives 3 and 2.
  bool RunFromOne() const { return !by_index.empty() && std::cmp_equal(by_index.rbegin()->first, by_index.size()); }
  bool IsArray() const { return RunFromOne() && !has_other_keys; }

  std::map<int32_t, const Value*> by_index;
  bool has_other_keys = false;
};

// What both converters do alike.
class Converter {
 public:
  virtual ~Converter() = default;

 protected:
  virtual void WriteTable(std::string& out, const Table& table) = 0;

  void WriteValue(std::string& out, const Value& value) {
    if (value.IsNil()) {
      out += "null";
    } else if (value.Kind() == ValueKind::Bool) {
      out += value.AsBool() ? "true" : "false";
    } else if (value.Kind() == ValueKind::Integer) {
      AppendJsonInteger(out, value.AsInteger());
    } else if (value.Kind() == ValueKind::Number) {
      AppendJsonNumber(out, value.AsNumber());
    } else if (value.Kind() == ValueKind::String) {
      AppendJsonString(out, value.AsString());
    } else if (value.Kind() == ValueKind::Table) {
      WriteUnlessOpen(out, *value.AsTable());
    } else {
      AppendJsonString(out, value.ToString());
    }
    // Checked after each value, nested ones included, so growth stops early. The stream measures
    // the whole output here, the tree the text of one value.
    if (out.size() > kMaxBytes) throw ArgumentError("the event is too large");
  }

  // The indices must run from 1, since the comma is left out for index 1 alone.
  void WriteArray(std::string& out, const Elements& elements) {
    out += '[';
    for (const auto& [index, value] : elements.by_index) {
      if (index > 1) out += ',';
      WriteValue(out, *value);
    }
    out += ']';
  }

  static void BeginMember(std::string& out, std::string_view name) {
    // Right after the opening brace no comma is due. A finished value cannot end in that
    // character, as text ends in a quote.
    if (out.back() != '{') out += ',';
    AppendJsonString(out, name);
    out += ':';
  }

  std::vector<const void*> open_;  // The tables that are being written, outermost first.

 private:
  void WriteUnlessOpen(std::string& out, const Table& table) {
    // This looks at the tables around the current one, so it breaks cycles but lets two neighbours
    // share a table.
    if (std::ranges::find(open_, table.Identity()) != open_.end()) return void(out += "null");
    if (open_.size() >= kMaxDepth) throw ArgumentError("the tables are nested too deeply");
    open_.push_back(table.Identity());
    WriteTable(out, table);
    open_.pop_back();
  }
};

class TreeConverter final : public Converter {
 public:
  void WriteEvent(std::string& out, std::string_view name, const Table* parameters) {
    Members members;
    AppendJsonString(members[kNameKey], name);
    if (parameters) {
      open_.push_back(parameters->Identity());
      for (auto& [key, json] : MembersOf(parameters->Entries())) {
        // A parameter called eventName replaces the given name in the text, unless its own text is
        // null.
        if (key != kNameKey || json != "null") members[key] = std::move(json);
      }
    }
    WriteObject(out, members);
  }

 private:
  // The JSON text of each value, by name.
  using Members = OrderedMap<std::string, std::string>;

  void WriteTable(std::string& out, const Table& table) override {
    const Entries entries = table.Entries();
    if (const Elements elements(entries); elements.IsArray()) return WriteArray(out, elements);
    // Arrays have already returned, so they are written in full each time. Any other table appears
    // once per event, and later mentions become null, which also bounds the work for shared parts.
    if (!seen_.insert(table.Identity()).second) return void(out += "null");
    const Members members = MembersOf(entries);
    if (!TryWriteSparseArray(out, members)) WriteObject(out, members);
  }

  Members MembersOf(const Entries& entries) {
    Members members;
    size_t bytes = 0;
    for (const auto& [key, value] : entries) {
      std::string json;
      WriteValue(json, value);
      // Each value was measured alone in its own string, so the sum needs a check of its own.
      if ((bytes += json.size()) > kMaxBytes) throw ArgumentError("the event is too large");
      members[KeyText(key)] = std::move(json);
    }
    return members;
  }

  // Reached when the keys are no plain run from 1. Keys 2 and 4 with "a" and "b" give
  // [null,"a",null,"b"]; one key that is no index, or lies above the limit, makes the table an
  // object.
  static bool TryWriteSparseArray(std::string& out, const Members& members) {
    std::vector<std::string_view> places;
    for (const auto& [name, json] : members) {
      const auto index = PositiveIndex(std::string_view(name));
      if (!index || *index > kMaxSparseIndex) return false;
      // Keys may come in any order, and the maximum keeps a smaller one from shortening the list.
      places.resize(std::max<size_t>(places.size(), *index), "null");
      places[*index - 1] = json;
    }
    if (places.empty()) return false;
    out += '[' + Text::Join(",", places) + ']';
    return true;
  }

  static void WriteObject(std::string& out, const Members& members) {
    out += '{';
    for (const auto& [name, json] : members) {
      BeginMember(out, name);
      out += json;
    }
    out += '}';
  }

  std::unordered_set<const void*> seen_;
};

class StreamConverter final : public Converter {
 public:
  void WriteEvent(std::string& out, std::string_view name, const Table* parameters) {
    out += '{';
    BeginMember(out, kNameKey);
    AppendJsonString(out, name);
    if (parameters) {
      open_.push_back(parameters->Identity());
      // The outermost table skips WriteTable, so it is an object even when its keys run from 1,
      // and it keeps a key "n".
      WriteMembers(out, parameters->Entries());
    }
    out += '}';
  }

 private:
  void WriteTable(std::string& out, const Table& table) override {
    Entries entries = table.Entries();
    // The count that table.pack leaves.
    std::erase_if(entries, [](const Table::Entry& entry) { return entry.first == Value::Borrow("n"); });
    // Other keys are dropped once the indices run from 1: {10, 20, x = 1} becomes [10,20], where
    // the tree writes an object with "1", "2" and "x".
    if (const Elements elements(entries); elements.RunFromOne()) return WriteArray(out, elements);
    out += '{';
    WriteMembers(out, entries);
    out += '}';
  }

  void WriteMembers(std::string& out, const Entries& entries) {
    for (const auto& [key, value] : entries) {
      BeginMember(out, KeyText(key));
      WriteValue(out, value);
    }
  }
};

}  // namespace

void WriteEventByTree(std::string& out, std::string_view name, const Table* parameters) {
  // A new converter per event starts with no open or seen tables, even after one that ended in an
  // exception.
  TreeConverter().WriteEvent(out, name, parameters);
}

void WriteEventStreamed(std::string& out, std::string_view name, const Table* parameters) {
  StreamConverter().WriteEvent(out, name, parameters);
}

}  // namespace Match3
