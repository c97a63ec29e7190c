// What the facades of the platform SDK share. Each is one object for the life of the world, used on the main thread.
//
// The SDK may answer on any thread. Its answers are queued, and the persistent scene object "KQSDKGO" delivers them in
// its next update: never inside the call that asked.
#pragma once

#include <functional>
#include <memory>
#include <string_view>

#include "platform/scene/component.h"
#include "platform/scene/world.h"
#include "platform/vendor/sdk/native_sdk.h"
#include "services/sdk/sdk_values.h"

namespace brisvanegame {

class ISdkDelegate;
struct SdkAnswer;

class SdkFacade {
 public:
  SdkFacade(const SdkFacade&) = delete;
  SdkFacade& operator=(const SdkFacade&) = delete;
  virtual ~SdkFacade() = default;

  // Calls the module's native operation. `arguments` is an array.
  Engine::Json Forward(std::string_view operation, const Engine::Json& arguments) const;

  // Safe on any thread.
  void MainThreadEnqueue(std::function<void()> action) const;

  // False, with an error line of the SDK's log, when the argument of that name is absent or empty.
  static bool RequireText(const SdkText& text, std::string_view name, std::string_view line_start = " ");

 protected:
  explicit SdkFacade(Engine::SdkModule module);

  bool HasDelegate() const { return delegate_ != nullptr; }
  const std::shared_ptr<ISdkDelegate>& KeptDelegate() const { return delegate_; }
  // Only the last one is kept.
  void KeepDelegate(std::shared_ptr<ISdkDelegate> delegate) { delegate_ = std::move(delegate); }
  // The same, but a null one is an error line and changes nothing.
  bool RequireDelegate(std::shared_ptr<ISdkDelegate> delegate, std::string_view line_start = "");
  // Hands the answer to the delegate, if there is one.
  virtual void Deliver(const SdkAnswer& answer);

 private:
  friend class KQSdkMB;
  struct Channel;

  Engine::SdkModule module_;
  std::shared_ptr<Channel> channel_;
  std::shared_ptr<ISdkDelegate> delegate_;
};

template <class Self, Engine::SdkModule kModule>
class Facade : public SdkFacade {
 public:
  using IDelegate = ISdkDelegate;

  static Self& Instance() { return Engine::World::Get<Self>(); }

 protected:
  Facade() : SdkFacade(kModule) {}
};

// The component that delivers the answers. A handler's error is logged, and the next answer is still delivered.
class KQSdkMB final : public Engine::Component {
 private:
  void Update() override;
};

}  // namespace brisvanegame
