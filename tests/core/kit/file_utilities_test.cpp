/*
 * Checks encryption, digests, file operations and archive extraction against real files in the
 * test's home folder. Ciphertexts are read back by the openssl program and archives are written by
 * Python, so that the code is not measured against itself alone. Failing cases also look at what
 * is left on disk, since a failed move or extraction must not damage or misplace files.
 */
#include <filesystem>

#include "core/kit/kit_types.h"
#include "core/kit/quasi/crypto_utility.h"
#include "core/kit/quasi/file_utility.h"
#include "core/kit/quasi/zip_ext.h"
#include "platform/base/deployment.h"
#include "platform/base/files.h"
#include "platform/base/text.h"
#include "tests/support/child_process.h"
#include "tests/support/scene/scene_test.h"

namespace LumoKit::Quasi {
namespace {

using namespace Engine;
using namespace testing;

class FileUtilities : public Testing::SceneTest {
 protected:
  FileUtilities() : SceneTest({RegisterKitTypes}) {}

  // The decoded text starts with the 16-byte initialisation vector, followed by the cipher blocks.
  // The length of the key selects the variant: 16 bytes give aes-128-cbc, 32 bytes aes-256-cbc.
  std::string DecipherWithOpenSsl(std::string_view base64, std::string_view key) {
    const Bytes bytes = Text::FromBase64(base64);
    return Testing::RunProcess({"openssl", "enc", "-d", Format("-aes-{0}-cbc", key.size() * 8), "-K", Text::ToHex(key),
                                "-iv", Text::ToHex(bytes.substr(0, 16)), "-in", home.Write("cipher", bytes.substr(16))})
        .output;
  }
  // Each file entry holds its own name and "!".
  std::string Zip(std::vector<std::string> names, const char* method = "ZIP_DEFLATED") {
    const std::string script =
        "import sys, zipfile\n"
        "with zipfile.ZipFile(sys.argv[1], 'w', getattr(zipfile, sys.argv[2])) as z:\n"
        "  for name in sys.argv[3:]: z.writestr(name, '' if name[-1] == '/' else name + '!')";
    // With "-c" Python puts the path into argv[1], the method into argv[2] and the names after
    // them.
    names.insert(names.begin(), {"python3", "-c", script, home.Path("a.zip"), method});
    EXPECT_EQ(Testing::RunProcess(names).output, "");
    return home.Path("a.zip");
  }

  // The key has 32 characters and thus selects AES-256. The override lasts as long as the fixture.
  const Deployment::Override settings{R"({"secrets": {"textKey": "0123456789abcdefghijklmnopqrstuv"}})"};
};

TEST_F(FileUtilities, CipherTextsAreStandardAes) {
  const std::string cipher = CryptoUtility::Encrypt("農場 farm");
  // Equal texts give different ciphertexts, because the initialisation vector changes with each
  // call.
  EXPECT_NE(cipher, CryptoUtility::Encrypt("農場 farm"));
  EXPECT_EQ(DecipherWithOpenSsl(cipher, "0123456789abcdefghijklmnopqrstuv"), "農場 farm");
  EXPECT_EQ(DecipherWithOpenSsl(CryptoUtility::AesToken("17", "0123456789abcdef"), "0123456789abcdef"), "17");
  // The folder "out" does not exist yet; writing the file creates it.
  CryptoUtility::EncryptLuaFile(home.Write("plain", "農場"), home.Path("out/secret"));
  EXPECT_EQ(CryptoUtility::ReadFileWithDecrypt(home.Path("out/secret")), "農場");

  EXPECT_THAT([&] { CryptoUtility::ReadFileWithDecrypt(home.Path("none")); },
              ThrowsMessage<ArgumentError>(HasSubstr("cipherText")));
  EXPECT_THROW(CryptoUtility::Decrypt("*"), FormatError);
  // 5 bytes are too few for the 16-byte vector, 16 leave no cipher block, and 33 leave 17 bytes,
  // which is not a multiple of the block size.
  for (const size_t size : {5, 16, 33})
    EXPECT_THROW(CryptoUtility::Decrypt(Text::ToBase64(Bytes(size, 'x'))), CipherError);
  EXPECT_THROW(CryptoUtility::AesToken("x", "short"), CipherError);
}

TEST_F(FileUtilities, DigestsOfTextsCountOtherCharactersAsQuestionMarks) {
  EXPECT_EQ(CryptoUtility::MD5String(""), "d41d8cd98f00b204e9800998ecf8427e");
  // This is the digest of a single "?": the character counts once, not once for each of its three
  // UTF-8 bytes. Files are hashed by their bytes.
  EXPECT_EQ(CryptoUtility::MD5String("農"), "d1457b72c3fb323a2671125aef3eab5d");
  EXPECT_EQ(CryptoUtility::MD5File(home.Write("abc", "abc")), "900150983cd24fb0d6963f7d28e17f72");
  EXPECT_FALSE(CryptoUtility::MD5File(home.Path("none")) || CryptoUtility::MD5String(std::nullopt));
}

TEST_F(FileUtilities, AMoveNeverLosesAFile) {
  const std::string from = home.Write("from", "new"), to = home.Write("d/to", "old");
  // Source and target are the same file in two spellings. The move reports success and must not
  // delete the file as its own old target.
  EXPECT_TRUE(FileUtility::MoveFile(from, home.Path("./from")));
  EXPECT_FALSE(FileUtility::MoveFile(home.Path("none"), to));
  {
    // Makes the move itself fail until the end of the block. The old target must survive this, so
    // it may not be given up before the new file is in place.
    const Files::FailureHook fail([](FileOperation operation, auto) { return operation == FileOperation::Move; });
    EXPECT_FALSE(FileUtility::MoveFile(from, to));
  }
  EXPECT_EQ(home.Read("d/to"), "old");
  EXPECT_THAT(TakeErrors(), AllOf(SizeIs(2), Each(HasSubstr("FileUtility.MoveFile failed : "))));
  EXPECT_TRUE(FileUtility::MoveFile(from, to));
  EXPECT_EQ(home.Read("d/to"), "new");
}

TEST_F(FileUtilities, ScriptsWriteCopyAndWalkFolders) {
  // The first four failing calls are a copy onto existing files without overwriting, a copy of a
  // folder into itself, a source outside the given root and a path without a folder.
  // CopySpecifyFile keeps the path relative to its root, so "z" lands in b/sub. The walk lists a
  // folder's files before its subfolders, and the offset #root + 4 cuts off the root and "/b/".
  EXPECT_EQ(RunLua(R"(
    local files, root = LumoKit.Quasi.FileUtility, Engine.Application.PersistentDataPath
    files.WriteAllLines(root .. "/a/sub/lines", {"1", "2"})
    files.WriteString(root .. "/a/z", "z")
    local stream = files.CreateFile(root .. "/a/y")
    stream:Write("y")
    stream:Close()
    files.CopyDirContentIntoDestDirectory(root .. "/a", root .. "/b", false)
    files.CopySpecifyFile(root .. "/a/z", root .. "/a", root .. "/b/sub")
    assert(not pcall(files.CopyDirContentIntoDestDirectory, root .. "/a", root .. "/b", false))
    assert(not pcall(files.CopyDirContentIntoDestDirectory, root .. "/a", root .. "/a/sub", true))
    assert(not pcall(files.CopySpecifyFile, "a", "longer", root))
    assert(not pcall(files.WriteString, "bare", ""))
    assert(files.DeleteDirectory(root .. "/a") and not files.DeleteDirectory(root .. "/a"))
    local seen = files.PathCombine("a", "b", "")
    for path in files.GetFileList(root .. "/b"):Walk() do seen = seen .. " " .. path:sub(#root + 4) .. "=" .. files.ReadString(path) end
    return seen)")
                .AsString(),
            "a/b/ y=y z=z sub/lines=1\n2\n sub/z=z");
}

TEST_F(FileUtilities, AReadOnlyFileIsMadeWritable) {
  namespace fs = std::filesystem;
  const std::string path = home.Write("locked", "");
  fs::permissions(path, fs::perms::owner_read);
  FileUtility::RemoveReadonlyAttribute(path);
  // The owner's write permission is added and nothing else changes.
  EXPECT_EQ(fs::status(path).permissions(), fs::perms::owner_read | fs::perms::owner_write);
}

TEST_F(FileUtilities, AnArchiveIsExtractedInItsOwnOrder) {
  // Folder entries are left out of the result, which keeps the archive's order. A backslash
  // becomes a separator in the path, while the content still shows the name as stored.
  EXPECT_THAT(ZipExt::UnZipToDirectory(Zip({"./", "z", "d/", "d/a", "e\\b"}), home.Path("out")),
              Pointee(ElementsAre("z", "d/a", "e/b")));
  EXPECT_EQ(home.Read("out/d/a"), "d/a!");
  EXPECT_EQ(home.Read("out/e/b"), "e\\b!");
  // An empty archive is a success with an empty list, whereas a failure gives null.
  EXPECT_THAT(ZipExt::UnZipToDirectory(Zip({}), home.Path("out")), Pointee(IsEmpty()));
}

TEST_F(FileUtilities, ABadArchiveWritesNothingBad) {
  // Two names climb out of the target folder, one is absolute, and the last lies in a folder that
  // has no entry in the archive. "ok" comes first and is extracted before the bad name stops the
  // run.
  for (const std::string& name : std::vector<std::string>{"../x", "..\\x", home.Path("x"), "unlisted/x"}) {
    ZipExt::Unziper unziper(Zip({"ok", name}), home.Path("out"));
    EXPECT_FALSE(unziper.Unzip()) << name;
    EXPECT_TRUE(unziper.Error() && !unziper.UnzipedFiles());
  }
  // Stored entries are not compressed, so this swap changes the content but neither its length nor
  // the recorded checksum. The second variant, cut to 20 bytes, is shorter than a zip end record
  // of 22 bytes.
  const std::string damaged = Text::Replace(Files::Read(Zip({"x"}, "ZIP_STORED")), "x!", "x?");
  for (const std::string& bytes : {damaged, damaged.substr(0, 20)}) {
    EXPECT_EQ(ZipExt::UnZipToDirectory(home.Write("a.zip", bytes), home.Path("out")), nullptr);
  }
  EXPECT_THAT(Files::ListRecursive(home.Path()), ElementsAre("a.zip", "out/ok"));
}

}  // namespace
}  // namespace LumoKit::Quasi
