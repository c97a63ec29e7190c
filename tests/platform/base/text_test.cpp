/*
 * Covers the text helpers and what is built on UTF-8 text: encodings, digests, regular expressions
 * and JSON. Much of it concerns bad or hostile-looking input, where the expected outcome is either
 * a replacement character or a particular error type. Positions differ by API, since Text counts
 * code points while a Regex match reports bytes.
 */
#include "platform/base/text.h"

#include <gmock/gmock.h>

#include "platform/base/digest.h"
#include "platform/base/errors.h"
#include "platform/base/json.h"
#include "platform/base/regex.h"

namespace Engine {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::ThrowsMessage;

TEST(Text, CountsAndCutsCharacters) {
  // The characters take 1, 2, 3 and 4 bytes in UTF-8, and the last one needs a surrogate pair in
  // UTF-16, so counting bytes or UTF-16 units would not give 4.
  const std::string text = "aé中😀";
  EXPECT_EQ(Text::Length(text), 4u);
  EXPECT_EQ(Text::Substring(text, 1, 2), "é中");
  EXPECT_EQ(Text::Left(text, 99), text);
  EXPECT_EQ(Text::ToUtf16(text), u"aé中😀");
  EXPECT_EQ(Text::FromUtf16(u"aé中😀"), text);
  // A high surrogate with no partner becomes U+FFFD, and the unit after it is kept.
  EXPECT_EQ(Text::FromUtf16(std::u16string{0xD83D, 'a'}), "\uFFFDa");
}

TEST(Text, ReplacesEachBadByte) {
  // Cut short, overlong, a surrogate, and beyond the last code point.
  for (const std::string bad : {"\xE4\xB8", "\xC0\xAF", "\xED\xA0\x80", "\xF4\x90\x80\x80"}) {
    EXPECT_FALSE(Text::IsValidUtf8(bad));
    // One U+FFFD stands for each byte, not for each broken sequence: the two bytes of the first
    // case give two.
    EXPECT_EQ(Text::Decode(Text::Sanitise("a" + bad)), U"a" + std::u32string(bad.size(), 0xFFFD));
  }
}

TEST(Text, SplitsJoinsAndTrims) {
  EXPECT_THAT(Text::Split("a,,b,", ","), ElementsAre("a", "", "b", ""));
  EXPECT_THAT(Text::SplitAny(";a,;b", ",;", Text::Empties::Drop), ElementsAre("a", "b"));
  // A \r\n pair is one break, a lone \r is also a break, and the final newline adds no empty line.
  EXPECT_THAT(Text::Lines("a\r\n\nb\rc\n"), ElementsAre("a", "", "b", "c"));
  EXPECT_EQ(Text::Join(", ", std::vector{1.5f, 2.0f}), "1.5, 2");
  EXPECT_EQ(Text::Trim("\u3000 a b\u00A0\n"), "a b");
  EXPECT_EQ(Text::Trim("///", "/"), "");
  // The inserted text is not searched again, or this would never end.
  EXPECT_EQ(Text::Replace("aaa", "a", "aa"), "aaaaaa");
}

TEST(Text, ComparesBeyondAscii) {
  EXPECT_TRUE(Text::EqualsIgnoreCase("ÉCOLE", "école"));
  EXPECT_LT(Text::CompareIgnoreCase("ab", "ABC"), 0);
  // Compares by language order: by bytes, é (0xC3...) would come after F (0x46).
  EXPECT_LT(Text::Collate("é", "F"), 0);
}

TEST(Text, EncodesBytes) {
  for (const auto& [bytes, base64] : {std::pair("", ""), {"f", "Zg=="}, {"fo", "Zm8="}, {"foobar", "Zm9vYmFy"}}) {
    EXPECT_EQ(Text::ToBase64(bytes), base64);
    EXPECT_EQ(Text::FromBase64(base64), bytes);
  }
  // In turn: a missing pad, too much padding, data after the padding, and a character of the
  // URL-safe alphabet.
  for (const char* bad : {"Zg=", "Z===", "Zg==Zg==", "Zm-v"}) EXPECT_THROW(Text::FromBase64(bad), FormatError) << bad;
  // The literal is split because \xFFA would be read as one hex escape.
  EXPECT_EQ(Text::FromHex("fF41"),
            "\xFF"
            "A");
  for (const char* bad : {"f", "-1", "0g"}) EXPECT_THROW(Text::FromHex(bad), FormatError) << bad;
  EXPECT_EQ(Text::PercentEncode("a b/é&", "/"), "a%20b/%C3%A9%26");
  // Decoding is lenient: a plus stays a plus, and escapes that are malformed or cut short pass
  // through as they are.
  EXPECT_EQ(Text::PercentDecode("%c3%A9+%zz%4"), "é+%zz%4");
}

TEST(Digest, MatchesPublishedVectors) {
  EXPECT_EQ(Text::ToHex(Md5("abc")), "900150983cd24fb0d6963f7d28e17f72");
  EXPECT_EQ(Text::ToHex(HmacSha256("Jefe", "what do ya want for nothing?")),
            "5bdcc146bf60754e6a042426089575c75a003f089d2739839dec58b964ec3843");
  Sha256Stream stream;
  stream.Add("a");
  stream.Add("bc");
  EXPECT_EQ(Text::ToHex(stream.Finish()), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
  // Finish also resets the stream, so a second call gives the digest of no input.
  EXPECT_EQ(stream.Finish(), Sha256({}));
  EXPECT_TRUE(Regex("[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}").MatchWhole(NewGuid()));
}

TEST(Regex, MatchesReplacesAndSplitsUtf8) {
  const Regex pair(R"((\w+)=(\d+)?)");
  const auto matches = pair.Matches("é=1 中=");
  ASSERT_EQ(matches.size(), 2u);
  // A group that took no part is nullopt, which tells it apart from one that matched empty text.
  EXPECT_THAT(matches[1].groups, ElementsAre("中=", "中", std::nullopt));
  // A byte offset: é takes two bytes, then come =, 1 and a space.
  EXPECT_EQ(matches[1].begin, 5u);
  EXPECT_EQ(pair.Replace("é=1;", "$2$$$1"), "1$é;");
  EXPECT_THAT(Regex(", *").Split("a,  b,"), ElementsAre("a", "b", ""));
  EXPECT_TRUE(Regex(Regex::Escape("a.[b]+ \\")).MatchWhole("a.[b]+ \\"));
  EXPECT_TRUE(Regex("^$").IsMatch({}));
  EXPECT_THROW(Regex("("), ArgumentError);
  // The nested repeats can divide the letters in exponentially many ways and no b ever follows, so
  // the match has to be given up.
  EXPECT_THROW(Regex("(a+)+b").IsMatch(std::string(64, 'a')), TimeoutError);
}

TEST(Json, RefusesBadDocumentsWithoutQuotingThem) {
  EXPECT_THAT([] { ParseJson("{\n\"key\": \"hunter2", "a.json"); },
              ThrowsMessage<FormatError>(AllOf(HasSubstr("a.json"), HasSubstr("line 2"), Not(HasSubstr("hunter2")))));
  const std::string deep = std::string(100'000, '[') + std::string(100'000, ']');
  EXPECT_FALSE(TryParseJson(deep));
  // The quote inside the comment must not count as the start of a string, which would hide the
  // brackets from a depth check.
  EXPECT_FALSE(TryParseJson("/* \" */" + deep));
  // Here the brackets are text, since an escaped quote does not end the string, and so they are
  // not nesting.
  EXPECT_TRUE(TryParseJson("\"\\\"" + deep + "\""));
}

TEST(Json, AMemberKeepsItsPlaceUntilItIsErased) {
  // A repeated key takes its last value but stays in its first place.
  Json document = ParseJson(R"({"c": 1, "b": 2, "a": 3, "c": 4})");
  document["b"] = 5;
  EXPECT_EQ(DumpJson(document), R"({"c":4,"b":5,"a":3})");
  document.erase("c");
  document.erase("a");
  EXPECT_EQ(DumpJson(document), R"({"b":5})");
  document.update({{"c", 6}, {"b", 7}});
  EXPECT_EQ(document, ParseJson(R"({"b": 7, "c": 6})"));
}

TEST(Json, KeepsOrderAndChecksMembers) {
  Json document = ParseJson(R"({"z": 4294967296, "a": null})");
  EXPECT_EQ(RequiredMember<int64_t>(document, "z"), 4294967296);
  // Optional excuses a missing member, not a wrong one: 4294967296 is 2^32 and must not be cut
  // down to an int32_t.
  EXPECT_THROW(OptionalMember<int32_t>(document, "z"), FormatError);
  EXPECT_THAT([&] { OptionalMember<std::string>(document, "z"); },
              ThrowsMessage<FormatError>(HasSubstr("\"z\" must be a string, and cannot be this number")));
  EXPECT_THROW(RequiredMember<bool>(document, "a"), FormatError);
  document["a"] = {"\xFF", JsonFloat(0.1f)};
  // The invalid byte is written as U+FFFD, and the float as its short form 0.1 instead of the
  // longer digits of its double value.
  EXPECT_EQ(DumpJson(document), "{\"z\":4294967296,\"a\":[\"\uFFFD\",0.1]}");
}

}  // namespace
}  // namespace Engine
