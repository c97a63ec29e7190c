/*
 * Packs a list of event arguments into the payload that handlers receive, and reads single
 * arguments back from it. A KQError at the front is copied into Code and Info but also stays in
 * Args, so index 0 still yields it.
 */
#include "core/kit/events/event_args.h"

#include "core/kit/sdk_values/kq_error.h"
#include "platform/base/checked.h"

using namespace Engine;
using brisvanegame::KQError;

namespace Supports {

std::shared_ptr<EventArgs> EventArgs::For(List<Value> list) {
  if (!list || list->empty()) return nullptr;
  const auto payload = std::make_shared<EventArgs>();
  if (list->front().GetType() == &TypeOf<KQError>()) {
    const auto& error = FromValue<const KQError&>(list->front());
    payload->Code = error.GetErrorCode();
    payload->Info = error.ToJsonString();
  }
  payload->Args = std::move(list);
  return payload;
}

Value EventArgs::operator[](int32_t index) const {
  // The comparison is by value, so -1 is not taken for a huge size: it passes on to At, which
  // throws. Without Args even -1 gives nil.
  if (!Args || std::cmp_greater_equal(index, Args->size())) return {};
  return At(*Args, index);
}

}  // namespace Supports
