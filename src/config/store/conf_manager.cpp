/*
 * Keeps a snapshot as an array of shared, immutable tables, and serves the static members from the
 * one StoreState. Changing a table copies it, alters the copy and swaps that in, so a reader
 * holding the old table sees no change. The Register functions only fill registries; SetABFallback
 * and SetABDefault then call the updaters found there, so one registered later is not told of
 * earlier calls.
 */
#include "config/store/conf_manager.h"

#include <google/protobuf/descriptor.h>

#include "config/store/store_state.h"
#include "platform/base/errors.h"
#include "platform/base/format.h"
#include "platform/scene/world.h"

namespace gen::conf::conf_loader {
namespace {

StoreState& State() { return StoreState::Get(); }

}  // namespace

ConfManager::ConfManager() {
  // All slots share one empty table rather than holding null, because ChangeTable dereferences
  // what it finds in a slot.
  const TablePtr empty = std::make_shared<const Table>();
  for (auto& table : tables_) table.Store(empty);
}

Snapshot ConfManager::Clone() const {
  auto clone = std::make_shared<ConfManager>();
  // Each slot is read under its own lock, so a change made to the source meanwhile may be in the
  // clone for one table and missing for another.
  for (size_t i = 0; i < tables_.size(); ++i) clone->tables_[i].Store(tables_[i].Load());
  return clone;
}

TablePtr ConfManager::ChangeTable(TableId id, const std::function<void(Table&)>& change) {
  // If two threads both copy version 1 and the first swaps in version 2, the second finds its
  // version 1 gone and runs `change` on a copy of version 2, so both changes survive. The
  // overtaken copy is dropped, but effects of `change` outside the table would happen twice.
  return tables_[IndexOf(id)].Update([&](const TablePtr& before) -> TablePtr {
    auto after = std::make_shared<Table>(*before);
    change(*after);
    return after;
  });
}

void ConfManager::Initialize() { State(); }

Snapshot ConfManager::GetCurrent() { return State().current.Load(); }

void ConfManager::SetABFallback(const std::string& tag, const Engine::List<std::string>& fallback) {
  CallEach(ABFallbackUpdater(), tag, fallback);
}

void ConfManager::SetABDefault(const std::string& tag) { CallEach(ABDefaultUpdater(), tag); }

void ConfManager::RegisterABFallbackUpdater(const std::string& name, FallbackSetter updater) {
  ABFallbackUpdater().insert_or_assign(name, std::move(updater));
}

void ConfManager::RegisterABDefaultUpdater(const std::string& name, DefaultTagSetter updater) {
  ABDefaultUpdater().insert_or_assign(name, std::move(updater));
}

NotFoundHandler ConfManager::OnDataNotFound() { return State().on_data_not_found; }

void ConfManager::SetOnDataNotFound(NotFoundHandler handler) {
  // Null is ignored because TriggerDataNotFound calls the handler without testing it.
  if (handler) State().on_data_not_found = std::move(handler);
}

LazyLoadFailedHandler ConfManager::OnLazyLoadFailed() { return State().on_lazy_load_failed; }

void ConfManager::SetOnLazyLoadFailed(LazyLoadFailedHandler handler) {
  if (handler) State().on_lazy_load_failed = std::move(handler);
}

void ConfManager::TriggerDataNotFound(const std::string& file_name, const std::string& tag,
                                      const std::string& message) {
  // The handler called is the copy returned by value, not the stored one, which it may replace
  // while it runs.
  OnDataNotFound()(file_name, tag, message);
}

void ConfManager::ExceptionOnLazyLoadFailed(const std::string& file_name, const std::string& message) {
  // The handler is expected to throw. If it returns, the throw below keeps the promise of
  // [[noreturn]], as callers have no path for going on without the table.
  OnLazyLoadFailed()(file_name, message);
  throw Engine::InvalidOperationError(Engine::Format(
      "[LazyLoadError] Delegate did not throw an exception. Original Message: {0}. FileName: {1}", message, file_name));
}

void ConfManager::ForgetReleasedCallbacks() {
  // Without a store there are no callbacks to forget, so null simply ends the call.
  if (StoreState* state = Engine::World::Find<StoreState>()) state->ForgetReleasedCallbacks();
}

// These return the registries themselves, not copies: what a caller inserts is in the store at
// once, and no lock is taken here.
Registry<ProviderSetter>& ConfManager::DataStreamProviderSetter() { return State().provider_setters; }
Registry<UpdateLoader>& ConfManager::Loaders() { return State().update_loaders; }
Registry<SnapshotHook>& ConfManager::ReferenceUpdate() { return State().reference_updaters; }
Registry<SnapshotHook>& ConfManager::SortValuesUpdater() { return State().sort_values_updaters; }
Registry<FallbackSetter>& ConfManager::ABFallbackUpdater() { return State().fallback_setters; }
Registry<DefaultTagSetter>& ConfManager::ABDefaultUpdater() { return State().default_tag_setters; }
Registry<std::shared_ptr<IExternalLoader>>& ConfManager::ExternalLoaders() { return State().external_loaders; }
std::vector<std::string>& ConfManager::NameList() { return State().name_list; }
Registry<std::string>& ConfManager::ConfCurrentLang() { return State().current_lang; }
Registry<LangProviderSetter>& ConfManager::LangDataStreamProviderSetter() { return State().lang_provider_setters; }
Registry<StreamLoader>& ConfManager::LangPatchers() { return State().lang_patchers; }

bool ConfManager::AutoReferenceUpdate() { return State().auto_reference_update; }
void ConfManager::SetAutoReferenceUpdate(bool value) { State().auto_reference_update = value; }
std::string ConfManager::LazyLang() { return State().lazy_lang; }
void ConfManager::SetLazyLang(std::string language) { State().lazy_lang = std::move(language); }

std::string ConfManager::SchemaName(const google::protobuf::EnumDescriptor& type, int32_t value) {
  // Null for a number that the schema does not define; an unnamed 7 thus becomes "7".
  const google::protobuf::EnumValueDescriptor* member = type.FindValueByNumber(value);
  return member ? member->name() : std::to_string(value);
}

}  // namespace gen::conf::conf_loader
