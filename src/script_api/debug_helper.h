// Passes a debug command to the scripts' DebugCmd.Main, and keeps two tunable numbers in step with their table
// DebugHelper: one that is 0 is read from there, and one that was changed here is written there.
#pragma once

#include "platform/scene/component.h"

namespace Match3 {

class DebugHelper : public Engine::Component {
 public:
  // Makes the one persistent object that has it.
  static void Init();

  // Replaces a command that has not been sent yet.
  void AddMsg(std::string command) { msg = std::move(command); }

  std::string msg;
  float param1 = 0;
  float param1Bak = 0;
  float param2 = 0;
  float param2Bak = 0;

 private:
  void Update() override;
};

}  // namespace Match3
