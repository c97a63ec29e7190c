/*
 * Runs one connection at a time through libcurl, as a connect-only easy handle attached to a multi
 * handle that lasts as long as the object. Open only queues the connection, IsOpen has to be
 * called again and again to move it on, and Send and Receive need it to have returned true. Wait
 * is the one place that sleeps, and Wake ends that sleep.
 */
#include "platform/vendor/chat/chat_socket.h"

#include "platform/base/errors.h"
#include "platform/base/text.h"
#include "platform/net/curl_handles.h"

namespace Engine {
namespace {

// False when the call would have had to wait.
bool Check(CURLcode code) {
  // CURLE_AGAIN is no failure here: it becomes false, and the caller tries again after a Wait.
  if (code != CURLE_AGAIN) CheckCurl(code);
  return code == CURLE_OK;
}

}  // namespace

ChatSocket::ChatSocket() : multi_(NewCurlMultiHandle()) {}

ChatSocket::~ChatSocket() {
  Close();
  curl_multi_cleanup(multi_);
}

// The scheme only chooses between TCP and TLS: no HTTP is spoken.
void ChatSocket::Open(std::string_view endpoint, bool secure, std::string_view address) {
  Close();
  easy_ = NewCurlHandle();
  curl_easy_setopt(easy_, CURLOPT_URL, Format("{0}://{1}", secure ? "https" : "http", endpoint).c_str());
  curl_easy_setopt(easy_, CURLOPT_CONNECT_ONLY, 1L);
  curl_easy_setopt(easy_, CURLOPT_PROXY, "");
  curl_easy_setopt(easy_, CURLOPT_SSL_ENABLE_ALPN, 0L);
  if (!address.empty()) {
    const std::string rule = Format(Text::Contains(address, ":") ? "::[{0}]:" : "::{0}:", address);
    // Curl does not copy the list, so it is a member that lives until Close.
    addresses_ = curl_slist_append(nullptr, rule.c_str());
    curl_easy_setopt(easy_, CURLOPT_CONNECT_TO, addresses_);
  }
  curl_multi_add_handle(multi_, easy_);
}

bool ChatSocket::IsOpen() {
  if (open_) return true;
  int count = 0;
  curl_multi_perform(multi_, &count);
  if (const CURLMsg* done = curl_multi_info_read(multi_, &count)) open_ = Check(done->data.result);
  return open_;
}

std::string ChatSocket::Address() const {
  const char* address = nullptr;
  curl_easy_getinfo(easy_, CURLINFO_PRIMARY_IP, &address);
  return address ? address : "";
}

void ChatSocket::Close() {
  // The handle leaves the multi handle before it is freed, and the list goes last because the
  // handle refers to it. Both pointers are nulled on the way, so closing twice does nothing more.
  if (easy_) curl_multi_remove_handle(multi_, easy_);
  curl_easy_cleanup(std::exchange(easy_, nullptr));
  curl_slist_free_all(static_cast<curl_slist*>(std::exchange(addresses_, nullptr)));
  open_ = false;
}

void ChatSocket::Send(std::string& bytes) {
  size_t sent = 0;
  while (!bytes.empty() && Check(curl_easy_send(easy_, bytes.data(), bytes.size(), &sent)) && sent > 0) {
    bytes.erase(0, sent);
  }
}

std::string ChatSocket::Receive() {
  char buffer[16384];
  size_t received = 0;
  if (!Check(curl_easy_recv(easy_, buffer, sizeof buffer, &received))) return {};
  // Success with no bytes is the end of the stream; a stream that is merely quiet gave CURLE_AGAIN
  // above.
  if (received == 0) throw IoError("The chat service closed the connection");
  return {buffer, received};
}

void ChatSocket::Wait(bool wants_to_send, int milliseconds) {
  // Writability is asked for only with bytes to send: an idle socket is nearly always writable,
  // and the poll would return at once.
  curl_waitfd stream{CURL_SOCKET_BAD, static_cast<short>(CURL_WAIT_POLLIN | (wants_to_send ? CURL_WAIT_POLLOUT : 0)),
                     0};
  if (open_) curl_easy_getinfo(easy_, CURLINFO_ACTIVESOCKET, &stream.fd);
  curl_multi_poll(multi_, &stream, open_ ? 1 : 0, milliseconds, nullptr);
}

void ChatSocket::Wake() { curl_multi_wakeup(multi_); }

}  // namespace Engine
