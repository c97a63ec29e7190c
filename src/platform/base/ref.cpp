#include "platform/base/ref.h"

#include <cstdlib>
#include <memory>
#include <vector>

#include <cxxabi.h>

#include "platform/base/empty_ref_error.h"
#include "platform/base/text.h"

namespace Engine {
namespace {

// Slot 0 stays empty for ever, so that resolving the default handle needs no special case.
constinit Detail::HandleSlot empty_slot{};
constinit uint32_t first_free = 0;
constinit uint32_t last_instance_id = 0;

uint32_t TakeSlot() {
  if (const uint32_t index = first_free) {
    first_free = Detail::handle_slots[index].next_free;
    return index;
  }
  // Never destroyed: objects with static storage retire after the end of main.
  [[clang::no_destroy]] static std::vector<Detail::HandleSlot> slots(1);
  slots.emplace_back();
  Detail::handle_slots = slots.data();
  return static_cast<uint32_t>(slots.size() - 1);
}

}  // namespace

constinit Detail::HandleSlot* Detail::handle_slots = &empty_slot;

void Detail::ThrowNullRef(const std::type_info& type, bool destroyed) {
  const std::string name = Text::Replace(CppTypeName(type), "::", ".");
  throw EmptyRefError(destroyed ? "The " + name + " has been destroyed" : "There is no " + name, type);
}

Object::Object() : instance_id_(static_cast<int32_t>(++last_instance_id)) {
  handle_.index = TakeSlot();
  Detail::HandleSlot& slot = Detail::handle_slots[handle_.index];
  slot.object = this;
  handle_.generation = slot.generation;
}

Object::~Object() { Retire(); }

void Object::Retire() {
  if (!IsAlive()) return;
  Detail::HandleSlot& slot = Detail::handle_slots[handle_.index];
  slot.object = nullptr;
  // A slot that has used up its generations is not handed out again: an old Ref would name the newcomer.
  if (++slot.generation == 0) return;
  slot.next_free = first_free;
  first_free = handle_.index;
}

std::string Object::ToString() const { return CppTypeName(typeid(*this)); }

std::string CppTypeName(const std::type_info& type) {
  const std::unique_ptr<char, decltype(&std::free)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr),
                                                         &std::free);
  return name ? name.get() : type.name();
}

}  // namespace Engine
