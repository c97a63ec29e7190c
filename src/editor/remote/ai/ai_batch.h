// A batch of AI jobs, one for each level, and the batches before it: all that the batch window does, without the
// window.
//
// A batch lives in the folder of its title among the results. Every refusal and every outcome is a toast; no failure of
// one level stops the others. Main thread only.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "editor/remote/ai/ai_records.h"
#include "platform/base/event.h"
#include "platform/base/ordered_map.h"
#include "platform/scene/task.h"

namespace Match3Editor {

class AiBatch : public std::enable_shared_from_this<AiBatch> {
 public:
  // Stands first in the history, for no batch. No batch can have it as its title.
  static constexpr std::string_view kHistoryPlaceholder = "历史";

  // What each job is asked for with, but for its level and its strength.
  AiRequestInfo Request;
  // As it stands in the window. Polling goes by the title under which the batch was submitted or loaded instead.
  std::string Title;
  // The entries, or the state of one, have changed.
  Engine::Event<> Changed;

  const AiBatchList& Entries() const { return entries_; }
  // Whether there are any; toasts when not.
  bool RequireEntries() const;
  // Takes level ids, between spaces, commas and line ends, in reverse order. Order levels, and levels that the server
  // does not have as they are here, are left out and named in a toast.
  void Import(std::string_view text);

  // A batch whose file cannot be read is left out, with a warning.
  void ReloadHistory();
  std::vector<std::string> HistoryTitles() const { return history_.Keys(); }
  void SelectHistory(const std::string& title);

  Engine::Task<> Submit();
  Engine::Task<> Poll();
  Engine::Task<> Download();
  // Empty until something has been downloaded.
  AiBatchList IncompleteDownloads() const;
  Engine::Task<> Redownload();
  void Analyze() const;

 private:
  using Entry = std::shared_ptr<AiBatchRequest>;
  struct Polling {
    std::string folder;
    std::string date;
    int32_t successCount = 0;
    int32_t failedCount = 0;
  };

  // That of Title. Nothing, and a toast, when that cannot name a folder.
  std::optional<std::string> TitleFolder() const;
  bool MaySubmit() const;
  Engine::Task<> SubmitOne(Entry entry, AiRequestInfo request);
  Engine::Task<> PollOne(Entry entry, std::shared_ptr<Polling> polling);
  Engine::Task<> DownloadAll(AiBatchList entries, std::string folder, std::string done_toast);
  void Show(AiBatchList entries, std::optional<std::string> folder);

  AiBatchList entries_;
  std::optional<std::string> folder_;  // None until the entries have been submitted.
  Engine::OrderedMap<std::string, AiBatchList> history_ = {{std::string(kHistoryPlaceholder), {}}};
};

}  // namespace Match3Editor
