/*
 * Builds, converts, compares and prints values whose type is known only at run time. The kind
 * selects which member of the payload is live, so each accessor checks it before reading. Text,
 * functions, tables and shared objects are kept alive by owner_, while the payload holds a plain
 * pointer to them; handled objects carry a guard instead. Failed conversions end in exceptions
 * that name the expected and the actual type.
 */
#include "platform/reflect/value.h"

#include "platform/base/errors.h"
#include "platform/base/format.h"
#include "platform/reflect/callable.h"
#include "platform/reflect/table.h"
#include "platform/reflect/type.h"

namespace Engine {
namespace {

bool IsNumeric(const Value& value) { return value.Kind() == ValueKind::Integer || value.Kind() == ValueKind::Number; }

// A described "==" decides when both sides have the same type. Otherwise structs compare by their
// bytes, and objects by address and guard.
bool SameObject(const Value& a, const Value& b) {
  if (a.GetType() == b.GetType()) {
    if (const Method* equals = a.GetType()->FindMethod(Operator::kEqual)) return equals->Call({a, b}).AsBool();
  }
  // The types must agree too, since an object and its first member can share an address.
  if (a.Kind() != b.Kind() || a.GetType() != b.GetType()) return false;
  // Comparing the full capacity works for smaller structs because Struct zeroes the bytes they
  // leave over.
  if (a.Kind() == ValueKind::Struct) return std::memcmp(a.RawAddress(), b.RawAddress(), Value::kStructCapacity) == 0;
  // The guard counts as well as the address, since memory can be reused once an object is gone.
  return a.RawAddress() == b.RawAddress() && a.Guard() == b.Guard();
}

}  // namespace

Value::Value(std::string text) : kind_(ValueKind::String) {
  // The text moves into shared storage before its address is taken, because a short string may
  // keep its characters inside itself. Copies of the Value then share this one string.
  const auto owned = std::make_shared<const std::string>(std::move(text));
  payload_.text = {owned->data(), owned->size()};
  owner_ = owned;
}

// A null function becomes nil, so a Function value has an address to call. The address is read
// here, before the body moves the pointer into owner_.
Value::Value(std::shared_ptr<Callable> function)
    : kind_(function ? ValueKind::Function : ValueKind::Nil), payload_{.object = {function.get()}} {
  owner_ = std::move(function);
}

Value::Value(std::shared_ptr<Table> table)
    : kind_(table ? ValueKind::Table : ValueKind::Nil), payload_{.object = {table.get()}} {
  owner_ = std::move(table);
}

// The size must not exceed kStructCapacity, the room in the payload. A 12-byte struct leaves the
// last 4 bytes zero, which keeps byte comparison meaningful.
Value Value::Struct(const Type& type, const void* bytes, size_t size) {
  Value value(ValueKind::Struct, {.bytes = {}});
  value.type_ = &type;
  std::memcpy(value.payload_.bytes, bytes, size);
  return value;
}

Value Value::Shared(const Type& type, const void* address, std::shared_ptr<const void> owner) {
  // The empty guard means the object is not tied to a handle; owner_ alone keeps it alive.
  Value value = Handled(type, address, {});
  value.owner_ = std::move(owner);
  return value;
}

Value Value::Handled(const Type& type, const void* address, Handle guard) {
  Value value(ValueKind::Object, {.object = {const_cast<void*>(address), guard}});
  value.type_ = &type;
  return value;
}

Value Value::Member(const Type& type, const void* address) const {
  // A struct's bytes lie inside the Value itself, so the address of a member would dangle once
  // that Value went away.
  if (kind_ == ValueKind::Struct) throw InvalidOperationError("A " + Describe() + " cannot lend out its members");
  Value member = Handled(type, address, Guard());
  // Guard and owner are both passed on, so the member stays valid for as long as its holder does,
  // whichever way that is held.
  member.owner_ = owner_;
  return member;
}

// Taking the argument by value covers copying, moving and self-assignment. A temporary from Borrow
// is built straight into the parameter without a copy, so its text can still be borrowed here and
// must be copied before it is stored.
Value& Value::operator=(Value other) noexcept {
  if (other.IsBorrowed()) other.OwnText();
  kind_ = other.kind_;
  type_ = other.type_;
  payload_ = other.payload_;
  owner_.swap(other.owner_);
  return *this;
}

// The new Value has an owner, so the assignment does not find it borrowed and does not come back
// here.
void Value::OwnText() { *this = Value(std::string(payload_.text.data, payload_.text.size)); }

std::shared_ptr<Callable> Value::AsFunction() const {
  if (kind_ != ValueKind::Function) ThrowExpected("a function");
  // The result shares ownership with owner_ but points at the Callable, so it stays valid after
  // this Value is gone.
  return {owner_, static_cast<Callable*>(payload_.object.address)};
}

std::shared_ptr<Table> Value::AsTable() const {
  if (kind_ != ValueKind::Table) ThrowExpected("a table");
  return {owner_, static_cast<Table*>(payload_.object.address)};
}

int64_t Value::WholeNumber() const {
  if (kind_ != ValueKind::Number) ThrowExpected("an integer");
  const double number = payload_.number;
  // The range is tested before the cast, which is undefined for a double that does not fit. The
  // upper bound is exclusive because 2^63 is one too many, and the negated test also catches NaN.
  // 3.0 gives 3, while 2.5 truncates to 2, differs from the original and is refused.
  if (!(number >= -0x1p63 && number < 0x1p63) || static_cast<double>(static_cast<int64_t>(number)) != number) {
    throw InvalidCastError(Format("expected an integer, got {0}", number));
  }
  return static_cast<int64_t>(number);
}

// The slow path of Address, for nil, structs, destroyed objects and conversions to a base. Nil and
// destruction are ruled out first, so that Cast is not handed the address of an object that no
// longer exists.
void* Value::CastAddress(const Type& type) const {
  if (IsNil()) throw NullReferenceError("expected " + type.Name() + ", got nil");
  if (IsDestroyed()) throw NullReferenceError("the " + type_->Name() + " has been destroyed");
  void* address = IsObject() ? type_->Cast(const_cast<void*>(RawAddress()), type) : nullptr;
  if (address) return address;
  // Containers are named without what may be all that sets them apart.
  if (IsObject() && type_->Name() == type.Name()) {
    const char* difference =
        type.event ? "whose listeners take other arguments" : "that holds its elements in another form";
    throw InvalidCastError(Format("expected {0}, got one {1}", type, difference));
  }
  ThrowExpected(type.Name());
}

bool Value::operator==(const Value& other) const {
  if (IsObject() && other.IsObject()) return SameObject(*this, other);
  // Different kinds are equal only when both are numeric: integer 2 equals number 2.0, but not the
  // string "2".
  if (kind_ != other.kind_) return IsNumeric(*this) && IsNumeric(other) && AsNumber() == other.AsNumber();
  switch (kind_) {
    case ValueKind::Bool: return payload_.flag == other.payload_.flag;
    case ValueKind::Integer: return payload_.integer == other.payload_.integer;
    case ValueKind::Number: return payload_.number == other.payload_.number;
    case ValueKind::String: return AsString() == other.AsString();
    // Functions and tables compare by Identity, so two distinct wrappers can still be equal.
    case ValueKind::Function: return AsFunction()->Identity() == other.AsFunction()->Identity();
    case ValueKind::Table: return AsTable()->Identity() == other.AsTable()->Identity();
    // Only nil gets here, as structs and objects were handled at the top, and two nils are equal.
    default: return true;
  }
}

std::string Value::ToString() const {
  switch (kind_) {
    case ValueKind::Nil: return "";
    case ValueKind::Bool: return ToText(payload_.flag);
    case ValueKind::Integer: return ToText(payload_.integer);
    case ValueKind::Number: return ToText(payload_.number);
    case ValueKind::String: return std::string(AsString());
    case ValueKind::Function: return "function";
    case ValueKind::Table: return "table";
    default: break;
  }
  // Tested before the described ToString is looked up, because that method would run on the
  // destroyed object.
  if (IsDestroyed()) return "destroyed " + type_->Name();
  const Method* to_string = type_->FindMethod("ToString");
  // The method's result is itself a Value and is turned into text in turn.
  return to_string ? to_string->Call({*this}).ToString() : type_->Name();
}

std::string Value::Describe() const {
  switch (kind_) {
    case ValueKind::Nil: return "nil";
    case ValueKind::Bool: return "a boolean";
    case ValueKind::Integer: return "an integer";
    case ValueKind::Number: return "a number";
    case ValueKind::String: return "a string";
    case ValueKind::Function: return "a function";
    case ValueKind::Table: return "a table";
    default: return type_->Name();
  }
}

void Value::ThrowExpected(std::string_view expected) const {
  throw InvalidCastError(Format("expected {0}, got {1}", expected, Describe()));
}

}  // namespace Engine
