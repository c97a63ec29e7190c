// Loads one table and answers its queries, whatever its rows are. C++ callers use the typed visitors (visitors.h) or
// Data, which only add the row's type; scripts come straight here.
//
// A query names an A/B tag and is answered from one row set of the current snapshot: the tag's own, else the first one
// that the tag's fallback list names, else none. The empty tag stands for the default tag. Every query but SortedKeys
// first loads the table if it has a provider and was never loaded. Nothing that a query returns changes afterwards.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "config/store/conf_manager.h"
#include "config/store/timed_lock.h"

namespace gen::conf::conf_loader {

using FuncGetMap = Engine::Delegate<RowSetPtr(const std::string& tag)>;

class TableVisitor {
 public:
  using Predicate = std::function<bool(const AnyRow&)>;

  explicit TableVisitor(const TableInfo& info);
  static TableVisitor& Of(TableId id);

  const TableInfo& Info() const { return info_; }
  const std::string& GetFileName() const { return file_name_; }

  // Null switches lazy loading off.
  void RegisterDataStreamProvider(DataStreamProvider provider);
  void RegisterLazyLoaderCallback(DataStreamProvider provider) { RegisterDataStreamProvider(std::move(provider)); }
  void RegisterLangDataStreamProvider(LangDataStreamProvider provider) { lang_provider_ = std::move(provider); }
  void ForgetReleasedProvider();
  // A lazy load on behalf of `from` that must succeed: here a missing provider is a failure too.
  bool ReferenceLoadFrom(std::string_view from);
  // Merges a file into the current snapshot, so a slice table gains its rows again with every call.
  // A malformed file is a FormatError and changes nothing, here and in Load.
  void LoadFromStream(std::string_view bytes);
  // Replaces the table in the snapshot that the update is building; outside an update, in the current one.
  void Load(const UpdateContext& context, std::string_view bytes);

  const std::string& DefaultABTag() const { return default_tag_; }
  void SetABDefault(std::string tag) { default_tag_ = std::move(tag); }
  // Keeps the list itself. Null or an empty list removes the tag's list.
  void SetABFallback(std::string_view tag, Engine::List<std::string> fallback);
  std::vector<std::string> ABList();

  // The rows and the tag that they belong to, which is empty when the tag resolved to nothing.
  std::pair<RowSetPtr, std::string> AllWithTag(std::string_view tag);
  RowSetPtr All(std::string_view tag);
  int32_t GetCount(std::string_view tag);
  // Neither loads nor falls back: a tag without a list of its own is a MissingKeyError.
  std::shared_ptr<const KeyList> SortedKeys(std::string_view tag);
  // Null for an empty table, without a report.
  AnyRow Instance(std::string_view tag);
  std::vector<AnyRow> GetByFilter(const Predicate& holds, std::string_view tag);

  // These report a missing row to ConfManager's handler and return null.
  AnyRow Get(int32_t key, std::string_view tag);
  AnyRow Get(std::string_view key, std::string_view tag);
  AnyRow GetByIndex(int32_t index, std::string_view tag);
  AnyRow GetOneByFilter(const Predicate& holds, std::string_view tag);

 private:
  // Borrowed from this thread's note of the table: copy what is needed before calling anything outside.
  struct Selection {
    const RowSetPtr& rows;
    std::string_view tag;
  };

  TablePtr& CurrentTable() const;
  const Table* TryLazyLoad();
  TablePtr LazyLoad();
  Selection Select(std::string_view tag);
  Selection Resolve(const TableFile& table, std::string_view tag) const;
  template <class Key>
  AnyRow GetByKey(Key key, std::string_view tag);
  AnyRow NotFound(std::string_view tag, const std::string& message) const;

  const TableInfo& info_;
  const std::string file_name_;
  std::string default_tag_{ConfManager::TagFoundation};
  Engine::OrderedMap<std::string, Engine::List<std::string>> fallbacks_;
  TimedLock lock_;  // Guards the provider and spans a lazy load, so that threads that ask at once share one load.
  DataStreamProvider provider_;
  LangDataStreamProvider lang_provider_;
};

}  // namespace gen::conf::conf_loader
