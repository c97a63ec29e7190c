/*
 * Serves line-based chat over loopback TCP on one thread. Run polls the listening socket, an
 * eventfd and the peers, then has Exchange read frames, hand them to on_frame and write out what
 * is queued. Send and Close only change a Connection and wake that thread, which does the writing
 * and closing itself. The servers' lock guards this state, and Run lets go of it only while it
 * polls.
 */
#include "tools/servers/line_listener.h"

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/eventfd.h>
#include <sys/socket.h>
#include <unistd.h>

#include "platform/base/errors.h"
#include "platform/base/json.h"

namespace Servers {

using namespace Engine;

namespace {

// A peer that lets more than this pile up has stopped reading.
constexpr size_t kMaxBacklog = 4 * ChatProtocol::kMaxLineBytes;
constexpr int kOn = 1;

// The port that it got, or 0.
uint16_t Listen(int socket, uint16_t port) {
  sockaddr_in address{AF_INET, htons(port), {htonl(INADDR_LOOPBACK)}};
  auto* const generic = reinterpret_cast<sockaddr*>(&address);
  socklen_t size = sizeof address;
  setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &kOn, sizeof kOn);
  // getsockname overwrites the address, so asking for port 0 returns the port that the kernel
  // chose.
  if (bind(socket, generic, size) || listen(socket, SOMAXCONN) || getsockname(socket, generic, &size)) return 0;
  return ntohs(address.sin_port);
}

}  // namespace

LineListener::LineListener(const LocalServers& servers, uint16_t port, Handlers handlers)
    : servers_(servers),
      handlers_(std::move(handlers)),
      socket_(socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0)),
      wake_(eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC)),
      port_(Listen(socket_, port)) {
  if (port_ == 0) port_ = Listen(socket_, 0);
  if (port_ == 0 || wake_ < 0) {
    close(socket_);
    close(wake_);
    throw IoError("The chat service cannot listen on a loopback port");
  }
  thread_ = std::thread([this] { Run(); });
}

LineListener::~LineListener() {
  Stop();
  close(socket_);
  close(wake_);
}

void LineListener::Stop() {
  if (!thread_.joinable()) return;
  {
    // Released before the join, because the thread needs the lock to end its connections.
    const auto lock = servers_.Lock();
    stopping_ = true;
    Wake();
  }
  thread_.join();
}

void LineListener::Send(Peer peer, const Json& frame) {
  connections_.at(peer).outgoing += ChatProtocol::ToLine(frame);
  Wake();
}

void LineListener::Close(Peer peer) {
  connections_.at(peer).closing = true;
  Wake();
}

void LineListener::Wake() const { eventfd_write(wake_, 1); }

void LineListener::Run() {
  auto lock = servers_.Lock();
  while (!stopping_ || !connections_.empty()) {
    std::vector<pollfd> watched = {{socket_, POLLIN}, {wake_, POLLIN}};
    for (const auto& [peer, connection] : connections_) {
      // POLLOUT is asked for only with output queued; an idle socket is nearly always writable,
      // and the loop would spin.
      watched.push_back({peer, static_cast<short>(connection.outgoing.empty() ? POLLIN : POLLIN | POLLOUT)});
    }
    lock.unlock();
    // A Send during the wait is not held up: its Wake makes poll return, and Exchange then writes.
    poll(watched.data(), watched.size(), -1);
    lock.lock();

    eventfd_t wakes;
    eventfd_read(wake_, &wakes);
    if (const Peer peer = accept4(socket_, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC); peer >= 0) {
      setsockopt(peer, IPPROTO_TCP, TCP_NODELAY, &kOn, sizeof kOn);
      connections_[peer];
    }
    for (auto next = connections_.begin(); next != connections_.end();) {
      // Steps on first, since the erase below would invalidate an iterator to this entry.
      auto& [peer, connection] = *next++;
      if (!stopping_ && Exchange(peer, connection)) continue;
      handlers_.on_closed(peer);
      close(peer);
      // Erases by a copy, as peer refers to the key inside the entry that goes.
      connections_.erase(Peer(peer));
    }
  }
}

bool LineListener::Exchange(Peer peer, Connection& connection) {
  char buffer[16384];
  const ssize_t received = recv(peer, buffer, sizeof buffer, 0);
  if (received == 0 || (received < 0 && errno != EAGAIN)) return false;
  // Input from a closing peer is still read, so that poll does not keep reporting it, but is
  // dropped.
  if (received > 0 && !connection.closing) connection.incoming.Add({buffer, static_cast<size_t>(received)});
  try {
    // Checked before each frame, as on_frame may call Close on this very peer.
    while (!connection.closing) {
      const auto frame = connection.incoming.Next();
      if (!frame) break;
      handlers_.on_frame(peer, *frame);
    }
  } catch (const std::exception&) {
    return false;
  }
  std::string& outgoing = connection.outgoing;
  const ssize_t sent = outgoing.empty() ? 0 : send(peer, outgoing.data(), outgoing.size(), MSG_NOSIGNAL);
  if (sent < 0 && errno != EAGAIN) return false;
  // After a partial send the rest stays: of 10,000 bytes with 4,000 taken, 6,000 wait for a later
  // round.
  outgoing.erase(0, std::max<ssize_t>(sent, 0));
  return outgoing.size() <= kMaxBacklog && !(connection.closing && outgoing.empty());
}

}  // namespace Servers
