#include "core/kit/kit_types.h"
#include "core/kit/quasi/crypto_utility.h"
#include "core/kit/quasi/file_utility.h"
#include "core/kit/quasi/platform_info.h"
#include "core/kit/quasi/reflection_ext.h"
#include "core/kit/quasi/zip_ext.h"
#include "platform/reflect/describe.h"

using namespace Engine;
using namespace LumoKit::Quasi;

namespace LumoKit {
namespace {

std::string CombineArguments(std::string root, Arguments rest) {
  std::vector<std::string> segments;
  for (size_t i = 0; i < rest.Count(); ++i) segments.emplace_back(rest[i].IsNil() ? "" : rest[i].AsString());
  return FileUtility::PathCombine(std::move(root), segments);
}

void DescribeFiles(TypeRegistry& types) {
  types.Class<FileStream>("LumoKit.Quasi.FileStream")
      .Method<&FileStream::Write>("Write")
      .Method<&FileStream::Close>("Close");
  types.Class<FileList>("LumoKit.Quasi.FileList").Method<&FileList::Walk>("Walk");
  types.StaticClass("LumoKit.Quasi.FileUtility")
      .Static<&FileUtility::ReadString>("ReadString")
      .Static<&FileUtility::WriteString>("WriteString")
      .Static<&FileUtility::ReadAllBytes>("ReadAllBytes")
      .Static<&FileUtility::WriteBytes>("WriteBytes")
      .Static<&FileUtility::WriteAllLines>("WriteAllLines")
      .Static<&FileUtility::CreateDirectory>("CreateDirectory")
      .Defaults(false)
      .Static<&FileUtility::CreateParentDirectoryIfNeed>("CreateParentDirectoryIfNeed")
      .Static<&FileUtility::CopyFile>("CopyFile")
      .Static<&FileUtility::CopyDirContentIntoDestDirectory>("CopyDirContentIntoDestDirectory")
      .Static<&FileUtility::CopySpecifyFile>("CopySpecifyFile")
      .Static<&FileUtility::MoveFile>("MoveFile")
      .Static<&FileUtility::DeleteFile>("DeleteFile")
      .Static<&FileUtility::DeleteDirectory>("DeleteDirectory")
      .Static<&FileUtility::DirectoryDelete>("DirectoryDelete")
      .Static<&FileUtility::CreateFile>("CreateFile")
      .Static<&FileUtility::GetFileSize>("GetFileSize")
      .Static<&FileUtility::IsFileExist>("IsFileExist")
      .Static<&FileUtility::IsDirectoryExist>("IsDirectoryExist")
      .Static<&FileUtility::GetFileName>("GetFileName")
      .Static<&FileUtility::GetExtension>("GetExtension")
      .Static<&FileUtility::GetDirectoryNameSafe>("GetDirectoryNameSafe")
      .Static<&FileUtility::ReplaceExtension>("ReplaceExtension")
      .Static<&FileUtility::RemoveAttribute>("RemoveAttribute")
      .Static<&FileUtility::RemoveReadonlyAttribute>("RemoveReadonlyAttribute")
      .Static<&FileUtility::GetFileList>("GetFileList")
      .Static<&CombineArguments>("PathCombine");
  types.StaticClass("LumoKit.Quasi.IoExt")
      .Static<&IoExt::MakeDirectory>("MakeDirectory")
      .Static<&IoExt::MakeParentDirectory>("MakeParentDirectory");

  using Unziper = ZipExt::Unziper;
  types.StaticClass("LumoKit.Quasi.ZipExt").Static<&ZipExt::UnZipToDirectory>("UnZipToDirectory");
  types.Class<Unziper>("LumoKit.Quasi.ZipExt.Unziper")
      .Constructor<std::string, std::string>()
      .Property<&Unziper::ZipFilePath>("ZipFilePath")
      .Property<&Unziper::ToDirectory>("ToDirectory")
      .Property<&Unziper::UnzipedFiles>("UnzipedFiles")
      .Property<&Unziper::Error>("Error")
      .Method<&Unziper::Unzip>("Unzip");
}

}  // namespace

void RegisterQuasiTypes(TypeRegistry& types) {
  DescribeFiles(types);
  types.StaticClass("LumoKit.Quasi.CryptoUtility")
      .Static<&CryptoUtility::Encrypt>("Encrypt")
      .Static<&CryptoUtility::Decrypt>("Decrypt")
      .Static<&CryptoUtility::WriteFileWithEncrypt>("WriteFileWithEncrypt")
      .Static<&CryptoUtility::ReadFileWithDecrypt>("ReadFileWithDecrypt")
      .Static<&CryptoUtility::EncryptLuaFile>("EncryptLuaFile")
      .Static<&CryptoUtility::MD5Byte>("MD5Byte")
      .Static<&CryptoUtility::MD5String>("MD5String")
      .Static<&CryptoUtility::MD5File>("MD5File")
      .Static<&CryptoUtility::AesToken>("AesToken");

  types.Enum<Platform>("LumoKit.Quasi.Platform");
  types.StaticClass("LumoKit.Quasi.PlatformInfo")
      .Field<&PlatformInfo::IsEditor>("IsEditor")
      .Field<&PlatformInfo::Platform>("Platform")
      .Field<&PlatformInfo::PlatformName>("PlatformName");
  types.StaticClass("LumoKit.Quasi.Reachability")
      .Static<&Reachability::IsInternetConnected>("IsInternetConnected")
      .Static<&Reachability::IsWifiConnected>("IsWifiConnected")
      .Static<&Reachability::IsCellularConnected>("IsCellularConnected");
  types.StaticClass("LumoKit.Quasi.ReflectionExt")
      .Static<&ReflectionExt::DumpInstMembers>("DumpInstMembers")
      .Static<&ReflectionExt::DumpStaticMembers>("DumpStaticMembers")
      .Static<&ReflectionExt::PrintInstMembers>("PrintInstMembers")
      .Static<&ReflectionExt::PrintMembers>("PrintMembers");
}

}  // namespace LumoKit
