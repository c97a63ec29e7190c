/*
 * Publishes the networking classes to the reflection registry, each under an "Engine." name with
 * its constructors, fields and methods. RegisterNetTypes is the entry point: it describes the
 * handler classes first, then the result enum, then WebRequest, whose constructor takes two of
 * those handlers. Where a C++ member does not have the shape that callers should see, a small
 * adapter or lambda is registered in its place. Nothing is kept here; all of it goes into the
 * registry that is passed in.
 */
#include "platform/net/net_types.h"

#include "platform/base/ordered_map.h"
#include "platform/base/text.h"
#include "platform/net/certificate_handler.h"
#include "platform/net/web_request.h"
#include "platform/reflect/describe.h"

namespace Engine {
namespace {

void DescribeHandlers(TypeRegistry& types) {
  // The content type is optional here because a request sends none unless it is given one.
  types.Class<RawUploadHandler>("Engine.RawUploadHandler")
      .Constructor<Bytes, std::optional<std::string>>()
      .Field<&RawUploadHandler::data>("Data")
      .Field<&RawUploadHandler::content_type>("ContentType");
  // Data and Text are registered on the base alone. It gets no constructor here, unlike the two
  // classes below that name it as their base.
  types.Class<DownloadHandler>("Engine.DownloadHandler")
      .Property<&DownloadHandler::Data>("Data")
      .Property<&DownloadHandler::Text>("Text");
  types.Class<BufferDownloadHandler, DownloadHandler>("Engine.BufferDownloadHandler").Constructor<>();
  types.Class<FileDownloadHandler, DownloadHandler>("Engine.FileDownloadHandler").Constructor<std::string>();
  types.Class<CertificateHandler>("Engine.CertificateHandler")
      .Method<&CertificateHandler::ValidateCertificate>("ValidateCertificate");
}

// Turns an empty text into no value, so that callers test for absence instead of comparing with an
// empty string.
std::optional<std::string> ErrorOf(const WebRequest& request) {
  return request.ErrorText().empty() ? std::nullopt : std::optional(request.ErrorText());
}

// Builds a new map on each call, in the order of the reply's fields. Merge has already joined
// repeated fields with commas, so a name does not come up twice.
OrderedMap<std::string, std::string> ResponseHeadersOf(const WebRequest& request) {
  OrderedMap<std::string, std::string> headers;
  for (const auto& [name, value] : request.Response().headers) headers.Add(name, value);
  return headers;
}

}  // namespace

void RegisterNetTypes(TypeRegistry& types) {
  DescribeHandlers(types);
  // The values are numbered by position, from 0 for InProgress to 4 for DataProcessingError.
  // Inserting one in the middle would renumber those after it.
  types.Enum<WebResult>("Engine.WebResult");
  // The defaults match the four constructor parameters in order. Escape is wrapped in a lambda
  // because PercentEncode has a second parameter, the characters to leave alone, which callers are
  // not to supply. SetRequestHeader goes through HttpHeaders::Set, so its ArgumentError applies
  // here too.
  types.Class<WebRequest>("Engine.WebRequest")
      .Constructor<std::string, std::string, std::shared_ptr<DownloadHandler>, std::shared_ptr<RawUploadHandler>>()
      .Defaults("", "GET", nullptr, nullptr)
      .Static<&WebRequest::Get>("Get")
      .Static<&WebRequest::Post>("Post")
      .Static<&WebRequest::GetFile>("GetFile")
      .Static<[](std::string_view text) { return Text::PercentEncode(text); }>("Escape")
      .Static<&Text::PercentDecode>("Unescape")
      .Field<&WebRequest::url>("Url")
      .Field<&WebRequest::method>("Method")
      .Field<&WebRequest::upload_handler>("UploadHandler")
      .Field<&WebRequest::download_handler>("DownloadHandler")
      .Field<&WebRequest::certificate_handler>("CertificateHandler")
      .Field<&WebRequest::timeout>("Timeout")
      .Field<&WebRequest::redirect_limit>("RedirectLimit")
      .Field<&WebRequest::remote_only>("RemoteOnly")
      .Method<[](WebRequest& self, std::string_view name, std::string_view value) { self.headers.Set(name, value); }>(
          "SetRequestHeader")
      .Method<[](const WebRequest& self, std::string_view name) { return self.headers.Get(name); }>("GetRequestHeader")
      .Method<&WebRequest::Send>("Send")
      .Method<&WebRequest::Abort>("Abort")
      .Property<&WebRequest::IsDone>("IsDone")
      .Property<&WebRequest::Result>("Result")
      .Property<&WebRequest::ResponseCode>("ResponseCode")
      .Property<&ErrorOf>("Error")
      .Property<&WebRequest::Data>("Data")
      .Property<&WebRequest::Text>("Text")
      .Property<&WebRequest::DownloadedBytes>("DownloadedBytes")
      .Property<&WebRequest::DownloadProgress>("DownloadProgress")
      .Method<&WebRequest::GetResponseHeader>("GetResponseHeader")
      .Method<&ResponseHeadersOf>("GetResponseHeaders");
}

}  // namespace Engine
