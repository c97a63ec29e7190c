// Where a request's body comes from and where its reply goes.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "platform/base/bytes.h"
#include "platform/base/files.h"
#include "platform/net/http.h"

namespace Engine {

struct RawUploadHandler {
  Bytes data;
  std::optional<std::string> content_type;  // Used unless the request has that header.
};

// Takes the body of a reply, whatever its status. An error that it raises ends the request as a data-processing error.
// It is called in the middle of the transfer, so it must not start or abort requests.
class DownloadHandler {
 public:
  virtual ~DownloadHandler() = default;

  virtual void Receive(std::string_view piece) = 0;
  // Called once, at the end, with the result so far.
  virtual void Finish(const HttpResponse& response) = 0;

  // Whether the body may have any length. Otherwise see kMostBytesInMemory.
  virtual bool GoesToFile() const { return false; }
  // Empty unless the handler keeps the body in memory.
  virtual Bytes Data() const { return {}; }
  virtual std::string Text() const { return {}; }
};

class BufferDownloadHandler final : public DownloadHandler {
 public:
  void Receive(std::string_view piece) override { data_ += piece; }
  void Finish(const HttpResponse& response) override;

  Bytes Data() const override { return data_; }
  // As valid UTF-8, from the character set that the reply names, or else from UTF-8.
  std::string Text() const override;

 private:
  Bytes data_;
  std::string charset_;
};

// The file appears, whole, only when the request succeeds; until then an older one stays as it is.
class FileDownloadHandler : public DownloadHandler {
 public:
  explicit FileDownloadHandler(std::string path, WriteOptions options = {})
      : path_(std::move(path)), options_(options) {}

  void Receive(std::string_view piece) override;
  void Finish(const HttpResponse& response) override;
  bool GoesToFile() const override { return true; }

 private:
  std::string path_;
  WriteOptions options_;
  std::unique_ptr<FileWriter> writer_;
};

}  // namespace Engine
