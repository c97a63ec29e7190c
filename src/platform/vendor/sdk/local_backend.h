// What the modules of the LocalSdk are built from: its store, and the table of its operations.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>

#include "platform/base/errors.h"
#include "platform/base/json.h"
#include "platform/base/stored_json.h"
#include "platform/vendor/sdk/local_sdk.h"

namespace Engine {

// Raised by a request, and turned into its error answer.
class SdkRefusal final : public Error {
 public:
  SdkRefusal(LocalSdkError refusal_code, std::string message) : Error(std::move(message)), code(refusal_code) {}

  LocalSdkError code;
};

// One call as its handler sees it. An argument that is absent or of another type reads as empty.
class SdkCall {
 public:
  SdkCall(LocalBackend& owner, SdkModule module, std::string_view name, const Json& arguments)
      : backend(owner), operation(name), module_(module), arguments_(arguments) {}

  const Json& operator[](size_t index) const;
  const Json& All() const { return arguments_; }
  std::string Text(size_t index) const { return (*this)[index].is_string() ? (*this)[index].get<std::string>() : ""; }
  int32_t Integer(size_t index, int32_t fallback = 0) const;
  bool Flag(size_t index) const { return (*this)[index] == true; }

  template <class... Args>
  void Answer(std::string_view callback, const Args&... arguments) const {
    Json all = Json::array();
    (all.push_back(arguments), ...);
    Send(callback, all);
  }

  LocalBackend& backend;
  std::string_view operation;

 private:
  void Send(std::string_view callback, const Json& arguments) const;

  SdkModule module_;
  const Json& arguments_;
};

class LocalBackend {
 public:
  using Handler = std::function<Json(const SdkCall&)>;

  Json Call(SdkModule module, std::string_view operation, const Json& arguments);
  void Add(SdkModule module, std::string operation, Handler handler);

  std::string PathOf(std::string_view relative) const;
  // What lasts from run to run. A file that is malformed, or of the wrong shape, is set aside.
  const Json& State();
  // Edits the state and saves it. An error, of `change` or of the disk, leaves it as it was.
  void Change(const std::function<void(Json& state)>& change);
  // For a change whose answer cannot be a failure: while it cannot be saved, it holds for this run.
  void Remember(const std::function<void(Json& state)>& change);
  // Adds a line to a journal, stamped with the time.
  void Record(std::string_view journal, const Json& entry) const;

  NativeSdk::Listener listener;
  bool installed = false;
  // What lasts for this run only.
  Json memory = Json::object();

 private:
  std::map<std::pair<SdkModule, std::string>, Handler> operations_;
  // Accounts, keys and permissions are groups, in which each entry counts by itself.
  StoredJson file_{PathOf("state.json"), {.owner_only = true, .indent = 2, .levels = 2}};
  std::optional<Json> state_;
};

// Declares the operations of one module, by how they answer.
class LocalModule {
 public:
  using Work = std::function<void(const SdkCall&)>;
  using Names = std::initializer_list<const char*>;

  LocalModule(LocalBackend& backend, SdkModule module) : backend_(backend), module_(module) {}

  // Gives its result at once.
  LocalModule& Query(const char* operation, LocalBackend::Handler handler);
  // Queries whose result on this kind of machine is always the same.
  LocalModule& Facts(Names operations, const Json& result);
  // Has no result, and may answer.
  LocalModule& Command(const char* operation, Work work);
  // Answers by itself when it succeeds; an error that it raises is answered through `on_error`.
  LocalModule& Request(const char* operation, const char* on_error, Work work);
  // Answers Unavailable through `on_error`.
  LocalModule& Unavailable(Names operations, const char* on_error);
  // Goes into the analytics journal with its arguments, and has no answer.
  LocalModule& Recorded(Names operations);

 private:
  LocalBackend& backend_;
  SdkModule module_;
};

Json SdkErrorOf(LocalSdkError code, std::string_view text);
Json UnavailableError(const SdkCall& call);

// Whether it is an object whose members, where it has them, are of the same kinds as those of `example`.
bool HasKindsOf(const Json& object, const Json& example);
// Whether each identity in the state can be logged in to.
bool AccountsAreWhole(const Json& state);

void AddCoreModules(LocalBackend& backend);
void AddAccountModule(LocalBackend& backend);
void AddUtilitiesModule(LocalBackend& backend);
void AddContentModules(LocalBackend& backend);

}  // namespace Engine
