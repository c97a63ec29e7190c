// A snapshot of all configuration tables, and as static members the store that publishes one snapshot at a time.
//
// Queries, loads, Data::Clear and updates may run on any threads at once. Everything else that changes the store (its
// handlers, hooks, registries and tag settings) is for moments when none of those runs on another thread.
#pragma once

#include <any>
#include <array>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "config/store/published.h"
#include "config/store/table.h"
#include "platform/base/delegate.h"
#include "platform/base/enum_names.h"
#include "platform/base/list.h"
#include "platform/base/ordered_map.h"

namespace google::protobuf {
class EnumDescriptor;
template <class E>
const EnumDescriptor* GetEnumDescriptor();
}  // namespace google::protobuf

namespace gen::conf::conf_loader {

class ConfManager;
using Snapshot = std::shared_ptr<ConfManager>;

// Handed to every step of one update. All keys but "config-updating" are the caller's. Use a new context for each
// update: one that has been used still names its snapshot, and the next update would change that in place.
using UpdateContext = Engine::OrderedMap<std::string, std::any>;

// By table file name, in the order of the catalogue.
template <class Entry>
using Registry = Engine::OrderedMap<std::string, Entry>;

// Gives the bytes of a table file, or nothing when the file is not to be had.
using DataStreamProvider = Engine::Delegate<std::optional<std::string>(const std::string& file_name)>;
using LangDataStreamProvider =
    Engine::Delegate<std::optional<std::string>(const std::string& file_name, const std::string& language)>;
using ProviderSetter = Engine::Delegate<void(DataStreamProvider provider)>;
using LangProviderSetter = Engine::Delegate<void(LangDataStreamProvider provider)>;
using StreamLoader = Engine::Delegate<void(std::string_view bytes)>;
using UpdateLoader =
    Engine::Delegate<void(UpdateContext& context, const std::string& file_name, std::string_view bytes)>;
// Loads the tables of an update and returns the names of the external loaders that it concerns.
using LoadFunction = Engine::Delegate<Engine::List<std::string>(UpdateContext& context)>;
using SnapshotHook = Engine::Delegate<void(UpdateContext&, const Snapshot&)>;
using ContextHook = Engine::Delegate<void(UpdateContext&)>;
using FallbackSetter = Engine::Delegate<void(const std::string& tag, const Engine::List<std::string>& fallback)>;
using DefaultTagSetter = Engine::Delegate<void(const std::string& tag)>;
using NotFoundHandler =
    Engine::Delegate<void(const std::string& file_name, const std::string& tag, const std::string& message)>;
using LazyLoadFailedHandler = Engine::Delegate<void(const std::string& file_name, const std::string& message)>;

// Data outside the store that must change together with it. It is locked from before the new snapshot is published
// until it has loaded; once locked it is always unlocked, also when the update fails.
class IExternalLoader {
 public:
  virtual ~IExternalLoader() = default;
  virtual void LoadLockLess() = 0;
  virtual void Lock() = 0;
  virtual void Unlock() = 0;
};

// The store, for callers that work through an interface.
class IAdapter {
 public:
  virtual ~IAdapter() = default;
  virtual Engine::List<std::string> LockUpdate(UpdateContext& context, const LoadFunction& update) = 0;
  virtual Registry<UpdateLoader>& Loaders() = 0;
  virtual std::string DefaultPath() const = 0;
};

class ConfManager {
 public:
  static constexpr std::string_view TagFoundation = kFoundationTag;
  // The fallback list of this tag serves every tag without a list of its own.
  static constexpr std::string_view TagCommon = "*";

  // Every table is empty and not loaded.
  ConfManager();

  // The copy shares the tables, which never change, so it costs the same however much is loaded.
  Snapshot Clone() const;
  TablePtr GetTable(TableId id) const { return tables_[IndexOf(id)].Load(); }
  // Replaces a table by a copy that `change(Table&)` has worked on, in one step for readers, and returns the copy.
  // `change` runs again if another thread got in between.
  TablePtr ChangeTable(TableId id, const std::function<void(Table&)>& change);

  // Starts the store, as its first use does too. Call it on the main thread before another thread uses the store.
  static void Initialize();
  // Never null, and never a snapshot that is still being built.
  static Snapshot GetCurrent();

  // Runs `update` on a clone of the current snapshot and publishes the clone; if it fails, readers see nothing of it.
  // Waits up to five seconds for an update on another thread, then throws a TimeoutError. Always returns null.
  static Engine::List<std::string> LockUpdate(UpdateContext& context, const LoadFunction& update);
  // The snapshot that an update is building, or null.
  static Snapshot UpdatingFromCtx(const UpdateContext& context);
  // Null removes the hook.
  static void InstallBeforeCurrentAtomicUpdated(SnapshotHook hook);
  static void InstallAfterCurrentAtomicUpdated(ContextHook hook);
  static void AddExternalLoader(const std::string& key, std::shared_ptr<IExternalLoader> loader);
  static void RegisterSortValuesUpdater(const std::string& key, SnapshotHook updater);
  // Runs the reference updaters on the current snapshot; without a context, on a new one.
  static void RunReferenceUpdate(UpdateContext* context);
  static IAdapter& Adapter();

  // For every table at once. All tables keep the list itself and so follow later changes to it.
  static void SetABFallback(const std::string& tag, const Engine::List<std::string>& fallback);
  static void SetABDefault(const std::string& tag);
  static void RegisterABFallbackUpdater(const std::string& name, FallbackSetter updater);
  static void RegisterABDefaultUpdater(const std::string& name, DefaultTagSetter updater);

  // A handler can be replaced but not removed: null leaves the present one in place.
  static NotFoundHandler OnDataNotFound();
  static void SetOnDataNotFound(NotFoundHandler handler);
  static LazyLoadFailedHandler OnLazyLoadFailed();
  static void SetOnLazyLoadFailed(LazyLoadFailedHandler handler);
  static void TriggerDataNotFound(const std::string& file_name, const std::string& tag, const std::string& message);
  [[noreturn]] static void ExceptionOnLazyLoadFailed(const std::string& file_name, const std::string& message);

  // For when the scripts' functions have been released: the store's own handlers and loaders take their places again,
  // and a table whose provider is gone has none.
  static void ForgetReleasedCallbacks();

  static Registry<ProviderSetter>& DataStreamProviderSetter();
  static Registry<ProviderSetter>& LazyLoaderSetter() { return DataStreamProviderSetter(); }
  // These replace a table, in the snapshot of an update. Data::Loaders merge into the current one.
  static Registry<UpdateLoader>& Loaders();
  static Registry<SnapshotHook>& ReferenceUpdate();
  static Registry<SnapshotHook>& SortValuesUpdater();
  static Registry<FallbackSetter>& ABFallbackUpdater();
  static Registry<DefaultTagSetter>& ABDefaultUpdater();
  static Registry<std::shared_ptr<IExternalLoader>>& ExternalLoaders();
  static std::vector<std::string>& NameList();

  // Held for callers; the store gives them no meaning.
  static bool AutoReferenceUpdate();
  static void SetAutoReferenceUpdate(bool value);
  static std::string LazyLang();
  static void SetLazyLang(std::string language);
  static Registry<std::string>& ConfCurrentLang();
  static Registry<LangProviderSetter>& LangDataStreamProviderSetter();
  static Registry<StreamLoader>& LangPatchers();

  // The name of an enumeration's member as its schema spells it; the digits of a number that names none.
  template <class E>
  static std::string GetOriginalName(E value) {
    if constexpr (Engine::NamedEnum<E>) {
      return Engine::EnumName(value);
    } else {
      return SchemaName(*google::protobuf::GetEnumDescriptor<E>(), value);
    }
  }

 private:
  static std::string SchemaName(const google::protobuf::EnumDescriptor& type, int32_t value);

  std::array<Published<const Table>, kCatalogue.size()> tables_;
};

}  // namespace gen::conf::conf_loader
