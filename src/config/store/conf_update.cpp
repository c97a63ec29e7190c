// The update protocol of ConfManager: clone, load, publish.
#include <algorithm>

#include "config/store/conf_manager.h"
#include "config/store/store_state.h"
#include "platform/base/errors.h"
#include "platform/base/log.h"

namespace gen::conf::conf_loader {
namespace {

// LockUpdate stores the snapshot under this key, and UpdatingFromCtx reads it back for the steps
// of the update.
constexpr char kUpdatingKey[] = "config-updating";

// The external loaders that one update has locked, in that order. Whichever way the update ends, none stays locked.
class LockedLoaders {
 public:
  LockedLoaders() = default;
  // A copy would unlock the same loaders a second time.
  LockedLoaders(const LockedLoaders&) = delete;
  ~LockedLoaders() {
    // The update's own failure is on its way to the caller, so a second one can only be logged.
    while (unlocked_ < loaders_.size()) Engine::CatchAndLog([&] { UnlockNext(); });
  }

  void LockOnce(std::shared_ptr<IExternalLoader> loader) {
    if (!loader) throw Engine::NullReferenceError("An external loader of the configuration is null");
    // Several names may lead to the same loader, which must be locked and loaded once only.
    if (std::ranges::find(loaders_, loader) != loaders_.end()) return;
    loader->Lock();
    // Added only after Lock has returned, so a loader whose Lock throws is not unlocked.
    loaders_.push_back(std::move(loader));
  }

  // Each loader is released right after its own load. If the second of three fails to load, the
  // first is already unlocked and the destructor unlocks the other two.
  void LoadAndUnlock() {
    while (unlocked_ < loaders_.size()) {
      loaders_[unlocked_]->LoadLockLess();
      UnlockNext();
    }
  }

 private:
  // The position advances before Unlock runs, so a throwing Unlock is not tried again and the
  // destructor's loop still ends.
  void UnlockNext() { loaders_[unlocked_++]->Unlock(); }

  std::vector<std::shared_ptr<IExternalLoader>> loaders_;
  size_t unlocked_ = 0;
};

void Publish(StoreState& store, const Snapshot& snapshot, const std::vector<std::string> loader_names) {
  LockedLoaders loaders;
  // Every lock is taken before the snapshot is stored, so a failing Lock leaves the old one
  // current. Names without a registered loader are skipped.
  for (const std::string& name : loader_names) {
    if (const auto* loader = store.external_loaders.TryGet(name)) loaders.LockOnce(*loader);
  }
  store.current.Store(snapshot);
  loaders.LoadAndUnlock();
}

class InnerAdapter final : public IAdapter {
 public:
  Engine::List<std::string> LockUpdate(UpdateContext& context, const LoadFunction& update) override {
    return ConfManager::LockUpdate(context, update);
  }
  Registry<UpdateLoader>& Loaders() override { return ConfManager::Loaders(); }
  std::string DefaultPath() const override { return {}; }
};

}  // namespace

Engine::List<std::string> ConfManager::LockUpdate(UpdateContext& context, const LoadFunction& update) {
  StoreState& store = StoreState::Get();
  // Held until the function returns, hooks and external loaders included. The clone is made under
  // it, since two updates cloning the same snapshot would lose the tables of whichever published
  // first.
  const auto lock = store.update_lock.Acquire("the configuration update");

  Snapshot snapshot = UpdatingFromCtx(context);
  if (!snapshot) snapshot = GetCurrent()->Clone();
  // Must precede `update`, whose loaders find the snapshot to fill through the context.
  context.insert_or_assign(kUpdatingKey, snapshot);

  const Engine::List<std::string> loader_names = update(context);
  if (const SnapshotHook hook = store.before_publishing) hook(context, snapshot);
  // Runs before publishing, so readers first meet the snapshot with this work done.
  CallEach(store.reference_updaters, context, snapshot);
  // Throws before Publish, so a null list leaves the current snapshot in place.
  if (!loader_names) throw Engine::NullReferenceError("The load function must return a list of names, if an empty one");

  Publish(store, snapshot, *loader_names);

  // From here on readers can already hold the snapshot that these updaters work on.
  CallEach(store.sort_values_updaters, context, snapshot);
  if (const ContextHook hook = store.after_publishing) hook(context);
  return nullptr;
}

Snapshot ConfManager::UpdatingFromCtx(const UpdateContext& context) {
  const std::any* entry = context.TryGet(kUpdatingKey);
  // A missing key, an empty value and a stored nullptr all mean that no update is under way; a
  // value of another type throws below.
  if (!entry || !entry->has_value() || entry->type() == typeid(nullptr)) return nullptr;
  if (const auto* snapshot = std::any_cast<Snapshot>(entry)) return *snapshot;
  throw Engine::InvalidCastError("The update context holds no snapshot under \"config-updating\"");
}

void ConfManager::InstallBeforeCurrentAtomicUpdated(SnapshotHook hook) {
  StoreState::Get().before_publishing = std::move(hook);
}

void ConfManager::InstallAfterCurrentAtomicUpdated(ContextHook hook) {
  StoreState::Get().after_publishing = std::move(hook);
}

void ConfManager::AddExternalLoader(const std::string& key, std::shared_ptr<IExternalLoader> loader) {
  ExternalLoaders().insert_or_assign(key, std::move(loader));
}

void ConfManager::RegisterSortValuesUpdater(const std::string& key, SnapshotHook updater) {
  SortValuesUpdater().insert_or_assign(key, std::move(updater));
}

void ConfManager::RunReferenceUpdate(UpdateContext* context) {
  UpdateContext fresh;
  // Takes no update lock and works on the snapshot that readers are using.
  CallEach(ReferenceUpdate(), context ? *context : fresh, GetCurrent());
}

IAdapter& ConfManager::Adapter() {
  static InnerAdapter adapter;
  return adapter;
}

}  // namespace gen::conf::conf_loader
