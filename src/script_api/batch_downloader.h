// Fetches files one after another on a thread of its own. A file that is there already, or that another batch is
// fetching, is skipped; one that fails is logged. A file appears under its name only when it is whole. Nothing reports
// the end. When the world ends, the batches are cancelled.
#pragma once

#include <memory>
#include <string>
#include <vector>

namespace Match3 {

class BatchDownloader {
 public:
  struct UrlFilePair {
    const std::string Url;
    const std::string SaveFile;
  };
  using Tasks = std::vector<std::shared_ptr<UrlFilePair>>;

  // Fetches "<name>.bytes" for each name. A name that would lead out of the folder fails.
  static void Download(const std::string& url_root, const std::string& save_at, const std::vector<std::string>& names);

  explicit BatchDownloader(const Tasks& tasks);
  void StartDownload() const;

 private:
  std::vector<UrlFilePair> tasks_;
};

}  // namespace Match3
