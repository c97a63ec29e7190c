/*
 * Builds the one state object behind the configuration store and fills its registries. The
 * constructor stores an empty ConfManager, makes a visitor for each catalogue table and registers
 * that table's hooks, setters and loaders under its file name. Only then does it announce itself
 * through an atomic pointer, which Get reads first. ForgetReleasedCallbacks later puts the
 * replaceable entries back to the same defaults.
 */
#include "config/store/store_state.h"

#include <atomic>
#include <cstdio>

#include "platform/base/errors.h"
#include "platform/base/format.h"
#include "platform/scene/world.h"

namespace gen::conf::conf_loader {
namespace {

// The world owns the state but serves the main thread only; other threads find the state here.
constinit std::atomic<StoreState*> started = nullptr;

// Past the log, which production builds silence.
void PrintNotFound(const std::string& file_name, const std::string& tag, const std::string& message) {
  const std::string line =
      Engine::Format("[WARNING] visit data got null, FileName: {0}, Tag: {1}, Message: {2}\n", file_name, tag, message);
  // Written by length and not as a format, so a percent sign in a tag or message is plain text.
  std::fwrite(line.data(), 1, line.size(), stdout);
}

void ThrowLazyLoadFailed(const std::string& file_name, const std::string& message) {
  throw Engine::Error(Engine::Format("[WARNING] OnLazyLoadFailed, FileName: {0}, Message: {1}", file_name, message));
}

}  // namespace

StoreState::StoreState() : on_data_not_found(PrintNotFound), on_lazy_load_failed(ThrowLazyLoadFailed) {
  current.Store(std::make_shared<ConfManager>());
  for (const TableInfo& table : kCatalogue) {
    visitors[IndexOf(table.id)] = std::make_unique<TableVisitor>(table);
    Register(*visitors[IndexOf(table.id)]);
  }
  // Comes last, so that a thread that sees the pointer also sees the filled registries; the
  // acquire load in Get pairs with this store.
  started = this;
}

StoreState::~StoreState() { started = nullptr; }

StoreState& StoreState::Get() {
  StoreState* state = started.load(std::memory_order_acquire);
  // The pointer is null until the constructor ends and again once the destructor runs; then the
  // world is asked instead.
  return state ? *state : Engine::World::Get<StoreState>();
}

// The entries go by id, so that one that a caller has kept cannot outlive its visitor.
void StoreState::Register(TableVisitor& visitor) {
  const std::string& name = visitor.GetFileName();
  const auto of = [id = visitor.Info().id]() -> TableVisitor& { return TableVisitor::Of(id); };
  // No table refers to another or keeps its values sorted, but each holds its place in the order of these steps.
  const SnapshotHook nothing_to_update = [](UpdateContext&, const Snapshot&) {};

  reference_updaters.insert_or_assign(name, nothing_to_update);
  sort_values_updaters.insert_or_assign(name, nothing_to_update);
  fallback_setters.insert_or_assign(name, [of](const std::string& tag, const Engine::List<std::string>& fallback) {
    of().SetABFallback(tag, fallback);
  });
  default_tag_setters.insert_or_assign(name, [of](const std::string& tag) { of().SetABDefault(tag); });
  data.get_map_functions.insert_or_assign(name, [of](const std::string& tag) { return of().All(tag); });
  name_list.push_back(name);
  RegisterLoaders(visitor);
}

// Runs from Register at construction and again from ForgetReleasedCallbacks, once the registries
// have been emptied.
void StoreState::RegisterLoaders(TableVisitor& visitor) {
  const std::string& name = visitor.GetFileName();
  const auto of = [id = visitor.Info().id]() -> TableVisitor& { return TableVisitor::Of(id); };
  const ProviderSetter set_provider = [of](DataStreamProvider provider) {
    of().RegisterDataStreamProvider(std::move(provider));
  };
  provider_setters.insert_or_assign(name, set_provider);
  update_loaders.insert_or_assign(
      name, [of](UpdateContext& context, const std::string&, std::string_view bytes) { of().Load(context, bytes); });
  data.provider_setters.insert_or_assign(name, set_provider);
  data.loaders.insert_or_assign(name, [of](std::string_view bytes) { of().LoadFromStream(bytes); });
}

void StoreState::ForgetReleasedCallbacks() {
  if (on_data_not_found.GetBody()->Expired()) on_data_not_found = PrintNotFound;
  if (on_lazy_load_failed.GetBody()->Expired()) on_lazy_load_failed = ThrowLazyLoadFailed;
  // Cleared whole, which also drops entries under names that are not tables; the loop below
  // restores those of the tables. The typed map functions stay empty until a script next asks for
  // them.
  provider_setters.clear();
  update_loaders.clear();
  data.provider_setters.clear();
  data.loaders.clear();
  data.typed_map_functions.clear();
  for (const auto& visitor : visitors) {
    visitor->ForgetReleasedProvider();
    RegisterLoaders(*visitor);
  }
}

}  // namespace gen::conf::conf_loader
