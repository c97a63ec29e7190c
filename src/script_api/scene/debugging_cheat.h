// The scripts' options in the debug console. They declare them at run time, and a table of theirs answers every read,
// write, press and question of visibility. Each of its functions may be absent. It lives in a shared_ptr.
#pragma once

#include "core/lua/lua_table_wrapper.h"
#include "platform/base/ordered_map.h"
#include "platform/vendor/console/debug_option.h"

namespace Match3 {

class DebuggingCheat : public std::enable_shared_from_this<DebuggingCheat> {
 public:
  // It becomes the current one.
  explicit DebuggingCheat(std::shared_ptr<Engine::Table> table);
  ~DebuggingCheat();
  static std::shared_ptr<DebuggingCheat> Inst();

  // Takes the options out of the console and lets go of the scripts.
  void Dispose();

  // Replaces an earlier property of that field.
  void AddProperty(const std::string& category, const std::string& field, int32_t sort_priority,
                   const Engine::Type& type, const std::optional<std::string>& display_name);
  void AddNotify(const std::string& category, const std::string& name, int32_t sort_priority);
  // Has the console read that field again, and asks anew which options are visible.
  void SetPropertyChanged(const std::string& field);

  void OnValueChanged(const std::string& name, const Engine::Value& value);
  void OnNotification(const std::string& name);
  void OnNotification(const std::string& name, const Engine::Value& argument);
  void Output(const std::string& command);

  // The current table's value; the fallback without a table or without its function.
  static int32_t OptInt(const std::string& name, int32_t fallback);
  static int32_t OptProp(const std::string& name, int32_t fallback);
  static bool OptBool(const std::string& name, bool fallback);

 private:
  using Function = LuaModule::LuaFunctionWrapper;
  using Option = Engine::OptionContainer::Option;

  struct Functions {
    Function on_value_changed, on_notification, get_int, get_prop, get_bool, get_value, is_visible, set_value, notify;
  };

  template <class T>
  static T Opt(Function Functions::* getter, const std::string& name, T fallback);
  void ShowIfVisible(const Option& option);

  LuaModule::LuaTableWrapper table_;
  Functions functions_;
  Engine::OrderedMap<std::string, Option> properties_;
  std::vector<Option> notifications_;
  // Holds the visible ones.
  const std::shared_ptr<Engine::OptionContainer> container_ = std::make_shared<Engine::OptionContainer>();
};

}  // namespace Match3
