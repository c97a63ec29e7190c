// ItemVisitor, MiscVisitor and the rest: for each table of the catalogue, its TableVisitor with the type of its rows.
// They hold no logic and cost nothing to compile until they are called. The caller includes the row's generated header,
// such as "rawdata/ItemConf.pb.h".
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "config/store/table_visitor.h"

namespace rawdata {
#define LUMO_TABLE(Name, Shape) class Name;
LUMO_CONF_TABLES(LUMO_TABLE)
#undef LUMO_TABLE
}  // namespace rawdata

namespace gen::conf::conf_loader {

template <class Row>
using RowPtr = std::shared_ptr<const Row>;

// The rows of one tag, by position.
template <class Row>
class RowList {
 public:
  explicit RowList(RowSetPtr rows) : rows_(std::move(rows)) {}

  int32_t Count() const { return rows_->Count(); }
  RowPtr<Row> At(int32_t index) const { return std::static_pointer_cast<const Row>(rows_->At(index)); }

 protected:
  RowSetPtr rows_;
};

// The rows of one tag of a map table, by key as well.
template <class Key, class Row>
class RowMap : public RowList<Row> {
 public:
  using RowList<Row>::RowList;

  const std::vector<Key>& Keys() const { return this->rows_->Keys().template As<Key>(); }
  // Null when there is none, without a report.
  RowPtr<Row> Find(const Key& key) const {
    const AnyRow* row = this->rows_->Find(key);
    return row ? std::static_pointer_cast<const Row>(*row) : nullptr;
  }
};

template <TableId kId, class Row>
class Visitor {
  static constexpr TableShape kShape = kCatalogue[IndexOf(kId)].shape;
  static constexpr bool kIsMap = kCatalogue[IndexOf(kId)].IsMap();
  static constexpr bool kByText = kShape == TableShape::StringMap;

 public:
  // In a slice table, the index.
  using Key = std::conditional_t<kByText, std::string, int32_t>;
  using KeyArgument = std::conditional_t<kByText, std::string_view, int32_t>;
  using Rows = std::conditional_t<kIsMap, RowMap<Key, Row>, RowList<Row>>;
  using Predicate = std::function<bool(const Row&)>;
  using Walker = std::function<void(const Key&, const Row&)>;

  // Loading and the tag settings, which need no type.
  static TableVisitor& Untyped() { return TableVisitor::Of(kId); }

  static const std::string& GetFileName() { return Untyped().GetFileName(); }
  static int32_t GetCount(std::string_view tag = {}) { return Untyped().GetCount(tag); }
  static Rows All(std::string_view tag = {}) { return Rows(Untyped().All(tag)); }

  static void Range(const Walker& visit, std::string_view tag = {}) {
    const RowSetPtr rows = Untyped().All(tag);
    for (int32_t i = 0; visit && i < rows->Count(); ++i) {
      const auto& row = static_cast<const Row&>(*rows->Rows()[i]);
      if constexpr (kIsMap) {
        visit(rows->Keys().template As<Key>()[i], row);
      } else {
        visit(i, row);
      }
    }
  }

  static std::vector<RowPtr<Row>> GetByFilter(const Predicate& holds, std::string_view tag = {}) {
    std::vector<RowPtr<Row>> found;
    for (AnyRow& row : Untyped().GetByFilter(Erased(holds), tag)) found.push_back(Typed(std::move(row)));
    return found;
  }

  static RowPtr<Row> GetOneByFilter(const Predicate& holds, std::string_view tag = {}) {
    return Typed(Untyped().GetOneByFilter(Erased(holds), tag));
  }

  static RowPtr<Row> Get(KeyArgument key, std::string_view tag = {})
    requires kIsMap
  {
    return Typed(Untyped().Get(key, tag));
  }

  static std::vector<Key> Keys(std::string_view tag = {})
    requires kIsMap
  {
    return All(tag).Keys();
  }

  static std::shared_ptr<const std::vector<Key>> SortedKeys(std::string_view tag = {})
    requires kIsMap
  {
    const std::shared_ptr<const KeyList> keys = Untyped().SortedKeys(tag);
    return {keys, &keys->As<Key>()};
  }

  // The row's own key column. Queries go by the key of its entry in the file, which need not be the same.
  static Key MapKey(const Row& row)
    requires kIsMap
  {
    if constexpr (requires { row.id(); }) {
      return row.id();
    } else {
      return row.key();
    }
  }

  static RowPtr<Row> GetByIndex(int32_t index, std::string_view tag = {})
    requires(!kIsMap)
  {
    return Typed(Untyped().GetByIndex(index, tag));
  }

  static RowPtr<Row> Instance(std::string_view tag = {})
    requires(kShape == TableShape::SingleRow)
  {
    return Typed(Untyped().Instance(tag));
  }

 private:
  static RowPtr<Row> Typed(AnyRow row) { return std::static_pointer_cast<const Row>(std::move(row)); }

  static TableVisitor::Predicate Erased(const Predicate& holds) {
    if (!holds) return nullptr;
    return [&holds](const AnyRow& row) { return holds(static_cast<const Row&>(*row)); };
  }
};

#define LUMO_TABLE(Name, Shape) using Name##Visitor = Visitor<TableId::Name, ::rawdata::Name>;
LUMO_CONF_TABLES(LUMO_TABLE)
#undef LUMO_TABLE

}  // namespace gen::conf::conf_loader
