/*
 * Connects a Lua table of debug functions to the debug console. The constructor looks the
 * functions up, makes the new object the current instance and hands its container to the console.
 * AddProperty and AddNotify make options whose closures call those functions, and ShowIfVisible
 * decides whether an option is in the container. The static Opt functions read through the current
 * instance. Dispose cuts the ties to the console before it lets go of functions, table and
 * options.
 */
#include "script_api/scene/debugging_cheat.h"

#include <algorithm>

#include "core/kit/logging/lumo_log.h"
#include "core/lua/lua_utils.h"
#include "platform/base/clock.h"
#include "platform/scene/world.h"
#include "platform/vendor/console/debug_console.h"

using namespace Engine;
using namespace LumoKit;

namespace Match3 {
namespace {

constexpr double kSlowDisposalMilliseconds = 1000;

// Cleared when the instance is disposed or destroyed.
struct Current {
  // Does not own the cheat, which lives through its shared pointers.
  DebuggingCheat* instance = nullptr;
};

// Runs from Dispose and again from the destructor. The comparison protects a newer cheat: an old
// one destroyed later must not clear its entry. Find is used so that a World without the entry is
// coped with.
void Retire(const DebuggingCheat* cheat, const std::shared_ptr<OptionContainer>& container) {
  DebugConsole::RemoveOptionContainer(container);
  if (auto* current = World::Find<Current>(); current && current->instance == cheat) current->instance = nullptr;
}

// For script calls whose failure should not stop the caller: the exception is logged and goes no
// further.
template <class Action>
void LogErrors(Action action) {
  try {
    action();
  } catch (const std::exception&) {
    LumoLog::Exception(std::current_exception());
  }
}

}  // namespace

DebuggingCheat::DebuggingCheat(std::shared_ptr<Table> table) : table_(std::move(table)) {
  const auto query = [&](std::string_view name) { return LuaUtils::QueryFunction(table_, name); };
  // Filled by position, so the order of the names has to match the order of the members of
  // Functions.
  functions_ = {query("OnValueChanged"), query("OnNotification"), query("GetInt"),   query("GetProp"), query("GetBool"),
                query("GetValue"),       query("IsVisible"),      query("SetValue"), query("Notify")};
  World::Get<Current>().instance = this;
  DebugConsole::AddOptionContainer(container_);
}

DebuggingCheat::~DebuggingCheat() { Retire(this, container_); }

// Relies on the cheat being held by a shared pointer. The result keeps it alive for as long as the
// caller holds it.
std::shared_ptr<DebuggingCheat> DebuggingCheat::Inst() {
  DebuggingCheat* current = World::Get<Current>().instance;
  return current ? current->shared_from_this() : nullptr;
}

void DebuggingCheat::Dispose() {
  const double start = Clock::RealSeconds();
  // A copy, because the loop below takes options out of the container. The counts for the log are
  // also taken before anything is cleared.
  const std::vector<Option> visible = container_->Options();
  // Notifications have a run action and properties have none, which is how the two are told apart.
  const auto visible_properties = std::ranges::count_if(visible, [](const Option& option) { return !option->run; });
  const size_t notification_count = notifications_.size();

  // Comes first, so that Inst no longer finds a cheat that is being emptied.
  Retire(this, container_);
  for (const Option& option : visible) container_->Remove(option);
  functions_ = {};
  table_.Dispose();
  properties_.clear();
  notifications_.clear();

  if (const double cost = (Clock::RealSeconds() - start) * 1000; cost > kSlowDisposalMilliseconds) {
    LumoLog::WarningFormat(
        "soft-restart/> dispose DebuggingCheat slow cost={0:0.##}ms visibleProperties={1} notifications={2}", cost,
        visible_properties, notification_count);
  }
}

void DebuggingCheat::AddProperty(const std::string& category, const std::string& field, int32_t sort_priority,
                                 const Type& type, const std::optional<std::string>& display_name) {
  const auto option =
      std::make_shared<DebugOption>(DebugOption{field, category, sort_priority, display_name.value_or(""), &type});
  // A table without GetValue yields an empty Value instead of a failed call.
  option->get = Guarded(this, [this, category, field] {
    return functions_.get_value ? functions_.get_value.InvokeFunc<Value>(category, field) : Value();
  });
  option->set = Guarded(
      this, [this, category, field](const Value& value) { functions_.set_value.InvokeAction(category, field, value); });
  // Declaring a field again replaces its option and takes the old one out. The key is the field
  // alone, so the same field under another category replaces it too.
  container_->Remove(std::exchange(properties_[field], option));
  ShowIfVisible(option);
}

void DebuggingCheat::AddNotify(const std::string& category, const std::string& name, int32_t sort_priority) {
  const auto option = std::make_shared<DebugOption>(DebugOption{name, category, sort_priority});
  option->run = Guarded(this, [this, category, name] { functions_.notify.InvokeAction(category, name, nullptr); });
  // Appended without a search for the name, so declaring a notification twice keeps two options.
  notifications_.push_back(option);
  ShowIfVisible(option);
}

// Visibility is asked again for all options and not just the changed one, since IsVisible may
// depend on the new value. An unknown field skips the notice but still gets this refresh.
void DebuggingCheat::SetPropertyChanged(const std::string& field) {
  if (const Option changed = properties_.GetOr(field)) changed->NotifyChanged();
  // A copy, since the scripts may declare more while they answer.
  std::vector<Option> options = properties_.Values();
  options.insert(options.end(), notifications_.begin(), notifications_.end());
  for (const Option& option : options) ShowIfVisible(option);
}

void DebuggingCheat::ShowIfVisible(const Option& option) {
  // Stays true when the table has no IsVisible or the call fails, so an error in the script does
  // not hide an option.
  bool visible = true;
  if (functions_.is_visible) {
    LogErrors([&] { visible = functions_.is_visible.InvokeFunc<bool>(option->category, option->name); });
  }
  visible ? container_->Add(option) : container_->Remove(option);
}

void DebuggingCheat::OnValueChanged(const std::string& name, const Value& value) {
  // Errors are logged here, whereas OnNotification lets them reach its caller.
  LogErrors([&] { functions_.on_value_changed.InvokeAction(name, value); });
}

void DebuggingCheat::OnNotification(const std::string& name) { functions_.on_notification.InvokeAction(name); }

void DebuggingCheat::OnNotification(const std::string& name, const Value& argument) {
  functions_.on_notification.InvokeAction(name, argument);
  // With an argument, Notify is called as well. The category is null because the caller names
  // none.
  functions_.notify.InvokeAction(nullptr, name, argument);
}

void DebuggingCheat::Output(const std::string& command) {
  // Looked up at each call and not held in functions_ like the others.
  if (table_) LuaUtils::QueryFunction(table_, "Output").InvokeAction(command);
}

// The member pointer selects the getter. The local shared pointer keeps the cheat alive during the
// call, even if the script drops it meanwhile. The fallback covers a missing instance or getter:
// with no instance, OptInt("x", 3) gives 3. An error inside the script is not turned into the
// fallback.
template <class T>
T DebuggingCheat::Opt(Function Functions::* getter, const std::string& name, T fallback) {
  const auto current = Inst();
  if (!current || !(current->functions_.*getter)) return fallback;
  return (current->functions_.*getter).InvokeFunc<T>(name);
}

int32_t DebuggingCheat::OptInt(const std::string& name, int32_t fallback) {
  return Opt(&Functions::get_int, name, fallback);
}
int32_t DebuggingCheat::OptProp(const std::string& name, int32_t fallback) {
  return Opt(&Functions::get_prop, name, fallback);
}
bool DebuggingCheat::OptBool(const std::string& name, bool fallback) {
  return Opt(&Functions::get_bool, name, fallback);
}

}  // namespace Match3
