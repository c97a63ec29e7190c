// Everything behind the static members of ConfManager, Data and the visitors. It is one object, built in one go, so
// that none of them has to start another. Only the store's own sources include this.
#pragma once

#include <array>
#include <memory>

#include "config/store/conf_manager.h"
#include "config/store/table_visitor.h"
#include "config/store/timed_lock.h"
#include "platform/reflect/value.h"

namespace gen::conf::conf_loader {

using TypedMapFunctions = Registry<Engine::Delegate<Engine::Value(std::optional<std::string> tag)>>;

struct StoreState {
  StoreState();
  ~StoreState();

  static StoreState& Get();
  void ForgetReleasedCallbacks();

  Published<ConfManager> current;
  std::array<std::unique_ptr<TableVisitor>, kCatalogue.size()> visitors;
  TimedLock update_lock;

  NotFoundHandler on_data_not_found;
  LazyLoadFailedHandler on_lazy_load_failed;
  SnapshotHook before_publishing;
  ContextHook after_publishing;

  Registry<ProviderSetter> provider_setters;
  Registry<UpdateLoader> update_loaders;
  Registry<SnapshotHook> reference_updaters;
  Registry<SnapshotHook> sort_values_updaters;
  Registry<FallbackSetter> fallback_setters;
  Registry<DefaultTagSetter> default_tag_setters;
  Registry<std::shared_ptr<IExternalLoader>> external_loaders;
  std::vector<std::string> name_list;

  struct {
    Registry<FuncGetMap> get_map_functions;
    TypedMapFunctions typed_map_functions;  // The same for scripts, filled when they first ask.
    Registry<StreamLoader> loaders;
    Registry<ProviderSetter> provider_setters;
  } data;

  bool auto_reference_update = true;
  std::string lazy_lang;
  Registry<std::string> current_lang;
  Registry<LangProviderSetter> lang_provider_setters;
  Registry<StreamLoader> lang_patchers;

 private:
  void Register(TableVisitor& visitor);
  // The entries that scripts can replace.
  void RegisterLoaders(TableVisitor& visitor);
};

// Calls the entries that the registry holds now, whatever they do to it.
template <class Entry, class... Args>
void CallEach(const Registry<Entry>& registry, Args&&... args) {
  for (const Entry& entry : registry.Values()) entry(args...);
}

}  // namespace gen::conf::conf_loader
