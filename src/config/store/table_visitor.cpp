#include "config/store/table_visitor.h"

#include <array>
#include <optional>

#include "config/store/store_state.h"
#include "platform/base/errors.h"
#include "platform/base/format.h"
#include "platform/reflect/convert.h"

namespace gen::conf::conf_loader {
namespace {

bool Holds(const TableVisitor::Predicate& holds, const AnyRow& row) {
  if (!holds) throw Engine::NullReferenceError("filterFunc is null");
  return holds(row);
}

// Reads the file that a provider gives where the provider has it: a language table is too large to be copied about.
class ParsedFile final : public Engine::Results {
 public:
  explicit ParsedFile(const TableInfo& table) : table_(table) {}

  void Add(const Engine::Value& bytes) override {
    if (!std::exchange(given_, true) && !bytes.IsNil()) file_ = ParseTableFile(table_, bytes.AsString());
  }
  const std::optional<TableFile>& File() const { return file_; }

 private:
  const TableInfo& table_;
  std::optional<TableFile> file_;
  bool given_ = false;
};

}  // namespace

TableVisitor::TableVisitor(const TableInfo& info) : info_(info), file_name_(info.file_name) {
  SetABFallback(ConfManager::TagCommon, Engine::MakeList({default_tag_}));
}

TableVisitor& TableVisitor::Of(TableId id) { return *StoreState::Get().visitors[IndexOf(id)]; }

void TableVisitor::RegisterDataStreamProvider(DataStreamProvider provider) {
  const auto lock = lock_.Acquire(file_name_);
  provider_ = std::move(provider);
}

void TableVisitor::ForgetReleasedProvider() {
  const auto lock = lock_.Acquire(file_name_);
  if (provider_ && provider_.GetBody()->Expired()) provider_ = nullptr;
}

bool TableVisitor::ReferenceLoadFrom(std::string_view from) {
  const auto lock = lock_.Acquire(file_name_);
  if (provider_ && TryLazyLoad()) return true;
  ConfManager::ExceptionOnLazyLoadFailed(file_name_, Engine::Format("lazy load triggered from: {0} failed", from));
}

void TableVisitor::LoadFromStream(std::string_view bytes) {
  const TableFile file = ParseTableFile(info_, bytes);
  ConfManager::GetCurrent()->ChangeTable(info_.id, [&](Table& table) { table.Merge(file, info_); });
}

void TableVisitor::Load(const UpdateContext& context, std::string_view bytes) {
  const Snapshot updating = ConfManager::UpdatingFromCtx(context);
  Table fresh;
  fresh.Merge(ParseTableFile(info_, bytes), info_);
  (updating ? updating : ConfManager::GetCurrent())->ChangeTable(info_.id, [&](Table& table) { table = fresh; });
}

// The steps of a query are inlined because their calls would cost more than its look-up.
//
// Each thread notes the table that it last saw, so that while nothing is published a query takes no lock and touches no
// reference count but its result's. The price is that a replaced table lives on until that thread asks for it again.
[[clang::always_inline]] TablePtr& TableVisitor::CurrentTable() const {
  struct Note {
    uint64_t revision = 0;
    TablePtr table;
  };
  thread_local std::array<Note, kCatalogue.size()> notes;

  Note& note = notes[IndexOf(info_.id)];
  const uint64_t revision = published_revision.load(std::memory_order_acquire);
  if (note.revision != revision) note = {revision, ConfManager::GetCurrent()->GetTable(info_.id)};
  return note.table;
}

// Null when the provider has no file.
[[clang::always_inline]] const Table* TableVisitor::TryLazyLoad() {
  TablePtr& table = CurrentTable();
  if (table->loaded) return table.get();
  // The query is answered from the table that was loaded, even if an update has replaced its snapshot meanwhile.
  TablePtr loaded = LazyLoad();
  if (!loaded) return nullptr;
  table = std::move(loaded);
  return table.get();
}

TablePtr TableVisitor::LazyLoad() {
  const auto lock = lock_.Acquire(file_name_);
  const DataStreamProvider provider = provider_;
  if (TablePtr table = CurrentTable(); table->loaded || !provider) return table;

  ParsedFile result(info_);
  const Engine::Value name = file_name_;
  Engine::ToValue(provider).AsFunction()->Invoke(Engine::Arguments(std::array{&name}), &result);
  if (!result.File()) return nullptr;
  return ConfManager::GetCurrent()->ChangeTable(info_.id, [&](Table& table) {
    // An update may have brought the table while the provider ran, and what it brought is the newer.
    if (!table.loaded) table.Merge(*result.File(), info_);
  });
}

void TableVisitor::SetABFallback(std::string_view tag, Engine::List<std::string> fallback) {
  if (fallback && !fallback->empty()) {
    fallbacks_.insert_or_assign(tag, std::move(fallback));
  } else {
    fallbacks_.erase(tag);
  }
}

std::vector<std::string> TableVisitor::ABList() {
  const Table* table = TryLazyLoad();
  if (!table) throw Engine::Error("lazy load error");
  return table->rows.tags.Keys();
}

[[clang::always_inline]] TableVisitor::Selection TableVisitor::Select(std::string_view tag) {
  const Table* table = TryLazyLoad();
  if (!table) ConfManager::ExceptionOnLazyLoadFailed(file_name_, "lazy load failed");
  if (tag.empty()) tag = default_tag_;
  if (tag == kFoundationTag) [[likely]]
    return {table->rows.foundation, kFoundationTag};
  return Resolve(table->rows, tag);
}

// One level deep: an entry of a fallback list is looked for in the table, never resolved through a list of its own.
TableVisitor::Selection TableVisitor::Resolve(const TableFile& table, std::string_view tag) const {
  const auto rows_of = [&](std::string_view name) -> const RowSetPtr* {
    if (name == kFoundationTag) return &table.foundation;
    const RowSetPtr* rows = table.tags.TryGet(name);
    // The empty tag means no rows, even in a file that has a set under it.
    return rows && name.empty() ? &NoRows() : rows;
  };
  if (const RowSetPtr* rows = rows_of(tag)) return {*rows, tag};

  const Engine::List<std::string>* fallback = fallbacks_.TryGet(tag);
  if (!fallback) fallback = fallbacks_.TryGet(ConfManager::TagCommon);
  if (!fallback) return {NoRows(), {}};
  for (const std::string& entry : **fallback) {
    if (const RowSetPtr* rows = rows_of(entry)) return {*rows, entry};
  }
  return {NoRows(), {}};
}

std::pair<RowSetPtr, std::string> TableVisitor::AllWithTag(std::string_view tag) {
  const Selection selection = Select(tag);
  return {selection.rows, std::string(selection.tag)};
}

RowSetPtr TableVisitor::All(std::string_view tag) { return Select(tag).rows; }

int32_t TableVisitor::GetCount(std::string_view tag) { return Select(tag).rows->Count(); }

std::shared_ptr<const KeyList> TableVisitor::SortedKeys(std::string_view tag) {
  if (tag.empty()) tag = default_tag_;
  const TablePtr& table = CurrentTable();
  if (const auto* keys = table->sorted_keys.TryGet(tag)) return *keys;
  throw Engine::MissingKeyError(Engine::Format(
      table->loaded ? "{0} has no sorted keys for the tag '{1}'"
                    : "{0} is not loaded yet, and asking for sorted keys does not load it: make another query first",
      file_name_, tag));
}

AnyRow TableVisitor::Instance(std::string_view tag) {
  const std::vector<AnyRow>& rows = Select(tag).rows->Rows();
  return rows.empty() ? nullptr : rows.front();
}

template <class Key>
AnyRow TableVisitor::GetByKey(Key key, std::string_view tag) {
  const Selection selection = Select(tag);
  if (const AnyRow* row = selection.rows->Find(key)) return *row;
  return NotFound(selection.tag, Engine::Format("key: {0} not exist", key));
}

AnyRow TableVisitor::Get(int32_t key, std::string_view tag) { return GetByKey(key, tag); }

AnyRow TableVisitor::Get(std::string_view key, std::string_view tag) { return GetByKey(key, tag); }

AnyRow TableVisitor::GetByIndex(int32_t index, std::string_view tag) {
  const Selection selection = Select(tag);
  if (index >= 0 && index < selection.rows->Count()) return selection.rows->Rows()[index];
  return NotFound(selection.tag, Engine::Format("Index: {0} not exist", index));
}

std::vector<AnyRow> TableVisitor::GetByFilter(const Predicate& holds, std::string_view tag) {
  const RowSetPtr rows = All(tag);
  std::vector<AnyRow> found;
  for (const AnyRow& row : rows->Rows()) {
    if (Holds(holds, row)) found.push_back(row);
  }
  return found;
}

AnyRow TableVisitor::GetOneByFilter(const Predicate& holds, std::string_view tag) {
  const auto [rows, resolved] = AllWithTag(tag);
  for (const AnyRow& row : rows->Rows()) {
    if (Holds(holds, row)) return row;
  }
  return NotFound(resolved, "GetOneByFilter not exist");
}

AnyRow TableVisitor::NotFound(std::string_view tag, const std::string& message) const {
  ConfManager::TriggerDataNotFound(file_name_, std::string(tag), message);
  return nullptr;
}

}  // namespace gen::conf::conf_loader
