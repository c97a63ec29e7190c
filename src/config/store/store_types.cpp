/*
 * Describes the configuration store to scripts. RegisterTypes defines the two enums at once but
 * leaves the members of Data and ConfManager to DescribeData and DescribeConfManager. For each
 * catalogue table, AddQueries adds static methods to Data under names made by QueryName. A call to
 * one of them reaches the thunk in AddQuery, which wraps it in a Query, runs a small function on
 * it and adds the result. The Query finds its table through the overload's data pointer and the
 * visitor through the table's id, and converts an argument when it is asked for.
 */
#include "config/store/store_types.h"

#include <deque>

#include <google/protobuf/descriptor.h>

#include "config/store/data.h"
#include "config/store/row_types.h"
#include "config/store/store_state.h"
#include "platform/base/checked.h"
#include "platform/reflect/describe.h"

// An entry of the update context. What only the host can read, such as the snapshot, is nil to a script.
template <>
struct Engine::Convert<std::any> : Convert<Value> {
  static std::any From(const Value& value) { return value; }
  static Value To(const std::any& entry) {
    // The pointer form of any_cast gives null for another type instead of throwing. It matches the
    // exact type, which is why From stores the Value itself and not what it holds.
    const Value* value = std::any_cast<Value>(&entry);
    return value ? *value : Value();
  }
};

namespace gen::conf {
namespace {

using namespace conf_loader;
using Engine::Parameter;
using Engine::Value;

// A script's call of one of Data's operations on one table. The tag is always the last parameter.
class Query {
 public:
  Query(const Engine::Overload& overload, Engine::Arguments arguments)
      : table(*static_cast<const TableInfo*>(overload.data)),
        visitor(TableVisitor::Of(table.id)),
        overload_(overload),
        arguments_(arguments) {}

  template <class T>
  T Argument(size_t index) const {
    try {
      return Engine::FromValue<T>(arguments_[index]);
    } catch (const Engine::Error&) {
      // Called inside the handler so that the conversion error is still the current exception and
      // can be rethrown with the argument's position. It must not return, as there is no value to
      // give back.
      overload_.RethrowForArgument(index);
    }
  }

  std::string_view Tag() const {
    // An omitted tag becomes the empty string. A query without parameters, such as GetFileName,
    // must not call this, because size() - 1 would wrap round.
    return Argument<std::optional<std::string_view>>(overload_.parameters.size() - 1).value_or("");
  }

  std::shared_ptr<Engine::Callable> Function() const { return Argument<std::shared_ptr<Engine::Callable>>(0); }

  TableVisitor::Predicate Predicate() const {
    const auto function = Function();
    if (!function) return nullptr;
    // Captures `this`, so the predicate is good only while the Query lives, which is until Run
    // returns in the thunk. It shares ownership of the function itself. A nil function gives a
    // null predicate instead.
    return [function, this](const AnyRow& row) { return Engine::CallFunction<bool>(*function, Row(row)); };
  }

  Value Row(AnyRow row) const { return RowValue(table, std::move(row)); }

  // Must stay declared before `visitor`, whose initialiser reads it: members are initialised in
  // the order of their declaration.
  const TableInfo& table;
  TableVisitor& visitor;

 private:
  const Engine::Overload& overload_;
  Engine::Arguments arguments_;
};

Value GetCount(const Query& query) { return query.visitor.GetCount(query.Tag()); }
Value GetFileName(const Query& query) { return Value::Borrow(query.table.file_name); }
Value All(const Query& query) { return RowSetValue(query.table, query.visitor.All(query.Tag())); }
Value SortedKeys(const Query& query) { return KeyListValue(query.visitor.SortedKeys(query.Tag())); }

Value Keys(const Query& query) {
  const RowSetPtr rows = query.visitor.All(query.Tag());
  if (query.table.shape == TableShape::StringMap) return Engine::ToValue(rows->Keys().texts);
  // Reached for maps with number keys, since AddQueries gives slice tables no Keys query. The keys
  // come in the order of the rows, unlike those of SortedKeys.
  return Engine::ToValue(rows->Keys().numbers);
}

// `Key` is the type the argument is read as, string_view for a string map and int32_t for other
// maps, and it selects the matching Get of the visitor.
template <class Key>
Value GetByKey(const Query& query) {
  return query.Row(query.visitor.Get(query.Argument<Key>(0), query.Tag()));
}

Value GetByIndex(const Query& query) {
  return query.Row(query.visitor.GetByIndex(query.Argument<int32_t>(0), query.Tag()));
}

Value GetOneByFilter(const Query& query) {
  return query.Row(query.visitor.GetOneByFilter(query.Predicate(), query.Tag()));
}

Value GetByFilter(const Query& query) {
  std::vector<Value> found;
  for (AnyRow& row : query.visitor.GetByFilter(query.Predicate(), query.Tag()))
    found.push_back(query.Row(std::move(row)));
  return Engine::ToValue(std::move(found));
}

Value Range(const Query& query) {
  const auto visit = query.Function();
  // Held for the whole loop, so a callback that loads or clears data does not change what is being
  // walked.
  const RowSetPtr rows = query.visitor.All(query.Tag());
  for (size_t i = 0; visit && i < rows->Rows().size(); ++i) {
    // In a slice table the key is the position, so the callback gets 0, 1, 2 and so on. With a nil
    // function the loop does not start.
    Engine::CallFunction(*visit, KeyValue(rows->Keys(), i), query.Row(rows->Rows()[i]));
  }
  return {};
}

// The null pointer passed in serves only to deduce the parameter types. The array is static, one
// for each signature, so the span stays valid after the return.
template <class R, class... P>
std::span<const Parameter> ParametersOf(R (*)(P...)) {
  static constexpr std::array<Parameter, sizeof...(P)> kParameters{Engine::Detail::Slot<P>::kParameter...};
  return kParameters;
}

// `Signature` is the query as a script calls it.
template <class Signature, Value (*Run)(const Query&)>
void AddQuery(Engine::Type& data, const TableInfo& table, std::string_view pattern) {
  const auto thunk = [](const Engine::Overload& overload, Engine::Arguments arguments, Engine::Results* results) {
    const Value result = Run(Query(overload, arguments));
    // The caller may pass no results, but the query has run by then, so a Range still makes its
    // calls.
    if (results) results->Add(result);
  };
  const auto parameters = ParametersOf(static_cast<Signature*>(nullptr));
  data.AddMethod(QueryName(pattern, table))
      .Add({.thunk = thunk, .data = &table, .parameters = parameters, .is_static = true});
}

void AddQueries(Engine::Type& data, const TableInfo& table) {
  using Tag = std::optional<std::string_view>;
  using RowOrNil = std::optional<TableRow>;
  using Filter = Engine::Delegate<bool(TableRow row)>;
  using Visit = Engine::Delegate<void(TableKey key, TableRow row)>;

  AddQuery<int32_t(Tag tag), GetCount>(data, table, "GetCount{0}{1}");
  AddQuery<std::string(), GetFileName>(data, table, "GetFileName{0}{1}");
  AddQuery<TableRows(Tag tag), All>(data, table, "Get{0}{1}");
  AddQuery<void(Visit visit, Tag tag), Range>(data, table, "Range{0}{1}");
  AddQuery<std::vector<TableRow>(Filter holds, Tag tag), GetByFilter>(data, table, "Get{0}ByFilter");
  AddQuery<RowOrNil(Filter holds, Tag tag), GetOneByFilter>(data, table, "GetOne{0}ByFilter");
  // Slice tables stop here: what follows needs keys, and their rows are found by index instead.
  if (!table.IsMap()) return AddQuery<RowOrNil(int32_t index, Tag tag), GetByIndex>(data, table, "Get{0}ByIndex");

  AddQuery<std::vector<TableKey>(Tag tag), Keys>(data, table, "Keys{0}{1}");
  AddQuery<std::vector<TableKey>(Tag tag), SortedKeys>(data, table, "SortedKeys{0}{1}");
  if (table.shape == TableShape::StringMap)
    return AddQuery<RowOrNil(std::string key, Tag tag), GetByKey<std::string_view>>(data, table, "Get{0}");
  AddQuery<RowOrNil(int32_t key, Tag tag), GetByKey<int32_t>>(data, table, "Get{0}");
}

// The host's registry gives rows without their type, which a script needs to read them.
TypedMapFunctions& GetMapFunctions() {
  TypedMapFunctions& functions = StoreState::Get().data.typed_map_functions;
  // Filled once and then returned as it is, so entries that a script has replaced stay until the
  // registry is emptied.
  if (!functions.empty()) return functions;
  for (const TableInfo& table : kCatalogue) {
    // The captured reference is to the catalogue entry and not to a loop variable that ends, so it
    // stays good. The host's function is looked up at each call, which means a later replacement
    // in that registry takes effect here too.
    functions[table.file_name] = [&table](const std::optional<std::string>& tag) {
      return RowSetValue(table, Data::GetMapFunctions().at(table.file_name)(tag.value_or("")));
    };
  }
  return functions;
}

void DescribeData(Engine::Type& type) {
  Engine::ClassBuilder<Engine::NoInstances>(type)
      .StaticProperty<&GetMapFunctions>("GetMapFunctions")
      .StaticProperty<&Data::Loaders>("Loaders")
      .StaticProperty<&Data::DataStreamProviderSetter>("DataStreamProviderSetter")
      .StaticProperty<&Data::LazyLoaderSetter>("LazyLoaderSetter")
      .Static<&Data::Clear>("Clear");
  for (const TableInfo& table : kCatalogue) AddQueries(type, table);
}

void DescribeConfManager(Engine::Type& type) {
  Engine::ClassBuilder<Engine::NoInstances>(type)
      .StaticProperty<[] { return ConfManager::TagFoundation; }>("TagFoundation")
      .StaticProperty<[] { return ConfManager::TagCommon; }>("TagCommon")
      .StaticProperty<&ConfManager::NameList>("NameList")
      .StaticProperty<&ConfManager::Loaders>("Loaders")
      .StaticProperty<&ConfManager::DataStreamProviderSetter>("DataStreamProviderSetter")
      .StaticProperty<&ConfManager::LazyLoaderSetter>("LazyLoaderSetter")
      .StaticProperty<&ConfManager::OnDataNotFound, &ConfManager::SetOnDataNotFound>("OnDataNotFound")
      .StaticProperty<&ConfManager::OnLazyLoadFailed, &ConfManager::SetOnLazyLoadFailed>("OnLazyLoadFailed")
      .Static<&ConfManager::SetABDefault>("SetABDefault")
      .Static<&ConfManager::SetABFallback>("SetABFallback")
      .Static<&ConfManager::LockUpdate>("LockUpdate");
}

void DefineEnum(Engine::TypeRegistry& types, const std::string& name) {
  // A deque, so that the pointers given to earlier types stay valid when another enum is added.
  [[clang::no_destroy]] static std::deque<Engine::EnumNames> all_names;
  const auto& schema =
      Engine::Deref(google::protobuf::DescriptorPool::generated_pool()->FindEnumTypeByName(name), name);
  std::vector<Engine::EnumNames::Member> members;
  for (int i = 0; i < schema.value_count(); ++i)
    members.push_back({schema.value(i)->name(), schema.value(i)->number()});
  types.Define(name, Engine::TypeKind::Enum).enum_names = &all_names.emplace_back(std::move(members));
}

}  // namespace

std::string QueryName(std::string_view pattern, const TableInfo& table) {
  // For a map table called Item, "Keys{0}{1}" gives KeysItemMap and "Get{0}ByFilter" gives
  // GetItemByFilter, where the suffix goes unused.
  return Engine::Format(pattern, table.name, table.IsMap() ? "Map" : "Slice");
}

void RegisterTypes(Engine::TypeRegistry& types) {
  types.Define("gen.conf.conf_loader.Data").DescribeLater(DescribeData);
  types.Define("gen.conf.conf_loader.ConfManager").DescribeLater(DescribeConfManager);
  DefineEnum(types, "rawdata.BMMObjType");
  DefineEnum(types, "rawdata.EHard");
}

}  // namespace gen::conf
