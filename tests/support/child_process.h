// Runs a real program and collects what it prints, standard output and standard error together.
// A child that still runs when its object dies is killed, with its own children.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Testing {

struct ProcessOptions {
  std::vector<std::string> environment;  // "NAME=value" sets a variable, and "NAME" alone removes it.
  std::string directory;
  double timeout_seconds = 120;  // For each wait.
};

struct ProcessResult {
  int exit_code = 0;  // 128 plus the signal's number when a signal ended it.
  std::string output;
};

class ChildProcess {
 public:
  // The program, by its path or its name, and then its arguments. Raises IoError when it cannot start.
  explicit ChildProcess(std::vector<std::string> command, const ProcessOptions& options = {});
  ChildProcess(const ChildProcess&) = delete;
  ChildProcess& operator=(const ChildProcess&) = delete;
  ~ChildProcess();

  // Both waits raise TimeoutError, with the output so far. This one gives false when the child ends first.
  bool WaitForOutput(std::string_view text);
  ProcessResult Wait();

  void Signal(int signal) const;
  const std::string& Output() const { return output_; }

 private:
  bool ReadMore(double deadline);

  double timeout_seconds_;
  int id_ = -1;
  int pipe_ = -1;
  std::string output_;
};

ProcessResult RunProcess(std::vector<std::string> command, const ProcessOptions& options = {});

}  // namespace Testing
