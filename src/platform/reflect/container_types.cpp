// The members of every list, map and event. They take their object as a Value, since they serve all element types.

#include <list>

#include "platform/base/checked.h"
#include "platform/base/format.h"
#include "platform/reflect/adds_listener.h"
#include "platform/reflect/describe.h"

namespace Engine {
namespace {

template <class Access>
const Access& AccessOf(const Value& self, const Access* Type::* access, std::string_view expected) {
  if (!self.IsObject() || !(self.GetType()->*access)) self.ThrowExpected(expected);
  return *(self.GetType()->*access);
}

const ListAccess& ListOf(const Value& self) { return AccessOf(self, &Type::list, "a list"); }
const MapAccess& MapOf(const Value& self) { return AccessOf(self, &Type::map, "a map"); }
const EventAccess& EventOf(const Value& self) { return AccessOf(self, &Type::event, "an event"); }

size_t Length(const Value& list) { return ListOf(list).Count(list); }

Value ElementAt(const Value& list, int64_t index) { return ListOf(list).Get(list, CheckIndex(index, Length(list))); }

// Reading a table may run a script that changes the list, so indices are checked after this.
Value AsElement(const Value& list, const Value& element) { return Coerce(element, ListOf(list).ElementType()); }

void SetElement(const Value& list, int64_t index, const Value& element) {
  const Value converted = AsElement(list, element);
  ListOf(list).Set(list, CheckIndex(index, Length(list)), converted);
}

void Insert(const Value& list, int64_t index, const Value& element) {
  const Value converted = AsElement(list, element);
  ListOf(list).Insert(list, CheckIndex(index, Length(list) + 1), converted);
}

void Append(const Value& list, const Value& element) { ListOf(list).Append(list, AsElement(list, element)); }

void AppendAll(const Value& list, const Value& more) {
  for (const Value& element : ElementsOf(more)) Append(list, element);
}

void RemoveAt(const Value& list, int64_t index) { ListOf(list).Erase(list, CheckIndex(index, Length(list)), 1); }

int64_t IndexOf(const Value& list, const Value& element) {
  // A list of floats holds the 0.1 that a script added as the nearest float.
  const Value stored = element.Kind() == ValueKind::Number && ListOf(list).ElementType().Kind() == TypeKind::Number
                           ? Value(static_cast<float>(element.AsNumber()))
                           : element;
  for (size_t i = 0; i < Length(list); ++i) {
    const Value candidate = ListOf(list).Get(list, i);
    if (candidate == element || candidate == stored) return static_cast<int64_t>(i);
  }
  return -1;
}

bool Remove(const Value& list, const Value& element) {
  const int64_t index = IndexOf(list, element);
  if (index >= 0) RemoveAt(list, index);
  return index >= 0;
}

// The first element that `match` accepts, or nil.
Value Find(const Value& list, const Value& match) {
  const auto function = match.AsFunction();
  for (const Value& element : ElementsOf(list)) {
    if (CallFunction<bool>(*function, element)) return element;
  }
  return {};
}

// `compare(a, b)` is negative when a comes first. Equal elements keep their order, and an error leaves the list as it
// was. A linked list is sorted because std::sort leaves its range when a script's comparison contradicts itself.
void Sort(const Value& list, const Value& compare) {
  const auto function = compare.AsFunction();
  const std::vector<Value> elements = ElementsOf(list);
  std::list<Value> sorted(elements.begin(), elements.end());
  sorted.sort([&](const Value& a, const Value& b) { return CallFunction<double>(*function, a, b) < 0; });
  if (Length(list) != sorted.size()) throw InvalidOperationError("The list was changed while it was being sorted");
  size_t index = 0;
  for (const Value& element : sorted) ListOf(list).Set(list, index++, element);
}

Value MapElement(const Value& map, const Value& key) { return MapOf(map).Find(map, key).value_or(Value()); }

void SetMapElement(const Value& map, const Value& key, const Value& element) {
  MapOf(map).Set(map, key, Coerce(element, MapOf(map).ElementType()));
}

bool ContainsKey(const Value& map, const Value& key) { return MapOf(map).Find(map, key).has_value(); }

void AddMapElement(const Value& map, const Value& key, const Value& element) {
  if (ContainsKey(map, key)) throw ArgumentError(Format("The map already has the key '{0}'", key));
  SetMapElement(map, key, element);
}

std::vector<Value> MapElements(const Value& map) {
  std::vector<Value> elements = MapOf(map).Keys(map);
  for (Value& key : elements) key = MapElement(map, key);
  return elements;
}

void AddListener(const Value& event, const Value& listener) {
  EventOf(event).Get(event).AddBody(EventOf(event).MakeListener(listener));
}

void RemoveListener(const Value& event, const Value& listener) {
  EventOf(event).Get(event).RemoveBody(EventOf(event).MakeListener(listener).get());
}

ClassBuilder<Value> Members(const char* name) {
  return ClassBuilder<Value>(Detail::NewType(TypeKind::Class, nullptr, name));
}

const Type& DescribeList() {
  return Members("List")
      .Property<&Length>("Count")
      .Property<&Length>("Length")
      .Indexer<&ElementAt, &SetElement>()
      .Method<&Append>("Add")
      .Method<&AppendAll>("AddRange")
      .Method<&Insert>("Insert")
      .Method<&RemoveAt>("RemoveAt")
      .Method<&Remove>("Remove")
      .Method<&IndexOf>("IndexOf")
      .Method<&Find>("Find")
      .Method<&Sort>("Sort")
      .Method<[](const Value& list, const Value& element) { return IndexOf(list, element) >= 0; }>("Contains")
      .Method<[](const Value& list) { ListOf(list).Erase(list, 0, Length(list)); }>("Clear")
      .GetType();
}

const Type& DescribeMap() {
  return Members("Map")
      .Property<[](const Value& map) { return MapOf(map).Count(map); }>("Count")
      .Property<[](const Value& map) { return MapOf(map).Keys(map); }>("Keys")
      .Property<&MapElements>("Values")
      .Indexer<&MapElement, &SetMapElement>()
      .Method<&MapElement>("Get")
      .Method<&SetMapElement>("Set")
      .Method<&AddMapElement>("Add")
      .Method<&ContainsKey>("ContainsKey")
      .Method<[](const Value& map, const Value& key) {
        return std::pair(ContainsKey(map, key), MapElement(map, key));
      }>("TryGetValue")
      .Method<[](const Value& map, const Value& key) { return MapOf(map).Erase(map, key); }>("Remove")
      .Method<[](const Value& map) { MapOf(map).Clear(map); }>("Clear")
      .GetType();
}

const Type& DescribeEvent() {
  return Members("Event")
      .Property<[](const Value& event) { return EventOf(event).Get(event).Count(); }>("Count")
      .Method<&AddListener>("AddListener")
      .With(AddsListener{})
      .Method<&RemoveListener>("RemoveListener")
      .Method<[](const Value& event) { EventOf(event).Get(event).Clear(); }>("RemoveAllListeners")
      .Method<[](const Value& event, Arguments arguments) { EventOf(event).Invoke(event, arguments); }>("Invoke")
      .GetType();
}

}  // namespace

const Type* ContainerMembers(const Type& type) {
  static const Type& list = DescribeList();
  static const Type& map = DescribeMap();
  static const Type& event = DescribeEvent();
  return type.list ? &list : type.map ? &map : type.event ? &event : nullptr;
}

}  // namespace Engine
