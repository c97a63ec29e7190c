// The system's web browser: the program that the environment variable BROWSER names, or else xdg-open.
#pragma once

#include <functional>
#include <string>

namespace Engine {

class Browser {
 public:
  // Does not wait. The address is one argument and meets no shell. ArgumentError when it has no scheme or the scheme
  // "file", and IoError when no browser can be started.
  static void Open(const std::string& url);

  // While one lives, addresses go to its function instead.
  class Override {
   public:
    explicit Override(std::function<void(const std::string& url)> open);
    Override(const Override&) = delete;
    Override& operator=(const Override&) = delete;
    ~Override();

   private:
    friend Browser;

    std::function<void(const std::string&)> open_;
    Override* previous_;
  };
};

}  // namespace Engine
