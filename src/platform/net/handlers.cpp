#include "platform/net/handlers.h"

#include <unicode/unistr.h>

#include "platform/base/numbers.h"
#include "platform/base/regex.h"
#include "platform/base/text.h"

namespace Engine {

void BufferDownloadHandler::Finish(const HttpResponse& response) {
  static const Regex charset(R"((?i)charset\s*=\s*"?([a-z0-9_-]{1,40}))");
  const auto match = charset.Match(response.headers.Get("Content-Type").value_or(""));
  charset_ = match ? match->Group(1) : "";
}

std::string BufferDownloadHandler::Text() const {
  std::string converted;
  if (!charset_.empty()) {
    // A character set that the library does not know gives nothing.
    icu::UnicodeString(data_.data(), Narrow<int32_t>(data_.size()), charset_.c_str()).toUTF8String(converted);
  }
  return Text::Sanitise(Text::WithoutByteOrderMark(converted.empty() ? data_ : converted));
}

void FileDownloadHandler::Receive(std::string_view piece) {
  if (!writer_) writer_ = std::make_unique<FileWriter>(path_, options_);
  writer_->Write(piece);
}

void FileDownloadHandler::Finish(const HttpResponse& response) {
  const std::unique_ptr<FileWriter> writer = std::move(writer_);
  if (!response.Ok()) return;
  if (writer) {
    writer->Commit();
  } else {
    Files::Write(path_, {}, options_);
  }
}

}  // namespace Engine
