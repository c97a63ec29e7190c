// The world's one T, made on first use. T keeps its default constructor from the public and befriends Singleton<T>.
#pragma once

#include <memory>

#include "core/kit/logging/lumo_log.h"
#include "platform/base/errors.h"
#include "platform/scene/world.h"

namespace LumoKit::Quasi {

template <class T>
class Singleton {
 public:
  // Null, after an error line, when T has no such constructor or that fails. The next call tries again.
  static T* Instance() {
    std::unique_ptr<T>& instance = Engine::World::Get<Holder>().instance;
    if (!instance) instance = Create();
    return instance.get();
  }

 private:
  struct Holder {
    std::unique_ptr<T> instance;
  };

  static std::unique_ptr<T> Create() {
    const std::string name = Engine::CppTypeName(typeid(T));
    if constexpr (!std::is_default_constructible_v<T> && requires { new T(); }) {
      try {
        return std::unique_ptr<T>(new T());
      } catch (const std::exception&) {
        LumoLog::ErrorFormat("游戏内部错误。单例 Singleton<{0}> 创建失败：{1}", name,
                             Engine::DescribeError(std::current_exception()));
      }
    } else {
      LumoLog::ErrorFormat("单例 Singleton<{0}> 类中没有定义 private 或 protected 构造函数，单例创建失败!", name);
    }
    return nullptr;
  }
};

}  // namespace LumoKit::Quasi
