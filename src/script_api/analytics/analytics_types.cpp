/*
 * Describes DataCounter to the script registry, with adapters where a script may give a name or
 * key as text or as an interned index. TextOf resolves either form, and Add and Send put it in
 * front of the native call. Methods that take neither are registered directly.
 */
#include "core/kit/utilities/optimize_lua_gc.h"
#include "platform/reflect/describe.h"
#include "script_api/analytics/data_counter.h"
#include "script_api/script_api_types.h"

using namespace Engine;
using namespace Match3;

namespace ScriptApi {
namespace {

// A name or a key, given as itself or by its interned index. An absent one is empty.
std::string_view TextOf(const Value& text) {
  // The result is a view that owns no text, so whoever keeps it must copy it, as NewEvent does
  // with the name.
  if (text.IsNil()) return {};
  if (text.Kind() == ValueKind::String) return text.AsString();
  const auto& interned = OptimizeLuaGC::GetString(FromValue<int32_t>(text));
  return interned ? std::string_view(*interned) : std::string_view();
}

// Makes one adapter per method, with V as the value type that the script call must match. If index
// 7 holds "level", AddInteger(7, 12) appends ,"level":12. Returning the builder keeps calls
// chainable.
template <auto Method, class V>
DataCounter& Add(DataCounter& builder, const Value& key, V value) {
  return (builder.*Method)(TextOf(key), value);
}

template <auto Function>
void Send(const Value& name, std::shared_ptr<Table> parameters) {
  Function(TextOf(name), parameters);
}

}  // namespace

void RegisterAnalyticsTypes(TypeRegistry& types) {
  using Text = std::optional<std::string_view>;
  // AddParameter is one name with three overloads, for bool, int32_t and text; fractions go
  // through AddFloat or AddDouble. The value of AddStringIndex is itself an index, whichever form
  // its key has.
  types.Class<DataCounter>("Match3.DataCounter")
      .Constructor<>()
      .StaticProperty<&DataCounter::Inst>("Inst")
      .Static<[](const Value& name) -> DataCounter& { return DataCounter::NewEvent(TextOf(name)); }>("NewEvent")
      .Method<&Add<&DataCounter::AddBoolean, bool>>("AddBoolean")
      .Method<&Add<&DataCounter::AddInteger, int32_t>>("AddInteger")
      .Method<&Add<&DataCounter::AddFloat, float>>("AddFloat")
      .Method<&Add<&DataCounter::AddDouble, double>>("AddDouble")
      .Method<&Add<&DataCounter::AddString, Text>>("AddString")
      .Method<&Add<&DataCounter::AddStringIndex, int32_t>>("AddStringIndex")
      .Method<&Add<&DataCounter::AddCustom, std::string_view>>("AddCustom")
      .Method<&Add<&DataCounter::AddBoolean, bool>>("AddParameter")
      .Method<&Add<&DataCounter::AddInteger, int32_t>>("AddParameter")
      .Method<&Add<&DataCounter::AddString, Text>>("AddParameter")
      .Method<&DataCounter::SetFinish>("SetFinish")
      .Method<&DataCounter::GetResult>("GetResult")
      .Method<&DataCounter::Emit>("Emit")
      .Method<&DataCounter::FinishAndEmit>("FinishAndEmit")
      .Method<&DataCounter::FinishAndUpdateUser>("FinishAndUpdateUser")
      .Method<&DataCounter::FinishAndGetResultId>("FinishAndGetResultId")
      .Static<&DataCounter::EmitSnapshot>("EmitSnapshot")
      .Static<&Send<&DataCounter::SendEvent>>("SendEvent")
      .Static<&Send<&DataCounter::SendEventStreamed>>("SendEventStreamed");
}

}  // namespace ScriptApi
