// Accounts, in the state of the LocalSdk:
//
//   "keys":       player id -> session key
//   "identities": "<account type>:<name>" -> {"qvid", "type", "name", perhaps "salt" and "hash"}
//   "current":    the identity that logged in last
//
// The guest and each social network have one identity on a machine, with the empty name.

#include <algorithm>

#include <openssl/evp.h>

#include "platform/base/digest.h"
#include "platform/base/numbers.h"
#include "platform/base/text.h"
#include "platform/vendor/sdk/local_backend.h"

namespace Engine {
namespace {

constexpr int32_t kGuest = 0, kEmail = 1, kNotSpecified = 7, kMobile = 8, kCached = 11;

struct Identity {
  int32_t type;
  std::string name;

  std::string Key() const { return Format("{0}:{1}", type, name); }
};

std::string Address(const SdkCall& call) {
  if (Text::IsBlank(call.Text(0))) throw SdkRefusal(LocalSdkError::InvalidArgument, "the address is empty");
  return call.Text(0);
}

Identity Email(const SdkCall& call) { return {kEmail, Text::ToLower(Address(call))}; }
Identity Mobile(const SdkCall& call) { return {kMobile, call.Text(1) + Address(call)}; }

Identity OfType(int32_t type) {
  if (type < 0 || type == kEmail || type == kMobile || type == kNotSpecified || type == kCached) {
    throw SdkRefusal(LocalSdkError::InvalidArgument, Format("the account type {0} needs more than its number", type));
  }
  return {type, ""};
}

const Json* Find(const Json& state, std::string_view key) {
  const Json* identities = FindMember(state, "identities");
  return identities ? FindMember(*identities, key) : nullptr;
}

// The key of the identity that is logged in. It is this run's own: another program may log in to another account.
Json& CurrentKey(LocalBackend& backend) {
  Json& key = backend.memory["current"];
  if (key.is_null()) key = backend.State().value("current", "");
  return key;
}

const Json* Current(LocalBackend& backend) {
  return Find(backend.State(), CurrentKey(backend).get_ref<const std::string&>());
}

std::string CurrentPlayer(const SdkCall& call) {
  const Json* current = Current(call.backend);
  if (!current) throw SdkRefusal(LocalSdkError::NotLoggedIn, "nobody is logged in");
  return current->at("qvid");
}

Json SessionOf(const Json& state, const Json& identity) {
  const std::string player = identity.at("qvid");
  Json session = {{"AccountType", identity.at("type")}, {"Qvid", player}, {"SessionKey", state.at("keys").at(player)}};
  if (identity.at("type") == kEmail) session["Email"] = identity.at("name");
  if (identity.at("type") == kMobile) session["Mobile"] = identity.at("name");
  return session;
}

std::string HashPassword(std::string_view password, std::string_view salt) {
  constexpr int kRounds = 100'000;
  Bytes hash(32, '\0');
  if (!PKCS5_PBKDF2_HMAC(password.data(), Narrow<int>(password.size()), reinterpret_cast<const uint8_t*>(salt.data()),
                         Narrow<int>(salt.size()), kRounds, EVP_sha256(), Narrow<int>(hash.size()),
                         reinterpret_cast<uint8_t*>(hash.data()))) {
    throw InvalidOperationError("The password could not be hashed");
  }
  return Text::ToHex(hash);
}

void SetPassword(Json& identity, std::string_view password) {
  if (password.empty()) throw SdkRefusal(LocalSdkError::InvalidArgument, "the password is empty");
  const std::string salt = Text::ToHex(SecureRandomBytes(16));
  identity["salt"] = salt;
  identity["hash"] = HashPassword(password, salt);
}

Json& Attach(Json& state, const Identity& identity, const std::string& player) {
  return state["identities"][identity.Key()] = {{"qvid", player}, {"type", identity.type}, {"name", identity.name}};
}

Json& CreateAccount(Json& state, const Identity& identity) {
  const std::string key = Text::ToHex(SecureRandomBytes(24));
  const std::string player = LocalSdk::PlayerIdOf(key);
  state["keys"][player] = key;
  return Attach(state, identity, player);
}

// Codes

void SendCode(const SdkCall& call, const Identity& identity, int32_t length) {
  std::string code;
  for (const char byte : SecureRandomBytes(std::clamp(length, 4, 12))) code += ToText(static_cast<uint8_t>(byte) % 10);
  call.backend.Record("outbox.jsonl", {{"to", identity.name}, {"code", code}});
  call.backend.memory["codes"][identity.Key()] = code;
}

// A code can be tried once.
Identity Proven(const SdkCall& call, Identity identity, std::string_view code) {
  const Json sent = std::exchange(call.backend.memory["codes"][identity.Key()], nullptr);
  if (!sent.is_string() || !SecretsEqual(sent.get<std::string>(), code)) {
    throw SdkRefusal(LocalSdkError::WrongCredentials, "wrong code");
  }
  return identity;
}

// Logging in. Each gives the session.

Json Enter(const SdkCall& call, const Identity& identity, const std::function<void(Json& state)>& prepare = {}) {
  if (!call.backend.installed) throw SdkRefusal(LocalSdkError::NotInstalled, "the SDK is not installed");
  call.backend.Change([&](Json& state) {
    if (prepare) prepare(state);
    if (!Find(state, identity.Key())) CreateAccount(state, identity);
    state["current"] = identity.Key();
  });
  CurrentKey(call.backend) = identity.Key();
  return SessionOf(call.backend.State(), *Current(call.backend));
}

Json EnterByType(const SdkCall& call, int32_t type) {
  if (type != kCached && type != kNotSpecified) return Enter(call, OfType(type));
  if (const Json* current = Current(call.backend)) return Enter(call, {current->at("type"), current->at("name")});
  if (type == kCached) throw SdkRefusal(LocalSdkError::NotLoggedIn, "nobody is logged in");
  return Enter(call, OfType(kGuest));
}

Json EnterWithPassword(const SdkCall& call, const Identity& identity, std::string_view password) {
  const Json* known = Find(call.backend.State(), identity.Key());
  if (!known || !SecretsEqual(known->value("hash", ""), HashPassword(password, known->value("salt", "")))) {
    throw SdkRefusal(LocalSdkError::WrongCredentials, "wrong name or password");
  }
  return Enter(call, identity);
}

Json Register(const SdkCall& call, const Identity& identity, std::string_view password) {
  return Enter(call, identity, [&](Json& state) {
    if (Find(state, identity.Key())) throw SdkRefusal(LocalSdkError::AlreadyBound, "already registered");
    SetPassword(CreateAccount(state, identity), password);
  });
}

// Binding

bool BelongsToAnother(const SdkCall& call, const Identity& identity) {
  const std::string player = CurrentPlayer(call);
  const Json* known = Find(call.backend.State(), identity.Key());
  return known && known->at("qvid") != player;
}

Json BindIdentity(const SdkCall& call, const Identity& identity, std::optional<std::string> password = {}) {
  if (BelongsToAnother(call, identity)) throw SdkRefusal(LocalSdkError::AlreadyBound, "bound to another account");
  return Enter(call, identity, [&](Json& state) {
    if (!Find(state, identity.Key())) Attach(state, identity, CurrentPlayer(call));
    if (password) SetPassword(state["identities"][identity.Key()], *password);
  });
}

void BindOrLogin(const SdkCall& call, const Identity& identity, bool ask_first) {
  if (!BelongsToAnother(call, identity)) return call.Answer("OnBindOrLoginSuccess", true, BindIdentity(call, identity));
  if (!ask_first) return call.Answer("OnBindOrLoginSuccess", false, Enter(call, identity));
  const Json& other = call.backend.memory["unconfirmed"] = *Find(call.backend.State(), identity.Key());
  call.Answer("OnBindOrLoginWithAgainConfirm", other.at("qvid"));
}

void Confirm(const SdkCall& call) {
  const Json other = std::exchange(call.backend.memory["unconfirmed"], nullptr);
  if (other.is_null() || !call.Flag(0)) throw SdkRefusal(LocalSdkError::AlreadyBound, "the switch was not confirmed");
  call.Answer("OnBindOrLoginSuccess", false, Enter(call, {other.at("type"), other.at("name")}));
}

void AnswerBindInfo(const SdkCall& call) {
  const std::string player = CurrentPlayer(call);
  Json networks = Json::array();
  Json email;
  for (const Json& identity : call.backend.State().at("identities")) {
    if (identity.at("qvid") != player || identity.at("type") == kGuest) continue;
    if (identity.at("type") == kEmail) email = identity.at("name");
    networks.push_back({{"AccountType", identity.at("type")}, {"SnsId", player}, {"SnsName", identity.at("name")}});
  }
  call.Answer("OnGetBindInfoSuccess", player, networks, email);
}

void ResetMobilePassword(const SdkCall& call) {
  const Identity identity = Proven(call, Mobile(call), call.Text(2));
  call.backend.Change([&](Json& state) {
    if (!Find(state, identity.Key())) throw SdkRefusal(LocalSdkError::WrongCredentials, "no such account");
    SetPassword(state["identities"][identity.Key()], call.Text(3));
  });
  call.Answer("OnResetMobilePasswordSuccess", "");
}

using Call = const SdkCall&;

struct SessionRequest {
  const char* operation;
  Json (*session)(Call);
};

constexpr SessionRequest kLogins[] = {
    {"Login", [](Call c) { return EnterByType(c, c.Integer(0, kNotSpecified)); }},
    {"LoginWithPGSPrior", [](Call c) { return EnterByType(c, kNotSpecified); }},
    {"CreateNewExpressAccount",
     [](Call c) { return Enter(c, OfType(kGuest), [](Json& state) { CreateAccount(state, OfType(kGuest)); }); }},
    {"RegisterWithEmail", [](Call c) { return Register(c, Email(c), c.Text(1)); }},
    {"RegisterWithMobile", [](Call c) { return Register(c, Proven(c, Mobile(c), c.Text(2)), c.Text(3)); }},
    {"LoginWithEmail", [](Call c) { return EnterWithPassword(c, Email(c), c.Text(1)); }},
    {"LoginWithMobile", [](Call c) { return EnterWithPassword(c, Mobile(c), c.Text(2)); }},
    {"LoginWithEmailCode", [](Call c) { return Enter(c, Proven(c, Email(c), c.Text(1))); }},
};

constexpr SessionRequest kBinds[] = {
    {"BindAccount", [](Call c) { return BindIdentity(c, OfType(c.Integer(0, kNotSpecified))); }},
    {"BindWithEmail", [](Call c) { return BindIdentity(c, Email(c), c.Text(1)); }},
    {"BindWithEmailCode", [](Call c) { return BindIdentity(c, Proven(c, Email(c), c.Text(1))); }},
    {"BindWithMobile", [](Call c) { return BindIdentity(c, Proven(c, Mobile(c), c.Text(2)), c.Text(3)); }},
};

void AddBindOrLogin(LocalModule& account) {
  const char* const error = "OnBindOrLoginError";
  account.Request("BindOrLogin", error, [](Call c) { BindOrLogin(c, OfType(c.Integer(0)), false); })
      .Request("BindOrLoginWithAgainConfirmLogin", error, [](Call c) { BindOrLogin(c, OfType(c.Integer(0)), true); })
      .Request("BindOrLoginWithEmailCode", error, [](Call c) { BindOrLogin(c, Proven(c, Email(c), c.Text(1)), false); })
      .Request("BindOrLoginWithAgainConfirmLoginEmailCode", error,
               [](Call c) { BindOrLogin(c, Proven(c, Email(c), c.Text(1)), true); })
      .Request("AgainConfirmLogin", error, Confirm)
      .Request("EmailAgainConfirmLogin", error, Confirm);
}

void AddCodes(LocalModule& account) {
  for (const char* operation : {"RequestBindEmailVerificationCode", "RequestLoginEmailVerificationCode",
                                "RequestBindOrLoginEmailVerificationCode"}) {
    account.Request(operation, "OnEmailVerificationCode", [](Call c) {
      SendCode(c, Email(c), c.Integer(1));
      c.Answer("OnEmailVerificationCode", nullptr);
    });
  }
  account.Request("SendSmsWithMobile", "OnSendSmsCodeError", [](Call c) {
    SendCode(c, Mobile(c), 6);
    c.Answer("OnSendSmsCodeSuccess");
  });
}

}  // namespace

bool AccountsAreWhole(const Json& state) {
  const Json kinds = {{"qvid", ""}, {"type", 0}, {"name", ""}, {"salt", ""}, {"hash", ""}};
  const Json keys = state.value("keys", Json::object());
  return std::ranges::all_of(state.value("identities", Json::object()), [&](const Json& identity) {
    if (!HasKindsOf(identity, kinds) || !identity.contains("type") || !identity.contains("name")) return false;
    const Json* key = FindMember(keys, identity.value("qvid", ""));
    return key && key->is_string();
  });
}

void AddAccountModule(LocalBackend& backend) {
  LocalModule account(backend, SdkModule::Account);
  for (const SessionRequest& login : kLogins) {
    account.Request(login.operation, "OnLoginError", [login](Call c) { c.Answer("OnLoginSuccess", login.session(c)); });
  }
  for (const SessionRequest& bind : kBinds) {
    account.Request(bind.operation, "OnBindAccountError",
                    [bind](Call c) { c.Answer("OnBindAccountSuccess", bind.session(c)); });
  }
  for (const char* operation : {"Logout", "ShowClearLoginStatusAllDevices"}) {
    account.Command(operation, [](Call c) {
      CurrentKey(c.backend) = "";
      c.Answer("OnLogout");
      c.backend.Remember([](Json& state) { state.erase("current"); });
    });
  }
  AddBindOrLogin(account);
  AddCodes(account);
  const auto logged_in = [](Call c) { return Current(c.backend) != nullptr; };
  account.Query("IsUserLoggedIn", logged_in)
      .Query("CanSilentSignIn", logged_in)
      .Facts({"IsSigninAppleAvailable"}, false)
      .Request("GetBindInfo", "OnGetBindInfoError", AnswerBindInfo)
      .Request("GetAccountInfo", "OnAccountInfo", [](Call c) { c.Answer("OnAccountInfo", nullptr, CurrentPlayer(c)); })
      .Request("ResetPasswordMobile", "OnResetMobilePasswordError", ResetMobilePassword)
      .Command("ShowUserCenter", [](Call c) { c.Answer("OnUserCenterOpenFailed"); })
      .Unavailable({"ResetPassword"}, "OnResetPasswordError")
      .Unavailable({"RequestCountryCallingCode"}, "OnCountryCallingCodeError")
      .Unavailable({"AuthorizeVipMallUser"}, "OnAuthorizeVipMallUserCallback")
      .Unavailable({"VerifyLoginAccountSocialBinding"}, "OnVerifySocialBinding");
}

}  // namespace Engine
