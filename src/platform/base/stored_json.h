// What lasts from run to run in a file of the home folder, where other programs may be at work too.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "platform/base/json_fwd.h"

namespace Engine {

// Hands the file's text to `take`; a missing file is none. What cannot be read, or what `take` refuses with an Error,
// is set aside as "<path>.damaged-<n>" with a warning, and the result is false. So it is, with the file left alone,
// when the system is out of resources.
bool ReadStored(const std::string& path, const std::function<void(std::string_view text)>& take);

// A JSON object that several programs may hold at once, each in its own form. A save writes only the members that its
// program has changed, into the file as it is by then.
class StoredJson {
 public:
  // Replaces the program's form. An Error means that the document is of no use.
  using Take = std::function<void(const Json& document)>;

  struct Options {
    bool owner_only = false;
    int indent = -1;
    // How many levels of names are told apart. What lies below them is one value, and changes as a whole.
    int levels = 1;
    // Gives a stored document as the program would write it, unless that is the same. What differs is its own change.
    Json (*form)(const Json& document) = nullptr;
  };

  explicit StoredJson(std::string path) : StoredJson(std::move(path), Options()) {}
  StoredJson(std::string path, const Options& options) : path_(std::move(path)), options_(options) {}

  // Like ReadStored.
  bool Load(const Take& take);
  // Brings `document`, the program's form as it stands, up to date with what other programs have stored since. Its own
  // changes stay. `take` hears of it only when there was something, and the result is true then.
  bool Refresh(Json& document, const Take& take = {});
  // The same, and then writes the file. Raises IoError.
  void Save(Json& document, const Take& take = {});
  // For a change that depends on what is stored. It is made once more when another program has just saved. Without a
  // difference nothing is written.
  void Change(Json& document, const std::function<void(Json& document)>& change, const Take& take = {});

 private:
  class FolderLock;

  // False when another program has saved meanwhile. `document` is up to date then, and nothing is written.
  bool TryWrite(const Json& changed, Json& document, const Take& take, FolderLock& lock);

  std::string path_;
  Options options_;
  // The file as this program last knew it: what differs from it is this program's own change.
  std::string text_;
};

}  // namespace Engine
