/*
 * Starts a program with its output and error output joined in one pipe, and collects what it
 * prints under a time limit. WaitForOutput and Wait both read through ReadMore into the same
 * buffer, so text read by one stays visible to the other. Wait collects the exit status and may be
 * called once; the destructor kills a child that was not waited for.
 */
#include "tests/support/child_process.h"

#include <chrono>
#include <csignal>
#include <cstring>

#include <fcntl.h>
#include <poll.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include "platform/base/errors.h"
#include "platform/base/numbers.h"
#include "platform/base/text.h"
#include "tests/support/emulator.h"

namespace Testing {
namespace {

using namespace Engine;

// Not the host's clock, which the test may have stopped.
double Now() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

// A change "A=1" replaces every A, while a bare "A" only removes it, because it does not start
// with "A=".
std::vector<std::string> Environment(const std::vector<std::string>& changes) {
  std::vector<std::string> variables;
  for (char** variable = environ; *variable; ++variable) variables.emplace_back(*variable);
  for (const std::string& change : changes) {
    const std::string prefix = Format("{0}=", Text::SplitOnce(change, "=").first);
    std::erase_if(variables, [&](const std::string& variable) { return variable.starts_with(prefix); });
    if (change.starts_with(prefix)) variables.push_back(change);
  }
  return variables;
}

// The pointers refer into the given strings, which must outlive the call that uses them unchanged.
// The null marks the end of the list.
std::vector<char*> Pointers(std::vector<std::string>& strings) {
  std::vector<char*> pointers;
  for (std::string& text : strings) pointers.push_back(text.data());
  pointers.push_back(nullptr);
  return pointers;
}

}  // namespace

ChildProcess::ChildProcess(std::vector<std::string> command, const ProcessOptions& options)
    : timeout_seconds_(options.timeout_seconds) {
  // In a cross-compiled build, what is given by its path is one of our own programs and cannot run by itself.
  if (const char* emulator = Emulator(); emulator && command.front().starts_with('/')) {
    const auto prefix = Text::Split(emulator, "|");
    command.insert(command.begin(), prefix.begin(), prefix.end());
  }
  int ends[2];
  // Close-on-exec keeps both ends out of other children, which could otherwise hold the pipe open;
  // the copies made by dup2 lose the flag.
  if (pipe2(ends, O_CLOEXEC) != 0) throw IoError("cannot make a pipe");
  posix_spawn_file_actions_t actions;
  posix_spawn_file_actions_init(&actions);
  posix_spawn_file_actions_addopen(&actions, STDIN_FILENO, "/dev/null", O_RDONLY, 0);
  posix_spawn_file_actions_adddup2(&actions, ends[1], STDOUT_FILENO);
  posix_spawn_file_actions_adddup2(&actions, ends[1], STDERR_FILENO);
  if (!options.directory.empty()) posix_spawn_file_actions_addchdir_np(&actions, options.directory.c_str());
  posix_spawnattr_t attributes;
  posix_spawnattr_init(&attributes);
  // A group of its own lets the destructor reach the child's own children too.
  posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETPGROUP);

  std::vector<std::string> environment = Environment(options.environment);
  const int error = posix_spawnp(&id_, command.at(0).c_str(), &actions, &attributes, Pointers(command).data(),
                                 Pointers(environment).data());
  posix_spawnattr_destroy(&attributes);
  posix_spawn_file_actions_destroy(&actions);
  // While the parent holds a write end, reading would never come to the end of the output.
  close(ends[1]);
  pipe_ = ends[0];
  if (error != 0) {
    // The destructor does not run when a constructor throws, so the read end is closed here.
    close(pipe_);
    throw IoError(Format("cannot start {0}: {1}", command[0], std::strerror(error)));
  }
}

ChildProcess::~ChildProcess() {
  if (id_ > 0) {
    kill(-id_, SIGKILL);
    waitpid(id_, nullptr, 0);
  }
  close(pipe_);
}

bool ChildProcess::WaitForOutput(std::string_view text) {
  const double deadline = Now() + timeout_seconds_;
  while (!Text::Contains(output_, text)) {
    if (!ReadMore(deadline)) return false;
  }
  return true;
}

ProcessResult ChildProcess::Wait() {
  if (id_ <= 0) throw InvalidOperationError("the child has been waited for already");
  const double deadline = Now() + timeout_seconds_;
  while (ReadMore(deadline)) continue;
  int status = 0;
  // The id is cleared as the child is reaped, so neither Signal nor the destructor can hit a
  // process that reuses it.
  waitpid(std::exchange(id_, -1), &status, 0);
  // Death by a signal is given as a shell does: signal 9 becomes 137.
  return {WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status), output_};
}

void ChildProcess::Signal(int signal) const {
  if (id_ > 0) kill(id_, signal);
}

// Returns false at the end of the output. An interrupted poll returns true, and the caller tries
// again with the same deadline.
bool ChildProcess::ReadMore(double deadline) {
  pollfd readable{pipe_, POLLIN};
  const int milliseconds = ToInt((deadline - Now()) * 1000);
  const int ready = milliseconds > 0 ? poll(&readable, 1, milliseconds) : 0;
  if (ready == 0) throw TimeoutError("the child took too long; it printed:\n" + output_);
  if (ready < 0) return true;
  char buffer[4096];
  const ssize_t count = read(pipe_, buffer, sizeof buffer);
  if (count > 0) output_.append(buffer, static_cast<size_t>(count));
  return count > 0;
}

ProcessResult RunProcess(std::vector<std::string> command, const ProcessOptions& options) {
  return ChildProcess(std::move(command), options).Wait();
}

}  // namespace Testing
