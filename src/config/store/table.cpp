/*
 * Merges a parsed file into a table. Table::Merge lays down the foundation, replaces tags and
 * patches, has Patch rebuild the patched tags and, for maps, sorts the keys anew. The order
 * matters, as the later steps read what the earlier ones left.
 */
#include "config/store/table.h"

#include <algorithm>

#include "platform/base/text.h"

namespace gen::conf::conf_loader {
namespace {

RowSetPtr Overlaid(const RowSetPtr& below, const RowSetPtr& above) {
  if (below->Count() == 0) return above;
  // Copied first, because `below` may be shared with stored tables.
  auto rows = std::make_shared<RowSet>(*below);
  rows->Overlay(*above);
  return rows;
}

// The foundation goes over the tag's own rows, not under them: only keys that it lacks keep the tag's row.
void Patch(TableFile& file, TableShape shape) {
  for (const auto& [tag, patch] : file.patches) {
    const RowSetPtr* own = file.tags.TryGet(tag);
    RowSetPtr rows = own ? *own : NoRows();
    // With foundation keys {1, 2}, own keys {2, 3} and patch {3}, 1 and 2 come from the foundation
    // and 3 from the patch.
    if (shape != TableShape::SingleRow) rows = Overlaid(rows, file.foundation);
    file.tags.insert_or_assign(tag, Overlaid(rows, patch));
  }
}

std::shared_ptr<const KeyList> SortedKeys(const RowSet& rows) {
  auto keys = std::make_shared<KeyList>(rows.Keys());
  std::ranges::sort(keys->numbers);
  std::ranges::sort(keys->texts, [](const std::string& a, const std::string& b) {
    const int order = Engine::Text::Collate(a, b);
    // Texts that collate as equal fall back to byte order, which keeps the result independent of
    // row order.
    return order != 0 ? order < 0 : a < b;
  });
  return keys;
}

}  // namespace

void Table::Merge(const TableFile& file, const TableInfo& table) {
  rows.foundation = Overlaid(rows.foundation, file.foundation);
  for (const auto& [tag, set] : file.tags) rows.tags.insert_or_assign(tag, set);
  for (const auto& [tag, set] : file.patches) rows.patches.insert_or_assign(tag, set);
  Patch(rows, table.shape);
  loaded = true;

  if (!table.IsMap()) return;
  sorted_keys = {};
  sorted_keys.insert_or_assign(kFoundationTag, SortedKeys(*rows.foundation));
  for (const auto& [tag, set] : rows.tags) {
    if (tag != kFoundationTag) sorted_keys.insert_or_assign(tag, SortedKeys(*set));
  }
}

}  // namespace gen::conf::conf_loader
