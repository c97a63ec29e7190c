// The HTTP and file helper of the hot update. Requests run as tasks of one component, the host, and end with one call
// of their callback, which may be empty. Destroying the host ends them without a call. Main thread only.
//
// The code is 0 with the body; otherwise the data is the error's text, and the code is 2 for a connection error, the
// HTTP status when the server answered, or -1 for a local failure.
#pragma once

#include <string>
#include <vector>

#include "platform/base/bytes.h"
#include "platform/base/delegate.h"
#include "platform/net/http.h"
#include "platform/scene/component.h"

namespace AssetUpdate {

class UriResolver;

using IOResultRaw = Engine::Action<int32_t, const Engine::Bytes&>;
// The body is decoded from the character set that the reply names.
using IOResultTxt = Engine::Action<int32_t, const std::string&>;

class IO final : public Engine::Component {
 public:
  // Makes the host unless there is one. It lives until each Create has been matched by a Repeal.
  static void Create();
  static void Repeal();

  // Without a host this one sends nothing and never calls back; the others raise InvalidOperationError.
  static void HttpGet(const std::string& url, IOResultRaw result);
  static void HttpGetText(const std::string& url, IOResultTxt result);
  // Tries each in turn. When all fail, the result is that of the last.
  static void HttpGetText(const std::vector<std::string>& urls, IOResultTxt result);
  static void HttpPost(const std::string& url, Engine::Bytes data, Engine::HttpHeaders headers, IOResultRaw result);
  static void HttpPost(const std::string& url, Engine::Bytes data, IOResultRaw result);
  // The data of a success is empty.
  static void HttpDownload(const std::string& url, const std::string& save_path, IOResultRaw result);

  // Calls back before it returns.
  static void LoadText(const std::string& abspath, const IOResultTxt& callback);
  // The downloaded patch file if there is one, and else the copy that ships with the program.
  static void LoadPatchText(const UriResolver& resolver, const std::string& relpath, IOResultTxt callback);
  static void LoadPackageText(const UriResolver& resolver, const std::string& relpath, IOResultTxt callback);

  // A file that stands in the directory's place is deleted.
  static void DirectoryMake(std::string_view directory_path);
  static void DirectoryMakeByFile(std::string_view filepath);
  // Empties it, but for the entries that cannot be deleted.
  static void DirectoryCleanup(std::string_view directory_path);
  static void FileSave(std::string_view filepath, std::string_view content);
  static void FileMove(std::string_view source, std::string_view destination);
  static void FileTouch(std::string_view filepath) { FileSave(filepath, ""); }
  static void FileDelete(std::string_view filepath);

 private:
  int32_t ref_ = 0;
};

}  // namespace AssetUpdate
