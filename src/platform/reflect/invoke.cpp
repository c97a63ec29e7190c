// Calling and assigning by description: the choice of an overload, defaults, and tables in place of host objects.

#include <algorithm>
#include <array>
#include <cmath>

#include "platform/base/empty_ref_error.h"
#include "platform/base/format.h"
#include "platform/base/text.h"
#include "platform/reflect/containers.h"
#include "platform/reflect/table.h"
#include "platform/reflect/thunks.h"
#include "platform/reflect/type.h"

namespace Engine {
namespace {

// Score adds these up, so a higher value must mean a closer match; zero rules the overload out.
enum Fit { kNoFit = 0, kLoose = 1, kClose = 2, kExact = 3 };

constexpr size_t kMaxParameters = 16;
constexpr int kMaxTableDepth = 64;

// A class takes a table only if it can be created first and filled afterwards, so a handle or a
// class without a default constructor does not.
bool TakesTable(const Type& type) {
  return type.list || type.map || (type.Kind() == TypeKind::Class && !type.is_handle && type.HasDefaultConstructor());
}

// A list of components, as GetComponentsInChildren gives it, does for a list of the class that they are.
bool IsRecastList(const Value& value, const Type& type) {
  const auto holds_handles = [](const Type* list) { return list && list->list && list->list->ElementType().is_handle; };
  return value.GetType() != &type && holds_handles(value.GetType()) && holds_handles(&type);
}

// Says yes to every table, even where the parameter wants a table; CoerceWithin then gives it back
// unchanged.
bool NeedsCoercing(const Value& value, const Parameter& parameter) {
  if (value.Kind() == ValueKind::Table) return true;
  return value.Kind() == ValueKind::Object && value.GetType()->list && IsRecastList(value, parameter.type());
}

Value CoerceWithin(const Value& value, const Type& type, int depth);

// Rates one argument without converting it. An integer is exact for an integer parameter and only
// close for a number, so of two such overloads the integer one wins.
Fit FitOf(const Value& value, const Parameter& parameter) {
  const Type& type = parameter.type();
  const TypeKind wanted = type.Kind();
  const auto when = [](bool condition, Fit fit) { return condition ? fit : kNoFit; };
  // Tested before nil, so Any takes nil even when the parameter is not nullable. The lowest rating
  // lets a closer typed overload win.
  if (wanted == TypeKind::Any) return kLoose;
  switch (value.Kind()) {
    case ValueKind::Nil: return when(parameter.nullable, kLoose);
    case ValueKind::Bool: return when(wanted == TypeKind::Bool, kExact);
    case ValueKind::Integer:
      return wanted == TypeKind::Integer ? kExact
                                         : when(wanted == TypeKind::Number || wanted == TypeKind::Enum, kClose);
    case ValueKind::Number:
      if (wanted == TypeKind::Number) return kExact;
      // 2.0 fits an integer parameter and 2.5 does not; neither does NaN, which is not equal to
      // itself.
      return when(wanted == TypeKind::Integer && std::trunc(value.AsNumber()) == value.AsNumber(), kLoose);
    case ValueKind::String: return wanted == TypeKind::String ? kExact : when(wanted == TypeKind::Enum, kLoose);
    case ValueKind::Function: return when(wanted == TypeKind::Function, kExact);
    case ValueKind::Table: return wanted == TypeKind::Table ? kExact : when(TakesTable(type), kLoose);
    default:
      if (value.GetType() == &type) return kExact;
      return value.GetType()->IsA(type) ? kClose : when(IsRecastList(value, type), kLoose);
  }
}

// Negative when the overload cannot take the arguments.
int Score(const Overload& overload, Arguments arguments) {
  const size_t count = overload.parameters.size();
  if (arguments.Count() > count && !overload.variadic) return -1;
  int score = 0;
  for (size_t i = 0; i < count; ++i) {
    // Arguments left out read as nil. With 3 parameters and 1 default, index 2 passes because 2 +
    // 1 >= 3, and it adds nothing to the score.
    if (arguments[i].IsNil() && i + overload.defaults.size() >= count) continue;
    const Fit fit = FitOf(arguments[i], overload.parameters[i]);
    if (fit == kNoFit) return -1;
    if (i < arguments.Count()) score += fit;
  }
  // Of two that fit alike, the one that takes just these arguments wins.
  return 2 * score + (arguments.Count() == count && !overload.variadic);
}

// As the script reference writes it: "?" marks what may be nil or left out.
std::string ParametersOf(const Overload& overload) {
  const size_t count = overload.parameters.size();
  std::vector<std::string> types;
  for (size_t i = 0; i < count; ++i) {
    const Parameter& parameter = overload.parameters[i];
    const bool optional = parameter.nullable || i + overload.defaults.size() >= count;
    types.push_back(parameter.type().Name() + (optional ? "?" : ""));
  }
  if (overload.variadic) types.emplace_back("...");
  return "(" + Text::Join(", ", types) + ")";
}

// A lone overload is returned unscored, so its arguments may still not fit. Among several the
// highest score wins, and the strict comparison leaves a tie to the one added first.
const Overload& Choose(const Method& method, Arguments arguments) {
  if (method.overloads.size() == 1) return method.overloads.front();
  if (method.overloads.empty()) throw MissingMethodError(method.FullName() + " has no constructor");
  const Overload* best = nullptr;
  int best_score = -1;
  for (const Overload& overload : method.overloads) {
    if (const int score = Score(overload, arguments); score > best_score) {
      best = &overload;
      best_score = score;
    }
  }
  if (best) return *best;
  std::vector<std::string> given, taken;
  for (size_t i = 0; i < arguments.Count(); ++i) given.push_back(arguments[i].Describe());
  for (const Overload& overload : method.overloads) taken.push_back(ParametersOf(overload));
  throw ArgumentError(Format("no overload of '{0}' takes ({1}), only {2}", method.FullName(), Text::Join(", ", given),
                             Text::Join(" or ", taken)));
}

// Tells whether the arguments must be rebuilt before the thunk sees them. Having defaults is
// enough, even if every argument was given.
bool NeedsPreparing(const Overload& overload, Arguments arguments) {
  if (!overload.defaults.empty()) return true;
  for (size_t i = 0; i < std::min(arguments.Count(), overload.parameters.size()); ++i) {
    if (NeedsCoercing(arguments[i], overload.parameters[i])) return true;
  }
  return false;
}

// Builds a second argument list of pointers, each to the caller's value, a default or a converted
// value. The converted ones live in `coerced`, which must last until the thunk returns.
void InvokePrepared(const Overload& overload, Arguments arguments, Results* results) {
  const size_t count = overload.parameters.size();
  const size_t total = std::max(count, arguments.Count());
  std::array<Value, kMaxParameters> coerced;
  std::array<const Value*, kMaxParameters> few;
  std::vector<const Value*> many(total > few.size() ? total : 0);
  const std::span<const Value*> prepared = many.empty() ? std::span<const Value*>(few).first(total) : many;

  for (size_t i = 0; i < total; ++i) prepared[i] = &arguments[i];
  // With 3 parameters and 1 default this is 2, so parameter 2 takes defaults[0]. A nil that was
  // passed explicitly takes the default too.
  const size_t first_default = count - overload.defaults.size();
  for (size_t i = 0; i < count; ++i) {
    if (arguments[i].IsNil() && i >= first_default) {
      prepared[i] = &overload.defaults[i - first_default];
    } else if (NeedsCoercing(arguments[i], overload.parameters[i])) {
      try {
        coerced[i] = CoerceWithin(arguments[i], overload.parameters[i].type(), 0);
      } catch (const Error&) {
        overload.RethrowForArgument(i);
      }
      prepared[i] = &coerced[i];
    }
  }
  overload.thunk(overload, Arguments(prepared), results);
}

// Keeps the kinds of error that callers tell apart.
[[noreturn]] void RethrowWithin(const std::string& place) {
  // The bare throw needs an exception that is being handled, so call this only from within a
  // handler. What is not an Error passes through unchanged.
  try {
    throw;
  } catch (const NullReferenceError& error) {
    throw NullReferenceError(place + ": " + error.Message());
  } catch (const InvalidCastError& error) {
    throw InvalidCastError(place + ": " + error.Message());
  } catch (const OutOfRangeError& error) {
    throw OutOfRangeError(place + ": " + error.Message());
  } catch (const Error& error) {
    throw ArgumentError(place + ": " + error.Message(), std::current_exception());
  }
}

// Builds a new object from a table or a recast list, converting the contents recursively and
// leaving the source alone. Any other value comes back as it is, at whatever depth.
Value CoerceWithin(const Value& value, const Type& type, int depth) {
  if (!(value.Kind() == ValueKind::Table ? TakesTable(type) : IsRecastList(value, type))) return value;
  // The count starts at 0, so 65 nested levels pass and the next one throws.
  if (depth > kMaxTableDepth) throw ArgumentError("the table is nested too deeply, or contains itself");
  const Value made = type.Create();
  if (type.list) {
    for (const Value& element : ElementsOf(value)) {
      type.list->Append(made, CoerceWithin(element, type.list->ElementType(), depth + 1));
    }
    return made;
  }
  for (const auto& [key, element] : value.AsTable()->Entries()) {
    if (type.map) {
      type.map->Set(made, key, CoerceWithin(element, type.map->ElementType(), depth + 1));
      continue;
    }
    const Field* field = type.FindField(key.ToString());
    if (!field || field->host_only || field->is_static) {
      throw MissingKeyError(Format("{0} has no field '{1}'", type, key));
    }
    // Converted here and not left to Field::Set, which starts its own count at 0: a table that
    // contains itself would then never reach the depth limit.
    field->Set(made, CoerceWithin(element, field->GetType(), depth + 1));
  }
  return made;
}

}  // namespace

// Converts tables only. A list that needs recasting comes back as it is, unlike in Field::Set.
Value Coerce(const Value& value, const Type& type) {
  return value.Kind() == ValueKind::Table ? CoerceWithin(value, type, 0) : value;
}

void Field::Set(const Value& self, const Value& value) const {
  if (!setter) throw InvalidOperationError("'" + FullName() + "' is read-only");
  try {
    if (value.Kind() == ValueKind::Table || (value.Kind() == ValueKind::Object && value.GetType()->list)) {
      return setter(*this, self, CoerceWithin(value, GetType(), 0));
    }
    setter(*this, self, value);
  } catch (const Error&) {
    RethrowWithin("cannot set '" + FullName() + "'");
  }
}

// Turns a parameter index into the number a caller knows. In a static function index 0 is #1; in
// an instance method index 0 is self and index 1 is #1.
void Overload::RethrowForArgument(size_t index) const {
  if (!is_static && index == 0) RethrowWithin("bad self for '" + method->FullName() + "'");
  RethrowWithin(Format("bad argument #{0} to '{1}'", is_static ? index + 1 : index, method->FullName()));
}

// Must run while the exception of the failed call is being handled, since the rethrows here and in
// RethrowWithin pick it up. It blames one argument if it can, and otherwise names just the method.
void Detail::RethrowFromCall(const Overload& overload, Arguments arguments) {
  const std::string place = "'" + overload.method->FullName() + "'";
  const size_t first = overload.is_static ? 0 : 1;
  try {
    throw;  // An error of any other kind goes on as it is.
  } catch (const EmptyRefError& error) {
    // Looks for a parameter of the C++ type whose reference was empty. If taking the address of
    // its argument fails as well, that argument is blamed, with the message of this second error.
    for (size_t i = first; i < overload.parameters.size(); ++i) {
      const Type& type = overload.parameters[i].type();
      if (!type.CppType() || *type.CppType() != error.ObjectType()) continue;
      try {
        arguments[i].Address(type);
      } catch (const Error&) {
        overload.RethrowForArgument(i);
      }
    }
    RethrowWithin(place);
  } catch (const NullReferenceError&) {
  } catch (const InvalidCastError&) {
  }
  // A callback that is missing, or a value of the wrong kind.
  std::vector<size_t> suspects;
  for (size_t i = first; i < overload.parameters.size(); ++i) {
    const TypeKind kind = overload.parameters[i].type().Kind();
    if (kind == TypeKind::Any || (kind == TypeKind::Function && arguments[i].IsNil())) suspects.push_back(i);
  }
  // Several suspects cannot be told apart, so then no argument is named.
  if (suspects.size() == 1) overload.RethrowForArgument(suspects.front());
  RethrowWithin(place);
}

// InvokePrepared indexes a fixed array by parameter, hence the limit. The overload keeps a plain
// pointer to this method, which must therefore stay where it is.
Overload& Method::Add(Overload overload) {
  if (overload.parameters.size() > kMaxParameters) throw InvalidOperationError(FullName() + " has too many parameters");
  overload.method = this;
  return overloads.emplace_back(std::move(overload));
}

void Method::Invoke(Arguments arguments, Results* results) const {
  const Overload& overload = Choose(*this, arguments);
  // Score has already turned down surplus arguments, so this is for a lone overload. Self is left
  // out of the numbers: an instance method with 3 parameters, given 4 arguments, "takes 2
  // arguments, got 3".
  if (arguments.Count() > overload.parameters.size() && !overload.variadic) {
    const size_t self = overload.is_static ? 0 : 1;
    throw ArgumentError(Format("'{0}' takes {1} arguments, got {2}", FullName(), overload.parameters.size() - self,
                               arguments.Count() - self));
  }
  if (NeedsPreparing(overload, arguments)) return InvokePrepared(overload, arguments, results);
  overload.thunk(overload, arguments, results);
}

Value Method::Call(std::initializer_list<Value> arguments) const {
  FirstResult result;
  Invoke(ArgumentList(arguments), &result);
  return std::move(result.value);
}

}  // namespace Engine
