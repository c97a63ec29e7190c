// One POST of a JSON text, tried at each address in turn until one answers without an error.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/net/web_request.h"
#include "platform/scene/task.h"

namespace Supports {

class MultiAddressRequest : public std::enable_shared_from_this<MultiAddressRequest> {
 public:
  // For each attempt. There is no limit on the whole.
  static constexpr int32_t RequestTimeoutSeconds = 10;

  MultiAddressRequest(std::vector<std::string> urls, std::string post_json)
      : urls_(std::move(urls)), post_json_(std::move(post_json)) {}

  Engine::Task<> StartRequest();
  void Cancel();

  bool IsCancelled() const { return cancelled_; }
  // Of the last attempt; null when that had no valid address.
  const std::shared_ptr<Engine::WebRequest>& Request() const { return request_; }
  const std::optional<std::string>& Error() const { return error_; }

 private:
  // False when it could not be sent.
  bool Send(const std::string& url, const std::string& host, const std::string& attempt);

  std::vector<std::string> urls_;
  std::string post_json_;
  std::shared_ptr<Engine::WebRequest> request_;
  std::optional<std::string> error_;
  bool cancelled_ = false;
};

}  // namespace Supports
