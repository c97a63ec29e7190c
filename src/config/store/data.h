// The query facade of the configuration store. For a map table, such as Item, and a slice table, such as Misc:
//
//   GetItem(key)                GetMiscByIndex(index)        one row; or a report, and null
//   GetOneItemByFilter(holds)   GetOneMiscByFilter(holds)    the first that passes; or a report, and null
//   GetItemByFilter(holds)      GetMiscByFilter(holds)       all that pass
//   GetItemMap()                GetMiscSlice()               all rows, in the order of the file
//   RangeItemMap(visit)         RangeMiscSlice(visit)        visit(key or index, row) for each
//   GetCountItemMap()           GetCountMiscSlice()
//   KeysItemMap(), SortedKeysItemMap()
//   GetFileNameItemMap()        GetFileNameMiscSlice()       "ItemConf"
//
// Every query takes an A/B tag as an optional last argument and only forwards to the table's visitor (table_visitor.h).
#pragma once

#include <string_view>

#include "config/store/visitors.h"

// Templates, so that a source file compiles only the operations that it calls.
#define LUMO_CONF_QUERY(Table, Name, Operation) \
  template <class V = Table##Visitor>           \
  static auto Name(std::string_view tag = {}) { \
    return V::Operation(tag);                   \
  }
#define LUMO_CONF_QUERY_WITH(Table, Name, Operation, Argument)                        \
  template <class V = Table##Visitor>                                                 \
  static auto Name(const typename V::Argument& argument, std::string_view tag = {}) { \
    return V::Operation(argument, tag);                                               \
  }

#define LUMO_CONF_ANY_SHAPE(T, Suffix)                                                                      \
  static const std::string& GetFileName##T##Suffix() { return TableVisitor::Of(TableId::T).GetFileName(); } \
  LUMO_CONF_QUERY(T, GetCount##T##Suffix, GetCount)                                                         \
  LUMO_CONF_QUERY(T, Get##T##Suffix, All)                                                                   \
  LUMO_CONF_QUERY_WITH(T, Range##T##Suffix, Range, Walker)                                                  \
  LUMO_CONF_QUERY_WITH(T, Get##T##ByFilter, GetByFilter, Predicate)                                         \
  LUMO_CONF_QUERY_WITH(T, GetOne##T##ByFilter, GetOneByFilter, Predicate)
#define LUMO_CONF_IntMap(T)                          \
  LUMO_CONF_ANY_SHAPE(T, Map)                        \
  LUMO_CONF_QUERY(T, Keys##T##Map, Keys)             \
  LUMO_CONF_QUERY(T, SortedKeys##T##Map, SortedKeys) \
  LUMO_CONF_QUERY_WITH(T, Get##T, Get, KeyArgument)
#define LUMO_CONF_Slice(T)      \
  LUMO_CONF_ANY_SHAPE(T, Slice) \
  LUMO_CONF_QUERY_WITH(T, Get##T##ByIndex, GetByIndex, KeyArgument)
#define LUMO_CONF_StringMap LUMO_CONF_IntMap
#define LUMO_CONF_SingleRow LUMO_CONF_Slice

namespace gen::conf::conf_loader {

class Data {
 public:
  Data() = delete;

  static Registry<FuncGetMap>& GetMapFunctions();
  // These merge a file into the current snapshot. ConfManager::Loaders replace a table, in an update.
  static Registry<StreamLoader>& Loaders();
  static Registry<ProviderSetter>& DataStreamProviderSetter();
  static Registry<ProviderSetter>& LazyLoaderSetter() { return DataStreamProviderSetter(); }

  // Empties every table of the current snapshot. Sorted keys stay, and a table that was loaded is not loaded again
  // lazily: only a loader or an update fills it.
  static void Clear();

#define LUMO_TABLE(Name, Shape) LUMO_CONF_##Shape(Name)
  LUMO_CONF_TABLES(LUMO_TABLE)
#undef LUMO_TABLE
};

}  // namespace gen::conf::conf_loader
