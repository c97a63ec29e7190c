// The three kinds of things on the editor's bus. A proxy holds state and announces its changes, a mediator applies
// them to a view, and a command is one action of the designer. All are owned by shared_ptr, so Bind, Guarded and tasks
// work with their `this`.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "editor/model/bus/notification.h"

namespace Match3Editor {

class Notifier : public std::enable_shared_from_this<Notifier> {
 public:
  virtual ~Notifier() = default;
};

// What the bus keeps under a name.
class Registrant : public Notifier {
 public:
  explicit Registrant(std::string name) : name_(std::move(name)) {}

  const std::string& Name() const { return name_; }
  virtual void OnRegister() {}
  virtual void OnRemove() {}

 private:
  std::string name_;
};

class Proxy : public Registrant {
 public:
  using Registrant::Registrant;
};

class Mediator : public Registrant {
 public:
  using Registrant::Registrant;

  // Asked once, when the mediator is registered.
  virtual std::vector<std::string_view> NotificationInterests() const { return {}; }
  virtual void HandleNotification(const Notification& /*notification*/) {}
};

// Each notification gets a new command object, so a command has no state.
class SimpleCommand : public Notifier {
 public:
  virtual void Execute(const Notification& notification) = 0;
};

#define LUMO_EDITOR_COMMAND(Name)                                            \
  class Name final : public ::Match3Editor::SimpleCommand {                  \
   public:                                                                   \
    void Execute(const ::Match3Editor::Notification& notification) override; \
  }

}  // namespace Match3Editor
