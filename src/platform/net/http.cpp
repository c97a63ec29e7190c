#include "platform/net/http.h"

#include <algorithm>

#include "platform/base/errors.h"
#include "platform/base/text.h"
#include "platform/net/transfer.h"

namespace Engine {
namespace {

auto FindField(auto& fields, std::string_view name) {
  return std::ranges::find_if(fields, [&](const auto& field) { return Text::EqualsIgnoreCase(field.first, name); });
}

}  // namespace

HttpHeaders::HttpHeaders(std::initializer_list<Field> fields) {
  for (const auto& [name, value] : fields) Set(name, value);
}

void HttpHeaders::Set(std::string_view name, std::string_view value) {
  if (!IsHttpToken(name)) throw ArgumentError(Format("\"{0}\" is not a header's name", name));
  if (value.find_first_of(std::string_view("\r\n\0", 3)) != std::string_view::npos) {
    throw ArgumentError(Format("the value of the header {0} holds a line break or a zero byte", name));
  }
  const auto field = FindField(fields_, name);
  (field != fields_.end() ? *field : fields_.emplace_back()) = Field(name, value);
}

void HttpHeaders::Merge(std::string_view name, std::string_view value) {
  if (const auto field = FindField(fields_, name); field != fields_.end()) {
    field->second.append(",").append(value);
  } else {
    fields_.emplace_back(name, value);
  }
}

std::optional<std::string> HttpHeaders::Get(std::string_view name) const {
  const auto field = FindField(fields_, name);
  if (field == fields_.end()) return std::nullopt;
  return field->second;
}

HttpResponse Fetch(HttpRequest request, std::function<bool()> cancelled) {
  Transfer transfer(std::move(request));
  transfer.RunBlocking(std::move(cancelled));
  return std::move(transfer.Response());
}

}  // namespace Engine
