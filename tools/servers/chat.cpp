/*
 * Answers JSON requests over a LineListener. A connection has to log in with a token from
 * TokenFor; after that Receive passes its requests to Serve, which works on the groups. The map of
 * logins ties connections to users, and online checks, pushes and deliveries all go through it.
 * The public methods that touch shared state take the servers' lock first.
 */
#include "tools/servers/chat.h"

#include <algorithm>

#include "platform/base/clock.h"
#include "platform/base/digest.h"
#include "platform/base/errors.h"
#include "platform/base/json.h"
#include "platform/base/text.h"

namespace Servers {

using namespace Engine;

namespace {

ChatHistoryQuery QueryOf(const Json& request) {
  // Absent members become 0 or false, so "unread" can use the same query without a "group".
  const auto number = [&](std::string_view name) { return OptionalMember<int64_t>(request, name).value_or(0); };
  return {number("group"),
          OptionalMember<bool>(request, "newestFirst").value_or(false),
          OptionalMember<int32_t>(request, "count").value_or(0),
          number("begin"),
          number("end"),
          number("cursor"),
          request.value("types", std::vector<uint8_t>())};
}

Json ToReply(const ChatHistory& history) {
  Json messages = Json::array();
  for (const ChatMessage& message : history.messages) messages.push_back(ChatProtocol::ToJson(message));
  return {
      {"cursor", history.last_cursor_id}, {"begin", history.begin_ms}, {"end", history.end_ms}, {"messages", messages}};
}

}  // namespace

Chat::Chat(LocalServers& servers) : servers_(servers), port_(servers.FormerPort("chat")) {
  // Opens the listener first, because only then is the port known that the next lines store and
  // publish.
  SetDown(false);
  servers.KeepPort("chat", port_);
  servers.SetSetting("hosts.chat", "http://" + Endpoint());
  servers.SetSetting("chat.projectId", kProjectId);
}

Chat::~Chat() { SetDown(true); }

void Chat::SetDown(bool down) {
  // Stopped before the lock is taken: if Stop waits for a handler that wants this lock, holding it
  // here would deadlock.
  if (down && listener_) listener_->Stop();
  const auto lock = servers_.Lock();
  if (down) return listener_.reset();
  if (listener_) return;
  listener_.emplace(servers_, port_,
                    LineListener::Handlers{[this](Peer peer, const Json& request) { Receive(peer, request); },
                                           [this](Peer peer) { logins_.erase(peer); }});
  // Read back so that Endpoint, and a later start after a fault, use the port the listener really
  // has.
  port_ = listener_->Port();
}

std::string Chat::Endpoint() const { return Format("127.0.0.1:{0}", port_); }

std::string Chat::TokenFor(int64_t uid, bool force_new) {
  const auto lock = servers_.Lock();
  // Replaces the whole Token, which also clears its revoked mark.
  if (force_new || !tokens_.contains(uid)) tokens_[uid] = {Text::ToHex(SecureRandomBytes(16))};
  return tokens_[uid].text;
}

bool Chat::IsOnline(int64_t uid) const {
  const auto lock = servers_.Lock();
  return PeerOf(uid).has_value();
}

void Chat::Push(int64_t uid, const Json& frame) {
  const auto lock = servers_.Lock();
  if (const auto peer = PeerOf(uid)) listener_->Send(*peer, frame);
}

void Chat::RevokeToken(int64_t uid) {
  const auto lock = servers_.Lock();
  // Tokens are checked at login only, so a connection that is already logged in goes on. Throws
  // for a user who never had a token.
  tokens_.at(uid).revoked = true;
}

void Chat::DropConnections() {
  const auto lock = servers_.Lock();
  // The map is emptied before the first Close, so the walk is over a copy that the handler for
  // closed connections cannot change. Connections without a login stay open.
  for (const auto& [peer, login] : std::exchange(logins_, {})) listener_->Close(peer);
}

void Chat::SetSilent(bool silent) {
  const auto lock = servers_.Lock();
  silent_ = silent;
}

void Chat::Receive(Peer peer, const Json& request) {
  if (silent_) return;
  // The id is read outside the try: without it there is nothing to address a reply to, and the
  // exception leaves this method.
  Json reply = {{"id", RequiredMember<int64_t>(request, "id")}, {"error", ChatError::None}};
  try {
    if (const auto login = logins_.find(peer); login != logins_.end()) {
      // Merged only once Serve has returned, so a failed request carries no partial result.
      reply.update(Serve(login->second, request));
    } else {
      reply["error"] = LogIn(peer, request);
    }
  } catch (const IoError&) {
    reply["error"] = ChatError::ServiceFailure;
  } catch (const std::exception&) {
    reply["error"] = ChatError::BadRequest;
  }
  listener_->Send(peer, reply);
  // Comes after Send, so that a refused client still gets its error. A connection thus has one
  // attempt to log in.
  if (!logins_.contains(peer)) listener_->Close(peer);
}

ChatError Chat::LogIn(Peer peer, const Json& request) {
  if (RequiredMember<std::string>(request, "op") != "login") return ChatError::BadRequest;
  if (RequiredMember<int64_t>(request, "project") != kProjectId) return ChatError::UnknownProject;
  const int64_t uid = RequiredMember<int64_t>(request, "uid");
  const auto token = tokens_.find(uid);
  if (token == tokens_.end() || token->second.revoked ||
      !SecretsEqual(token->second.text, RequiredMember<std::string>(request, "token"))) {
    return ChatError::TokenRefused;
  }
  // Keeps each user to one connection, which PeerOf relies on. The former one is told before it is
  // closed.
  if (const auto former = PeerOf(uid)) {
    listener_->Send(*former, {{"push", "kickout"}});
    listener_->Close(*former);
    logins_.erase(*former);
  }
  logins_[peer] = {uid};
  return ChatError::None;
}

Json Chat::Serve(Login& login, const Json& request) {
  const std::string operation = RequiredMember<std::string>(request, "op");
  if (operation == "send") return {{"message", Send(login.uid, request)}};
  if (operation == "history") {
    const ChatHistoryQuery query = QueryOf(request);
    return ToReply(Join(login.uid, query.group_id).History(query));
  }
  if (operation == "unread") {
    std::map<int64_t, int32_t> counts;
    // Asking is enough to join, here as in "history" and "count".
    for (const int64_t id : request.at("groups")) counts[id] = Join(login.uid, id).Unread(login.uid, QueryOf(request));
    return {{"counts", counts}};
  }
  if (operation == "count") {
    const auto& members = Join(login.uid, RequiredMember<int64_t>(request, "group")).Members();
    return {{"members", members.size()},
            {"online", std::ranges::count_if(members, [this](int64_t uid) { return IsOnline(uid); })}};
  }
  if (operation == "language") {
    // Kept with the login, so it has to be sent again after a reconnect.
    login.language = RequiredMember<std::string>(request, "language");
  } else if (operation != "ping") {
    throw FormatError("unknown operation");
  }
  return Json::object();
}

int64_t Chat::Send(int64_t from, const Json& request) {
  const ChatMessage asked = ChatProtocol::MessageFrom(request);
  if (asked.text.size() + asked.attributes.size() > ChatProtocol::kMaxMessageBytes) throw FormatError("too long");
  // From the clock, so that a restart does not use an id again.
  last_message_id_ = std::max(last_message_id_ + 1, Clock::UnixMilliseconds() * 1000);
  // The sender is taken from the login, not from the request. Two messages in millisecond 7 get
  // the ids 7000 and 7001, as the last id plus one then exceeds the clock's value.
  const ChatMessage message{.from_uid = from,
                            .to_id = asked.to_id,
                            .message_id = last_message_id_,
                            .message_type = asked.message_type,
                            .text = asked.text,
                            .attributes = asked.attributes,
                            .modified_ms = Clock::UnixMilliseconds()};
  // A flag here, whereas "history" and "count" use the same name for the group's id.
  if (!RequiredMember<bool>(request, "group")) {
    Deliver(message.to_id, "user", message);
    return message.message_id;
  }
  ChatGroup& group = Join(from, message.to_id);
  // Stored before it is pushed: if Add throws, no member has seen a message that the history
  // lacks.
  group.Add(message);
  for (const int64_t member : group.Members()) {
    if (member != from) Deliver(member, "group", message);
  }
  return message.message_id;
}

// There is no translator here: a chat text names the language that was asked for, and has no target text.
void Chat::Deliver(int64_t uid, std::string_view kind, ChatMessage message) {
  // The message is taken by value because its translation depends on this recipient's language.
  const auto peer = PeerOf(uid);
  if (!peer) return;
  if (message.message_type == ChatMessage::kChat) {
    message.translation = {.target_language = logins_.at(*peer).language, .source_text = message.text};
  }
  listener_->Send(*peer, {{"push", kind}, {"message", ChatProtocol::ToJson(message)}});
}

ChatGroup& Chat::Join(int64_t uid, int64_t group_id) {
  // The file's path, such as "chat/7.jsonl", goes to the constructor only when the group is not in
  // the map yet.
  ChatGroup& group = groups_.try_emplace(group_id, servers_.DataPath(Format("chat/{0}.jsonl", group_id))).first->second;
  group.Join(uid);
  return group;
}

std::optional<Chat::Peer> Chat::PeerOf(int64_t uid) const {
  // A walk over all logins, since the map is keyed by connection and not by user.
  const auto found = std::ranges::find(logins_, uid, [](const auto& entry) { return entry.second.uid; });
  return found == logins_.end() ? std::nullopt : std::optional(found->first);
}

}  // namespace Servers
