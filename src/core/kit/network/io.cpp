#include "core/kit/network/io.h"

#include "core/kit/network/uri_resolver.h"
#include "platform/base/files.h"
#include "platform/base/paths.h"
#include "platform/base/text.h"
#include "platform/net/web_request.h"
#include "platform/scene/scene_object.h"
#include "platform/scene/waits.h"
#include "platform/scene/world.h"

namespace AssetUpdate {

using namespace Engine;

namespace {

constexpr const char* kHostName = "AssetUpdate";
constexpr int32_t kLocalFailure = -1;

using Requests = std::vector<std::shared_ptr<WebRequest>>;
using Reader = std::string (WebRequest::*)() const;

struct HostState {
  Ref<IO> host;
};

Ref<IO>& Host() { return World::Get<HostState>().host; }

int32_t FailureCode(const WebRequest& request) {
  const WebResult result = request.Result();
  // A file that cannot be read or written has no status, and 0 would pass for a success.
  if (result != WebResult::ConnectionError) return request.ResponseCode() != 0 ? request.ResponseCode() : kLocalFailure;
  return static_cast<int32_t>(result);
}

Task<> SendUntilOneSucceeds(Requests requests, Reader read, IOResultRaw result) {
  if (requests.empty()) co_await NextFrame();
  std::shared_ptr<WebRequest> last;
  for (const auto& request : requests) {
    last = request;
    co_await request->Send();
    if (request->Ok()) break;
  }
  if (!result) co_return;
  if (!last) co_return result(kLocalFailure, "request is null");
  last->Ok() ? result(0, (*last.*read)()) : result(FailureCode(*last), last->ErrorText());
}

void Run(Requests requests, Reader read, IOResultRaw result) {
  if (!Host()) throw InvalidOperationError("There is no HTTP host: call IO.Create first");
  Host()->StartCoroutine(SendUntilOneSucceeds(std::move(requests), read, std::move(result)));
}

}  // namespace

void IO::Create() {
  if (!Host()) {
    Ref<SceneObject> object = SceneObject::Find(kHostName);
    if (!object) object = SceneObject::Create(kHostName);
    object->MakePersistent();
    Host() = object->AddComponent<IO>();
  }
  ++Host()->ref_;
}

// At once, or a Create in the same frame would find the doomed object and put the new host on it.
void IO::Repeal() {
  if (Host() && --Host()->ref_ <= 0) DestroyImmediate(std::exchange(Host(), nullptr)->GetObject());
}

void IO::HttpGet(const std::string& url, IOResultRaw result) {
  if (url.empty()) {
    if (result) result(kLocalFailure, "url is null");
  } else if (Host()) {
    Run({WebRequest::Get(url)}, &WebRequest::Data, std::move(result));
  }
}

void IO::HttpGetText(const std::string& url, IOResultTxt result) { HttpGetText(std::vector{url}, std::move(result)); }

void IO::HttpGetText(const std::vector<std::string>& urls, IOResultTxt result) {
  Requests requests;
  for (const std::string& url : urls) requests.push_back(WebRequest::Get(url));
  Run(std::move(requests), &WebRequest::Text, std::move(result));
}

void IO::HttpPost(const std::string& url, Bytes data, HttpHeaders headers, IOResultRaw result) {
  const auto request = WebRequest::Post(url, std::move(data));
  request->headers = std::move(headers);
  // The entry point's address comes from the status file.
  request->remote_only = true;
  Run({request}, &WebRequest::Data, std::move(result));
}

void IO::HttpPost(const std::string& url, Bytes data, IOResultRaw result) {
  HttpPost(url, std::move(data), {}, std::move(result));
}

void IO::HttpDownload(const std::string& url, const std::string& save_path, IOResultRaw result) {
  Run({WebRequest::GetFile(url, save_path)}, &WebRequest::Data, std::move(result));
}

void IO::LoadText(const std::string& abspath, const IOResultTxt& callback) {
  int32_t code = 0;
  std::string text;
  try {
    text = Files::ReadText(abspath);
  } catch (const Error& error) {
    code = kLocalFailure;
    text = error.Message();
  }
  if (callback) callback(code, text);
}

void IO::LoadPatchText(const UriResolver& resolver, const std::string& relpath, IOResultTxt callback) {
  const std::string patch = resolver.CatUpdatePatchPrefix(relpath);
  Files::Exists(patch) ? LoadText(patch, callback) : LoadPackageText(resolver, relpath, std::move(callback));
}

void IO::LoadPackageText(const UriResolver& resolver, const std::string& relpath, IOResultTxt callback) {
  const std::string address = resolver.CatStreamingAssetsPath(relpath);
  HttpGetText(address.starts_with('/') ? "file://" + address : address, std::move(callback));
}

void IO::DirectoryMake(std::string_view directory_path) {
  FileDelete(directory_path);
  Files::CreateDirectories(directory_path);
}

void IO::DirectoryMakeByFile(std::string_view filepath) {
  const std::string directory = Paths::Directory(filepath);
  if (Text::IsBlank(directory)) throw FileNotFoundError(Format("filepath is {0}", filepath));
  DirectoryMake(directory);
}

void IO::DirectoryCleanup(std::string_view directory_path) {
  if (!Files::DirectoryExists(directory_path)) throw FileNotFoundError(Format("{0} is no directory", directory_path));
  const auto delete_each = [&](const std::vector<std::string>& names, bool (*remove)(std::string_view)) {
    for (const std::string& name : names) {
      try {
        remove(Paths::Combine(directory_path, name));
      } catch (const IoError&) {
        continue;
      }
    }
  };
  delete_each(Files::ListDirectories(directory_path), &Files::DeleteDirectory);
  delete_each(Files::List(directory_path), &Files::Delete);
}

void IO::FileSave(std::string_view filepath, std::string_view content) {
  DirectoryMakeByFile(filepath);
  Files::Write(filepath, content);
}

void IO::FileMove(std::string_view source, std::string_view destination) {
  DirectoryMakeByFile(destination);
  Files::Move(source, destination);
}

void IO::FileDelete(std::string_view filepath) {
  if (Files::Exists(filepath)) Files::Delete(filepath);
}

}  // namespace AssetUpdate
