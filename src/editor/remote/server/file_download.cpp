// ETServer: the download in ranges.
#include "editor/remote/server/et_server.h"
#include "platform/base/files.h"
#include "platform/base/format.h"
#include "platform/base/log.h"
#include "platform/base/numbers.h"
#include "platform/base/paths.h"
#include "platform/base/regex.h"
#include "platform/net/web_request.h"
#include "platform/scene/waits.h"

namespace Match3Editor {

using namespace Engine;

namespace {

// 4 MiB, or 4194304 bytes: the first range asked for is bytes=0-4194303.
constexpr int64_t kChunkSize = 4 << 20;
// Applies to each request, not to the download as a whole.
constexpr float kTimeoutSeconds = 120;
// Counts failures in a row; a stored chunk sets the count back to zero.
constexpr int32_t kAttempts = 4;
// Multiplied by the number of failures so far: the pauses are 1.5, 3 and 4.5 seconds, and the
// fourth failure ends the download.
constexpr float kPauseSeconds = 1.5f;
constexpr int32_t kRangeNotSatisfiable = 416;

// Collects the chunks in a file beside the destination and moves it there once it is complete. An
// object serves one Run, since its counters are not reset.
class Download {
 public:
  Download(std::string url, std::string save_path) : url_(std::move(url)), save_path_(std::move(save_path)) {}

  Task<ServerReply> Run() {
    Log::Info(Format("Downloading file: {0} -> {1}", url_, save_path_));
    if (const std::string folder = Paths::Directory(save_path_); !folder.empty()) Files::CreateDirectories(folder);
    // Partial replies are appended, so a leftover of an earlier download would end up at the front
    // of this one.
    Files::Delete(temp_path_);

    for (int32_t failures = 0;;) {
      const auto request = NewRequest();
      co_await request->Send();
      // A file of unknown length that ends with a full chunk shows its end only so.
      if (request->ResponseCode() == kRangeNotSatisfiable && !total_ && downloaded_ > 0) co_return Finish();

      const Bytes body = request->Data();
      const ServerReply failure = CheckAttempt(*request, body, failures + 1);
      if (failure.Ok()) {
        failures = 0;
        // What Store throws, such as a full disk or a range that does not fit, leaves the loop at
        // once and is not tried again.
        if (!Store(*request, body)) co_return Finish();
      } else if (++failures < kAttempts) {
        co_await Seconds(static_cast<float>(failures) * kPauseSeconds);
      } else {
        // With a known total the loop goes on only while bytes are lacking, so Finish throws here
        // and the reply tells how far the download came. Without a total, the last failure is the
        // reply.
        co_return total_ ? Finish() : failure;
      }
    }
  }

 private:
  std::shared_ptr<WebRequest> NewRequest() const {
    const auto request = WebRequest::Get(url_);
    // Both ends are inclusive, hence the -1: after one full chunk this asks for
    // bytes=4194304-8388607. A compressed body would not match these offsets, so "identity" asks
    // for plain bytes.
    request->headers = {{"Range", Format("bytes={0}-{1}", downloaded_, downloaded_ + kChunkSize - 1)},
                        {"Accept-Encoding", "identity"}};
    request->timeout = kTimeoutSeconds;
    request->remote_only = true;
    return request;
  }

  // The failures that are worth another try.
  ServerReply CheckAttempt(const WebRequest& request, std::string_view body, int32_t attempt) const {
    const auto fail = [&](int32_t code, std::string text, std::string_view line) {
      // `line` is a second format string, with {0} for the code, {1} for the address and {2} for
      // the text; a caller leaves out what it does not need.
      Log::Error(Format("Download file failed (retry {0}/{1}): ", attempt, kAttempts) + Format(line, code, url_, text));
      return ServerReply{code, std::move(text)};
    };
    const int32_t status = request.ResponseCode();
    if (!request.Ok()) {
      const std::string& text = request.ErrorText();
      return fail(FailureCodeOf(request), text.empty() ? "unknown error" : text, "[{0}] {1}\n{2}");
    }
    // An empty partial reply would not advance downloaded_, and with a known total the same range
    // would be asked for without end. A file of zero bytes therefore counts as a failure too.
    if (body.empty()) return fail(ServerReply::kUnreadable, "empty response body", "{1}\n{2}");
    if (status != 200 && status != 206) return fail(status, Format("unexpected http status: {0}", status), "[{0}] {1}");
    return {};
  }

  void ReadTotal(const WebRequest& request, bool partial) {
    const std::string header = request.GetResponseHeader("Content-Range").value_or("");
    const auto refuse = [&](const std::string& text) {
      Log::Error("Download file failed: " + url_ + "\n" + text);
      throw FormatError(text);
    };
    if (const auto range = ETServer::TryParseContentRange(header)) {
      // A chunk from another offset would be appended in the wrong place and spoil the file
      // without a sign.
      if (partial && range->start != downloaded_) {
        refuse(Format("invalid content-range start: expected={0}, got={1}", downloaded_, range->start));
      }
      if (range->end < range->start) refuse("invalid content-range: " + header);
      total_ = range->total;
    } else if (!partial) {
      // Only for a whole reply, because the Content-Length of a partial one is the size of the
      // chunk.
      if (auto length = TryParse<int64_t>(request.GetResponseHeader("Content-Length").value_or(""))) total_ = length;
    }
  }

  // Whether there is more to ask for.
  bool Store(const WebRequest& request, std::string_view body) {
    const bool partial = request.ResponseCode() == 206;
    // Comes before the write, so that a refused range leaves the temporary file untouched.
    ReadTotal(request, partial);
    // A 200 carries the whole file even though a range was asked for, so it replaces what was
    // gathered and the count starts over.
    Saving(temp_path_, [&] { partial ? Files::Append(temp_path_, body) : Files::Write(temp_path_, body); });
    downloaded_ = (partial ? downloaded_ : 0) + std::ssize(body);
    // With a total of 10 MiB this is true at 4 and 8 and false at 10. Without a total, a chunk
    // shorter than asked for marks the end.
    return partial && (total_ ? downloaded_ < *total_ : std::ssize(body) >= kChunkSize);
  }

  ServerReply Finish() const {
    // Also catches a whole reply whose body is shorter than its Content-Length.
    if (total_ && downloaded_ < *total_) throw IoError(Format("download incomplete: {0}/{1}", downloaded_, *total_));
    Saving(save_path_, [&] { Files::Move(temp_path_, save_path_); });
    Log::Info(Format("File downloaded successfully: {0}, size={1}", save_path_, downloaded_));
    return {0, save_path_};
  }

  // Logs which path failed and throws on, so that the error still becomes the task's reply.
  static void Saving(const std::string& path, const std::function<void()>& write) {
    try {
      write();
    } catch (const IoError& error) {
      Log::Error("Save file failed: " + path + ", error=" + error.Message());
      throw;
    }
  }

  const std::string url_;
  const std::string save_path_;
  // Built from save_path_, so it must stay declared after it: members are initialized in the order
  // of their declaration.
  const std::string temp_path_ = save_path_ + ".downloading";
  // Bytes in the temporary file, and so the start of the next range.
  int64_t downloaded_ = 0;
  std::optional<int64_t> total_;
};

}  // namespace

ETServer::Reply ETServer::DownloadFileToLocal(std::string url, std::string save_path) {
  // Lives in this coroutine's frame, because Run uses its members across every wait.
  Download download(std::move(url), std::move(save_path));
  try {
    co_return co_await download.Run();
  } catch (const Error&) {
    co_return ServerReply::OfCurrentError();
  }
}

std::optional<ETServer::ContentRange> ETServer::TryParseContentRange(std::string_view text) {
  static const Regex pattern(R"(bytes\s+(\d+)-(\d+)/(\d+))");
  const auto match = pattern.Match(text);
  if (!match) return std::nullopt;
  const auto start = TryParse<int64_t>(match->Group(1));
  const auto end = TryParse<int64_t>(match->Group(2));
  const auto total = TryParse<int64_t>(match->Group(3));
  if (!start || !end || !total) return std::nullopt;
  return ContentRange{*start, *end, *total};
}

}  // namespace Match3Editor
