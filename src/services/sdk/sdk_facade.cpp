/*
 * Carries calls from the facades to the native SDK and brings its answers back to the main thread.
 * A call goes straight through Forward. An answer arrives in the listener, is copied into a queue
 * under a mutex, and waits until the scene object's next Update takes the queue and runs its
 * actions. Delivery then finds the facade by module, reads the arguments against the callback
 * table and hands them to the facade's delegate. The facades share one channel, owned by the
 * world's Opener, and each enters itself there when constructed.
 */
#include "services/sdk/sdk_facade.h"

#include <map>
#include <mutex>

#include "platform/base/json.h"
#include "platform/base/log.h"
#include "platform/base/text.h"
#include "platform/scene/scene_object.h"
#include "services/sdk/kq_sdk_utils.h"
#include "services/sdk/sdk_answers.h"

namespace brisvanegame {

using namespace Engine;

// Shared by all facades. The SDK's threads hold it weakly, so an answer that comes after the world is dropped.
struct SdkFacade::Channel {
  static const std::shared_ptr<Channel>& Get() { return World::Get<Opener>().channel; }

  void Enqueue(std::function<void()> action) {
    const std::lock_guard lock(mutex);
    queue.push_back(std::move(action));
  }

  std::vector<std::function<void()>> TakeQueue() {
    const std::lock_guard lock(mutex);
    // Taking the whole queue lets its actions run without the lock, so an action may enqueue
    // another without a deadlock. That one waits for the next update.
    return std::exchange(queue, {});
  }

  void Deliver(SdkModule module, std::string_view callback, const Json& arguments) const {
    const auto facade = facades.find(module);
    // An answer for a module whose facade has not been constructed is dropped before its arguments
    // are read, so it raises no FormatError.
    if (facade != facades.end()) facade->second->Deliver(SdkAnswer::Read(module, callback, arguments));
  }

  struct Opener {
    // The members below are initialized before this body runs, so both the SDK and the channel
    // exist when the listener is set.
    Opener() {
      sdk->SetListener([weak = std::weak_ptr(channel)](SdkModule module, std::string_view callback, const Json& given) {
        const auto open = weak.lock();
        if (!open) return;
        // Name and arguments are copied because the action runs after this call has returned. It
        // fetches the channel anew instead of capturing `open`: a channel whose own queue held it
        // would keep itself alive.
        open->Enqueue([module, callback = std::string(callback), arguments = std::make_shared<Json>(given)] {
          Get()->Deliver(module, callback, *arguments);
        });
      });
      const auto object = SceneObject::Create("KQSDKGO");
      object->MakePersistent();
      object->AddComponent<KQSdkMB>();
    }

    std::shared_ptr<NativeSdk> sdk = NativeSdk::Current();
    std::shared_ptr<Channel> channel = std::make_shared<Channel>();
  };

  std::map<SdkModule, SdkFacade*> facades;
  std::mutex mutex;
  std::vector<std::function<void()>> queue;
};

// The map holds a plain pointer, so the facade must outlive the deliveries. A second facade for
// the same module would take the first one's place.
SdkFacade::SdkFacade(SdkModule module) : module_(module), channel_(Channel::Get()) { channel_->facades[module] = this; }

Json SdkFacade::Forward(std::string_view operation, const Json& arguments) const {
  return World::Get<Channel::Opener>().sdk->Call(module_, operation, arguments);
}

void SdkFacade::MainThreadEnqueue(std::function<void()> action) const {
  if (action) channel_->Enqueue(std::move(action));
}

bool SdkFacade::RequireText(const SdkText& text, std::string_view name, std::string_view line_start) {
  if (Text::IsNullOrEmpty(text)) SdkLog(KQLogLevel::Error, Format("{0}`{1}` must not be empty.", line_start, name));
  return !Text::IsNullOrEmpty(text);
}

bool SdkFacade::RequireDelegate(std::shared_ptr<ISdkDelegate> delegate, std::string_view line_start) {
  if (!delegate) {
    SdkLog(KQLogLevel::Error, Format("{0}`sdkDelegate` must not be null.", line_start));
    return false;
  }
  KeepDelegate(std::move(delegate));
  return true;
}

void SdkFacade::Deliver(const SdkAnswer& answer) {
  // The local copy keeps the delegate alive during the call, even if its handler sets another one.
  if (const auto delegate = delegate_) delegate->OnAnswer(answer);
}

void KQSdkMB::Update() {
  for (const auto& action : SdkFacade::Channel::Get()->TakeQueue()) CatchAndLog(action);
}

}  // namespace brisvanegame
