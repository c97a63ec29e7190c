/*
 * Uploads objects to a local object store and compares a request signature with one from an
 * independent signer. The client gets its credentials and address from deployment settings, so a
 * test puts these in place before it launches or constructs a client. Put hides the asynchronous
 * callback by stepping frames until the result is known.
 */
#include <gmock/gmock.h>

#include "editor/remote/amazon_s3.h"
#include "platform/base/deployment.h"
#include "platform/base/digest.h"
#include "platform/base/files.h"
#include "platform/base/json.h"
#include "platform/base/text.h"
#include "tests/support/scene/scene_test.h"
#include "tools/servers/object_store.h"

namespace Match3Editor {
namespace {

using namespace Engine;
using LumoKit::IOssService;
using LumoKit::Services;
using testing::ElementsAre;
using testing::HasSubstr;

class ObjectStorage : public Testing::SceneTest {
 protected:
  // The result arrives through a callback in a later frame. If none arrives, the expectation fails
  // and the answer is false.
  bool Put(IOssService& client, const std::string& key) {
    std::optional<bool> stored;
    client.PostObjectBytes(key, "level", [&](bool result) { stored = result; });
    EXPECT_TRUE(StepUntil([&] { return stored.has_value(); }));
    return stored.value_or(false);
  }

  Servers::LocalServers servers{home.Path()};
  Servers::ObjectStore& store = servers.Start<Servers::ObjectStore>();
};

// The expected signature is botocore's for the same request.
TEST_F(ObjectStorage, TheSignatureAgreesWithAnIndependentSigner) {
  // The headers are given unsorted and in mixed case, while the signature needs them in lower case
  // and in alphabetical order.
  const HttpHeaders headers = {{"X-Amz-Date", "20240101T000000Z"},
                               {"Host", "store.example.org"},
                               {"X-Amz-Content-Sha256", Text::ToHex(Sha256("level"))},
                               {"Content-Type", "application/octet-stream"},
                               {"X-Amz-Acl", "bucket-owner-full-control"}};
  EXPECT_EQ(
      SignStorageRequest({"ID", "SECRET", "eu-west-1"}, "PUT", "/levels/m3/level_repo/7%20a%2B_v2.bytes", headers),
      "AWS4-HMAC-SHA256 Credential=ID/20240101/eu-west-1/s3/aws4_request, "
      "SignedHeaders=content-type;host;x-amz-acl;x-amz-content-sha256;x-amz-date, "
      "Signature=d6768449cee612544476f273c1e867898a4f89a2cae2a86a3af5cf44a22a2baa");
}

TEST_F(ObjectStorage, APutIsStoredOnlyWithTheRightKey) {
  // Launching without settings must register no service, and not fail either.
  AmazonS3::Launch();
  EXPECT_EQ(Services::Retrieve<IOssService>(), nullptr) << "without settings";

  const Deployment::Override settings(servers.Settings());
  AmazonS3::Launch();
  IOssService& client = Services::Require<IOssService>();
  // The space and the plus sign need encoding on the way, and the file must come out under the
  // literal key.
  EXPECT_TRUE(Put(client, "m3/7 a+_v2.bytes"));
  EXPECT_EQ(Files::Read(store.PathOf("m3/7 a+_v2.bytes")), "level");
  // A missing local file is reported by an exception from the call itself, so the null callback is
  // not needed.
  EXPECT_THROW(client.PostObject("key", home.Path() + "/missing", nullptr), FileNotFoundError);

  servers.SetSetting("secrets.s3SecretKey", "wrong");
  const Deployment::Override wrong(servers.Settings());
  // Created after the override, so it signs with the wrong key and the store answers 403.
  AmazonS3 stranger;
  EXPECT_FALSE(Put(stranger, "other"));
  EXPECT_FALSE(Files::Exists(store.PathOf("other")));
  EXPECT_THAT(TakeErrors(), ElementsAre(AllOf(HasSubstr("S3 - PostObject other, "), HasSubstr("403"))));
}

}  // namespace
}  // namespace Match3Editor
