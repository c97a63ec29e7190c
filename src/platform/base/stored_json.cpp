#include "platform/base/stored_json.h"

#include <chrono>
#include <filesystem>
#include <thread>

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include "platform/base/errors.h"
#include "platform/base/files.h"
#include "platform/base/format.h"
#include "platform/base/json.h"
#include "platform/base/log.h"
#include "platform/base/paths.h"

namespace Engine {

// Keeps the other programs from saving in this folder, from Take on. It is given up if one of them hangs in the middle
// of a save.
class StoredJson::FolderLock {
 public:
  FolderLock() = default;
  FolderLock(const FolderLock&) = delete;
  FolderLock& operator=(const FolderLock&) = delete;
  ~FolderLock() {
    if (descriptor_ >= 0) close(descriptor_);
  }

  void Take(const std::string& folder) {
    using namespace std::chrono_literals;
    if (descriptor_ < 0) descriptor_ = open(folder.empty() ? "." : folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    const auto end = std::chrono::steady_clock::now() + 3s;
    while (flock(descriptor_, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK && std::chrono::steady_clock::now() < end)
      std::this_thread::sleep_for(1ms);
  }

 private:
  int descriptor_ = -1;
};

namespace {

void SetAside(const std::string& path, const Error& why) {
  const auto aside = [&](int32_t number) { return Format("{0}.damaged-{1}", path, number); };
  int32_t number = 1;
  // A folder or a broken link may stand there too.
  while (std::filesystem::exists(std::filesystem::symlink_status(aside(number)))) ++number;
  Files::Move(path, aside(number));
  Log::Warning(Format("{0} is damaged and is set aside as {1}: {2}", path, aside(number), why));
}

Json ParseObject(std::string_view text) {
  Json document = ParseJson(text);
  if (!document.is_object()) throw FormatError("it is no JSON object");
  return document;
}

// `theirs` with what has changed from `before` to `mine`.
Json Merge(const Json& before, const Json& mine, Json theirs, int levels) {
  for (const auto& [name, value] : mine.items()) {
    const auto former = before.find(name);
    const bool is_new = former == before.end();
    if (!is_new && *former == value) continue;
    Json& target = theirs[name];
    const bool is_group = levels > 1 && value.is_object() && target.is_object();
    target = is_group ? Merge(is_new ? Json::object() : *former, value, target, levels - 1) : value;
  }
  for (const auto& [name, value] : before.items()) {
    if (!mine.contains(name)) theirs.erase(name);
  }
  return theirs;
}

}  // namespace

bool ReadStored(const std::string& path, const std::function<void(std::string_view text)>& take) {
  bool sound = false;
  CatchAndLog([&] {
    try {
      if (const auto text = Files::TryRead(path)) take(*text);
      sound = true;
    } catch (const OutOfResourcesError&) {
      throw;
    } catch (const Error& error) {
      SetAside(path, error);
    }
  });
  return sound;
}

bool StoredJson::Load(const Take& take) {
  text_.clear();
  return ReadStored(path_, [&](std::string_view text) {
    take(ParseObject(text));
    text_ = text;
  });
}

bool StoredJson::Refresh(Json& document, const Take& take) {
  std::optional<Bytes> text;
  try {
    text = Files::TryRead(path_);
  } catch (const OutOfResourcesError&) {
    throw;
  } catch (const IoError& error) {
    // The next save replaces it whole or not at all.
    Log::Warning(error.Message());
  }
  if (!text || *text == text_) return false;
  try {
    const auto in_own_form = [this](Json stored) { return options_.form ? options_.form(stored) : stored; };
    const Json before = in_own_form(text_.empty() ? Json::object() : ParseJson(text_));
    Json merged = Merge(before, document, ParseObject(*text), options_.levels);
    if (take) take(merged);
    document = in_own_form(std::move(merged));
    text_ = *std::move(text);
    return true;
  } catch (const Error& error) {
    SetAside(path_, error);
    return false;
  }
}

void StoredJson::Save(Json& document, const Take& take) {
  FolderLock lock;
  Refresh(document, take);
  while (!TryWrite(document, document, take, lock)) continue;
}

void StoredJson::Change(Json& document, const std::function<void(Json&)>& change, const Take& take) {
  FolderLock lock;
  Refresh(document, take);
  Json changed;
  do {
    change(changed = document);
    if (changed == document) return;
  } while (!TryWrite(changed, document, take, lock));
  document = std::move(changed);
}

bool StoredJson::TryWrite(const Json& changed, Json& document, const Take& take, FolderLock& lock) {
  std::string text = DumpJson(changed, options_.indent);
  FileWriter draft(path_, {.owner_only = options_.owner_only});
  draft.Write(text);
  // The disk may take seconds, so it is waited for before the lock. But once another program has been quicker, the lock
  // stays, or one that saves on and on would keep this one waiting for ever.
  draft.Finish();
  lock.Take(Paths::Directory(path_));
  if (Refresh(document, take)) return false;
  draft.Commit();
  text_ = std::move(text);
  return true;
}

}  // namespace Engine
