/*
 * Runs the browser's half of an OAuth sign-in. BeginAuth opens the loopback listener, tells the
 * mailbox which state to expect and sends the browser to the provider. The redirect arrives on a
 * listener's thread, where the mailbox checks the state and posts the result to the main thread.
 * The GoogleAuth owns the Attempt with the callbacks and everyone else holds it weakly, so
 * replacing the Attempt cancels results still on their way.
 */
#include "editor/remote/google_auth.h"

#include <cstring>
#include <mutex>

#include "platform/base/browser.h"
#include "platform/base/deployment.h"
#include "platform/base/digest.h"
#include "platform/base/log.h"
#include "platform/base/numbers.h"
#include "platform/base/text.h"
#include "platform/net/loopback_listener.h"
#include "platform/scene/main_thread.h"

namespace LumoKit::SDK {

using namespace Engine;

namespace {

constexpr uint16_t kDefaultPort = 8080;

uint16_t Port() { return Narrow<uint16_t>(Deployment::TryInteger("signIn.port").value_or(kDefaultPort)); }

std::string NewState() {
  uint32_t number = 0;
  std::memcpy(&number, SecureRandomBytes(sizeof number).data(), sizeof number);
  // The shift drops the lowest bit, which leaves a number from 0 to 2147483647: 4294967295 gives
  // 2147483647.
  return std::to_string(number >> 1);
}

std::string ReturnPage() {
  return Format(R"(<html><head><meta http-equiv="refresh" content="10;url={0}"></head>)"
                "<body>Please return to the app.</body></html>",
                Deployment::String("signIn.homePage"));
}

}  // namespace

// Only the main thread holds one, so the callbacks neither run nor end on the listener's.
struct GoogleAuth::Attempt {
  Failure failure;
  Success success;
};

// All that the listener's threads touch.
class GoogleAuth::Mailbox {
 public:
  // Replaces whatever was awaited, so the redirect of an earlier sign-in no longer matches. The
  // lock is needed because Receive may be running on a listener's thread.
  void Expect(std::string state, std::weak_ptr<Attempt> attempt) {
    const std::scoped_lock lock(mutex_);
    state_ = std::move(state);
    attempt_ = std::move(attempt);
  }

  OutgoingReply Receive(const QueryParameters& query) {
    const std::scoped_lock lock(mutex_);
    // Others come too: from the page of an earlier attempt, or from any program on this machine.
    const std::string* state = query.TryGet("state");
    if (state && state_ && SecretsEqual(*state, *state_)) {
      // One redirect uses up the state, so loading the same page again does not call back a second
      // time.
      state_.reset();
      Answer(query);
    } else {
      Log::Info("GoogleAuth: Received request with invalid state (" + (state ? *state : "") + ")");
    }
    return {.body = page_, .headers = {{"Content-Type", "text/html; charset=utf-8"}}};
  }

  void PostFailure(std::weak_ptr<Attempt> waiting, Error error, std::string text) const {
    // The weak pointer is locked only once the main thread runs this, so an attempt replaced in
    // the meantime is skipped. The locked pointer then keeps the callback alive even if it
    // disposes of the GoogleAuth.
    main_thread_.Post([waiting = std::move(waiting), error, text = std::move(text)] {
      if (const auto attempt = waiting.lock(); attempt && attempt->failure) attempt->failure(error, text);
    });
  }

 private:
  void Answer(const QueryParameters& query) const {
    if (const std::string* error = query.TryGet("error")) {
      Log::Info("GoogleAuth: authorization error\n" + *error + ".");
      return PostFailure(attempt_, Error::Authorization, *error);
    }
    const std::string* code = query.TryGet("code");
    if (!code) {
      Log::Info(Format("GoogleAuth: malformed authorization response.\n{0}", BuildQuery(query)));
      return PostFailure(attempt_, Error::QueryCodeAndState, "GoogleAuth: no code or state");
    }
    Log::Info("GoogleAuth: an authorization code has arrived");
    main_thread_.Post([waiting = attempt_, code = *code] {
      if (const auto attempt = waiting.lock(); attempt && attempt->success) attempt->success(code);
    });
  }

  const MainThread main_thread_;
  // Made together with the mailbox, so that the listener's threads need not read the settings.
  const std::string page_ = ReturnPage();
  std::mutex mutex_;
  std::optional<std::string> state_;  // Set while a redirect is awaited.
  std::weak_ptr<Attempt> attempt_;
};

std::string GoogleAuth::RedirectUri() { return Format("http://127.0.0.1:{0}/auth", Port()); }

GoogleAuth::GoogleAuth() : GoogleAuth(Deployment::String("signIn.clientId")) {}

GoogleAuth::GoogleAuth(const std::string& client_id)
    : port_(Port()),
      authorization_base_uri_(
          Format("{0}?response_type=code&client_id={1}&scope=openid%20email%20profile&redirect_uri={2}",
                 Deployment::String("signIn.authorizationUri"), Text::PercentEncode(client_id),
                 Text::PercentEncode(RedirectUri()))),
      mailbox_(std::make_shared<Mailbox>()) {}

GoogleAuth::~GoogleAuth() = default;

bool GoogleAuth::Listen() {
  // A retry keeps the listener that is already open, and with it the port.
  if (listener_) return true;
  try {
    // The handler shares the mailbox and does not touch the GoogleAuth, so a request never depends
    // on that object still being there.
    listener_ = std::make_unique<LoopbackListener>(
        port_, [mailbox = mailbox_](const IncomingRequest& request) { return mailbox->Receive(request.query); });
  } catch (const IoError& error) {
    Log::Warning("GoogleAuth: " + error.Message());
    return false;
  }
  Log::Info("callback http server Listening..");
  return true;
}

void GoogleAuth::BeginAuth(Failure failure, Success success) {
  Log::Info("+---------- Sign in with Google ----------+");
  attempt_ = std::make_shared<Attempt>(std::move(failure), std::move(success));
  browser_error_.clear();
  // Posted and not called directly, so BeginAuth has returned before the callback can destroy this
  // object.
  if (!Listen()) return mailbox_->PostFailure(attempt_, Error::HttpListener, "http listener is null");

  const std::string state = NewState();
  address_ = authorization_base_uri_ + "&state=" + state;
  // The state must be set before the browser opens, since the redirect may come at any moment
  // after that.
  mailbox_->Expect(state, attempt_);
  try {
    Browser::Open(address_);
  } catch (const IoError& error) {
    // This does not fail the sign-in: the listener goes on waiting for someone to open the address
    // by hand.
    browser_error_ = error.Message();
    Log::Warning(Format("GoogleAuth: {0}. To sign in, open {1}", browser_error_, address_));
  }
  Log::Info("opening authorization url.. waiting for callback");
}

void GoogleAuth::RetryAuth() {
  // Without an earlier attempt both callbacks are empty, which the posted results check before
  // they call.
  const Attempt last = attempt_ ? *attempt_ : Attempt();
  BeginAuth(last.failure, last.success);
}

void GoogleAuth::Dispose() {
  listener_.reset();
  // A result that was posted to the old attempt finds nobody; a retry still knows the callbacks.
  if (attempt_) attempt_ = std::make_shared<Attempt>(*attempt_);
  Log::Info("google auth disposed...");
}

}  // namespace LumoKit::SDK
