// The game's Lua environment with the scripts' helpers in it, and no sound device.
#pragma once

#include <gmock/gmock.h>

#include "core/kit/operations/operation_service.h"
#include "platform/base/format.h"
#include "platform/base/json.h"
#include "platform/reflect/convert.h"
#include "platform/reflect/type_registry.h"
#include "platform/vendor/audio/sound_output.h"
#include "platform/vendor/sdk/native_sdk.h"
#include "script_api/script_api_types.h"
#include "services/sdk/kq_analytics.h"
#include "services/support.h"
#include "tests/core/lua/lua_fixture.h"

namespace Testing {

// A base, since the environment must find the namespaces there when it is made.
struct WithScriptApiTypes {
  WithScriptApiTypes() { Engine::Types().Include(ScriptApi::RegisterScriptApiTypes); }
};

class ScriptApiTest : private WithScriptApiTypes, public LuaFixture {
 protected:
  ScriptApiTest() {
    Engine::SoundOutput::Shared().SetDevice(nullptr);
    Run(R"(
      function find(name, type)
        local object = assert(Engine.SceneObject.Find(name), name)
        return type and object:GetComponent(type) or object
      end
      function near(actual, ...)
        for i, expected in ipairs({ ... }) do
          assert(math.abs(actual[("xyz"):sub(i, i)] - expected) < 1e-3, tostring(actual))
        end
      end
      function errorOf(...) return tostring(select(2, pcall(...))) end)");
  }

  // Calls a global function of the scripts.
  template <class... Args>
  static void Call(const std::string& function, Args&&... args) {
    Engine::CallFunction(*Run("return " + function).AsFunction(), std::forward<Args>(args)...);
  }

  // Starts the services on an SDK that never answers, and keeps the JSON texts that its analytics get in `traced`.
  void StartServices() {
    struct RecordingSdk : Engine::NativeSdk {
      explicit RecordingSdk(std::vector<std::string>& texts) : texts(texts) {}
      void SetListener(Listener) override {}
      Engine::Json Call(Engine::SdkModule, std::string_view operation, const Engine::Json& arguments) override {
        if (operation == "TraceEvent") texts.push_back(arguments[1]);
        if (operation == "UserSet") texts.push_back("user " + arguments[1].get<std::string>());
        return nullptr;
      }
      std::vector<std::string>& texts;
    };
    Engine::NativeSdk::SetCurrent(std::make_shared<RecordingSdk>(traced));
    LumoKit::OperationService::Launch();
    Supports::Support::Initialize();
    brisvanegame::KQThinkingGame::Instance();  // It begins by reporting the graphics facts.
    StepFrames(2);
    traced.clear();
  }

  std::vector<std::string> traced;
};

}  // namespace Testing
