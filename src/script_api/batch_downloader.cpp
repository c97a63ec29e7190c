/*
 * Runs each batch of downloads on a thread of its own, held by a Workers object in the World.
 * Download turns names into jobs, and StartDownload hands a copy of them to Workers, whose thread
 * takes them in order. For each job it claims the absolute path, skips a file that exists, fetches
 * to a temporary name and moves the result into place. The claimed paths are shared by the threads
 * under the mutex.
 */
#include "script_api/batch_downloader.h"

#include <list>
#include <mutex>
#include <set>
#include <thread>

#include "core/kit/logging/lumo_log.h"
#include "core/kit/network/network_service.h"
#include "platform/base/checked.h"
#include "platform/base/files.h"
#include "platform/base/paths.h"
#include "platform/scene/main_thread.h"
#include "platform/scene/world.h"

using namespace Engine;
using namespace LumoKit;

namespace Match3 {
namespace {

using Job = BatchDownloader::UrlFilePair;

void Report(bool succeeded, const Job& task) {
  LumoLog::DebugFormat("{0} to download file\n{1}\n{2}", succeeded ? "Succ" : "Fail", task.Url, task.SaveFile);
}

class Workers {
 public:
  ~Workers() {
    // Asks every thread to stop before the first is joined; otherwise each join would wait for a
    // thread while the later ones were still working.
    for (std::jthread& thread : threads_) thread.request_stop();
  }

  void Start(std::vector<Job> tasks) {
    // The list node is made first so that the thread can carry its own iterator, which stays valid
    // while other nodes come and go.
    const auto place = threads_.emplace(threads_.end());
    *place = std::jthread([this, place, tasks = std::move(tasks), main = MainThread()](std::stop_token stop) {
      for (const Job& task : tasks) {
        if (!stop.stop_requested()) CatchAndLog([&] { Run(task, stop); });
      }
      // A thread cannot erase its own entry, since the destructor of std::jthread would then join
      // the thread it runs on. The main thread does it.
      main.Post([this, place] { threads_.erase(place); });
    });
  }

 private:
  void Run(const Job& task, std::stop_token stop) {
    const std::string file = Paths::Absolute(task.SaveFile);
    if (!Claim(file)) return;
    // Set up only after the claim succeeded, so a refused job cannot release another batch's
    // claim.
    const ScopeExit release = [&] {
      const std::lock_guard lock(mutex_);
      in_progress_.erase(file);
    };
    if (!Files::Exists(file)) Report(Fetch(task, stop), task);
  }

  bool Claim(const std::string& file) {
    const std::lock_guard lock(mutex_);
    return in_progress_.insert(file).second;
  }

  static bool Fetch(const Job& task, std::stop_token stop) {
    const std::string temporary = task.SaveFile + ".tmp";
    if (NetworkService::Download(task.Url, temporary, [stop] { return stop.stop_requested(); }) != 0) return false;
    try {
      Files::Move(temporary, task.SaveFile);
      return true;
    } catch (const IoError&) {
      return false;
    }
  }

  std::mutex mutex_;
  std::set<std::string> in_progress_;
  std::list<std::jthread> threads_;  // Last, so that they are joined before what they use goes.
};

}  // namespace

void BatchDownloader::Download(const std::string& url_root, const std::string& save_at,
                               const std::vector<std::string>& names) {
  Files::CreateDirectories(save_at);
  Tasks tasks;
  for (const std::string& name : names) {
    const std::string file = name + ".bytes";
    const auto task = std::make_shared<Job>(Job{url_root + "/" + file, save_at + "/" + file});
    // A refused name is logged as failed, and the other names still go ahead.
    Paths::StaysInside(file) ? tasks.push_back(task) : Report(false, *task);
  }
  BatchDownloader(tasks).StartDownload();
}

BatchDownloader::BatchDownloader(const Tasks& tasks) {
  for (const auto& task : tasks) tasks_.push_back(Deref(task, "a task"));
}

void BatchDownloader::StartDownload() const { World::Get<Workers>().Start(tasks_); }

}  // namespace Match3
