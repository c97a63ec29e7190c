/*
 * Registers the static classes through which scripts reach characters, folders, files, paths,
 * conversions and unique ids. Each Describe function opens classes on the registry by name and
 * chains members onto them, binding a base-library function directly or through a small wrapper.
 * The wrappers that take a Value look at its kind themselves, so one function serves texts and
 * numbers alike. No state is kept here; all of it goes into the registry.
 */
#include "platform/reflect/library_types.h"

#include <cmath>

#include <unicode/uchar.h>

#include "platform/base/digest.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "platform/base/paths.h"
#include "platform/base/text.h"
#include "platform/reflect/describe.h"

namespace Engine {
namespace {

using Path = std::string_view;

// A script names a character by its code point, or by a text that begins with it.
char32_t CharacterOf(const Value& character) {
  // Any kind but a text must convert to uint32_t, so 65 and "A" name the same character.
  if (character.Kind() != ValueKind::String) return FromValue<uint32_t>(character);
  if (character.AsString().empty()) throw ArgumentError("The empty text holds no character");
  // Decoding starts at the first byte and the new offset is dropped, so "Ab" counts as "A".
  size_t offset = 0;
  return Text::DecodeNext(character.AsString(), offset);
}

// The ICU test is a template argument, so each instance is a plain function of one Value that
// Static can bind. UBool is an integer type in ICU; the comparison with 0 makes the result a real
// bool.
template <UBool (*Test)(UChar32)>
bool Is(const Value& character) {
  return Test(static_cast<UChar32>(CharacterOf(character))) != 0;
}

void DescribeCharacters(TypeRegistry& types) {
  types.StaticClass("Engine.Char")
      .Static<&Is<u_isdigit>>("IsDigit")
      .Static<&Is<u_isalpha>>("IsLetter")
      .Static<&Is<u_isalnum>>("IsLetterOrDigit")
      .Static<&Is<u_isupper>>("IsUpper")
      .Static<&Is<u_islower>>("IsLower")
      .Static<&Is<u_ispunct>>("IsPunctuation")
      .Static<[](const Value& character) { return Text::IsWhiteSpace(CharacterOf(character)); }>("IsWhiteSpace")
      .Static<&Text::ToUpper>("ToUpper")
      .Static<&Text::ToLower>("ToLower");
}

template <std::vector<std::string> (*ListNames)(Path)>
std::vector<std::string> FullPaths(Path folder) {
  // The listing gives names relative to the folder; joining them in place keeps their order and
  // number.
  std::vector<std::string> paths = ListNames(folder);
  for (std::string& path : paths) path = Paths::Combine(folder, path);
  return paths;
}

void DescribeFiles(TypeRegistry& types) {
  types.StaticClass("Engine.Directory")
      .Static<&Files::DirectoryExists>("Exists")
      .Static<&Files::CreateDirectories>("CreateDirectory")
      .Static<&Files::DeleteDirectory>("Delete")
      .Static<&Files::Move>("Move")
      .Static<&FullPaths<&Files::List>>("GetFiles")
      .Static<&FullPaths<&Files::ListDirectories>>("GetDirectories");

  // One lambda serves texts and bytes, as both arrive as a string_view. It returns nothing, so
  // scripts get no result from a write.
  constexpr auto kWrite = [](Path path, std::string_view bytes) { Files::Write(path, bytes); };
  types.StaticClass("Engine.File")
      .Static<&Files::Exists>("Exists")
      .Static<&Files::ReadText>("ReadAllText")
      .Static<&Files::Read>("ReadAllBytes")
      .Static<kWrite>("WriteAllText")
      .Static<kWrite>("WriteAllBytes")
      .Static<[](Path path, std::string_view bytes) { Files::Append(path, bytes); }>("AppendAllText")
      .Static<[](Path from, Path to) { Files::Copy(from, to); }>("Copy")
      .Static<&Files::Move>("Move")
      .Static<&Files::Delete>("Delete");

  types.StaticClass("Engine.Path")
      .Static<[](std::string path, Arguments names) {
        // Folds from the left: "a", "b", "c" becomes Combine(Combine(a, b), c). With no further
        // names the path comes back unchanged.
        for (size_t i = 0; i < names.Count(); ++i) path = Paths::Combine(path, names[i].AsString());
        return path;
      }>("Combine")
      .Static<&Paths::Directory>("GetDirectoryName")
      .Static<&Paths::FileName>("GetFileName")
      .Static<&Paths::Stem>("GetFileNameWithoutExtension")
      .Static<&Paths::Extension>("GetExtension")
      .Static<&Paths::Absolute>("GetFullPath");
}

double ToDouble(const Value& value) {
  if (value.Kind() == ValueKind::String) return Parse<double>(value.AsString());
  return value.Kind() == ValueKind::Bool ? value.AsBool() : value.AsNumber();
}

// A fraction rounds to the nearest integer, and a half to the even one.
int64_t ToInt64(const Value& value) {
  if (value.Kind() == ValueKind::String) return Parse<int64_t>(value.AsString());
  // An integer skips the trip through double, which would lose digits above 2^53: 9007199254740993
  // would become 9007199254740992. Other kinds are rounded, so 2.5 gives 2, 3.5 gives 4 and true
  // gives 1.
  return value.Kind() == ValueKind::Integer ? value.AsInteger() : Value(RoundHalfToEven(ToDouble(value))).AsInteger();
}

bool ToBoolean(const Value& value) {
  // Zero is false and any other number true, NaN included, since NaN != 0 holds.
  if (value.Kind() != ValueKind::String) return ToDouble(value) != 0;
  const auto parsed = TryParseBool(value.AsString());
  if (!parsed) throw FormatError(Format("\"{0}\" is not a boolean", value));
  return *parsed;
}

void DescribeConversions(TypeRegistry& types) {
  types.StaticClass("Engine.Convert")
      .Static<&ToBoolean>("ToBoolean")
      .Static<[](const Value& value) { return Narrow<int32_t>(ToInt64(value)); }>("ToInt32")
      .Static<&ToInt64>("ToInt64")
      .Static<&ToDouble>("ToDouble")
      .Static<[](const Value& value) { return value.ToString(); }>("ToString")
      .Static<&Text::ToBase64>("ToBase64String")
      .Static<&Text::FromBase64>("FromBase64String");
}

}  // namespace

// The Describe functions are local to this file, so a new one takes effect only once it is called
// from here.
void RegisterLibraryTypes(TypeRegistry& types) {
  DescribeCharacters(types);
  DescribeFiles(types);
  DescribeConversions(types);
  types.StaticClass("Engine.Guid").Static<&NewGuid>("NewGuid");
}

}  // namespace Engine
