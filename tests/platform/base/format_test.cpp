/*
 * Pins down how values become text and text becomes values: holes in format strings, number
 * patterns, strict parsing, conversions between number types and the description of nested errors.
 * Most tests are tables of inputs and exact results, so a change in rounding or notation shows up
 * as one failing row.
 */
#include "platform/base/format.h"

#include <cmath>
#include <memory>

#include <gmock/gmock.h>

#include "platform/base/checked.h"
#include "platform/base/maths.h"
#include "platform/base/numbers.h"

namespace Engine {
namespace {

enum class Fruit : uint8_t { Apple, Pear };
LUMO_ENUM_NAMES(Fruit, Apple, Pear)

TEST(Format, FillsHolesWithEveryKindOfValue) {
  // A doubled brace stands for one brace, so "{{{1}}}" is a literal brace, the hole {1} and
  // another literal brace.
  EXPECT_EQ(Format("{{{1}}} {0} {1}", true, "a"), "{a} True a");
  // A value without a name, such as 7, falls back to its number.
  EXPECT_EQ(Format("{0} {0:D} {1}", Fruit::Pear, Fruit{7}), "Pear 1 7");
  EXPECT_EQ(Format("[{0}][{1:00}][{2}]", std::optional<std::string>(), std::optional(5), std::shared_ptr<Vector2>()),
            "[][05][]");
  EXPECT_EQ(Format("{0} {0:0.#}", Vector2{1, 2.5f}), "(1.00, 2.50) (1, 2.5)");
  // Width counts characters, not bytes: the text has two characters in five bytes of UTF-8, so
  // width 4 adds two spaces, on the right if the width is negative.
  EXPECT_EQ(Format("[{0,4}][{0,-4}][{1,5:F1}]", "é中", 2.f), "[  é中][é中  ][  2.0]");
  EXPECT_EQ(Format("{0} {1} {2}", INT64_MIN, UINT64_MAX, uint8_t{65}), "-9223372036854775808 18446744073709551615 65");
}

TEST(Format, RefusesMalformedFormats) {
  // One argument is passed, so {1} already points past the end.
  for (const char* bad : {"{", "}", "{0", "{}", "{1}", "{-1}", "{a}", "{0,}", "{0,99999999}", "{0:Q}"}) {
    EXPECT_THROW(Format(bad, 1), FormatError) << bad;
  }
}

TEST(Format, PrintsFloats) {
  // Halves are rounded away from zero, judged by the shortest decimal text: 2.675f is really a
  // little less than 2.675, yet gives 2.68. A result that rounds to zero loses its minus sign, and
  // in a pattern of three sections it takes the third, so -0.01 prints "none".
  const std::tuple<float, const char*, const char*> cases[] = {
      {0.1f, "", "0.1"},
      {100, "", "100"},
      {-0.0f, "", "0"},
      {1.0f / 3, "", "0.33333334"},
      {0.0001f, "", "0.0001"},
      {0.00001f, "", "1E-05"},
      {1e10f, "", "1E+10"},
      {16777216, "", "16777216"},
      {NAN, "F1", "NaN"},
      {-INFINITY, "", "-Infinity"},
      {2.5f, "F0", "3"},
      {2.675f, "F2", "2.68"},
      {9.9996f, "F3", "10.000"},
      {-0.0004f, "F3", "0.000"},
      {0.0005f, "F3", "0.001"},
      {0.00005f, "F3", "0.000"},
      {1234.5f, "N1", "1,234.5"},
      {0.256f, "P1", "25.6 %"},
      {1234.5f, "e2", "1.23e+003"},
      {1234.5f, "G3", "1.23E+03"},
      {1.5f, "0.###", "1.5"},
      {2, "0.###", "2"},
      {0.12345f, "0.###", "0.123"},
      {0.5f, "#.##", ".5"},
      {0, "#.##", ""},
      {-1.25f, "00.0#", "-01.25"},
      {12.5f, ".00", "12.50"},
      {0.5f, "0%", "50%"},
      {1.5f, "0.0 's.'", "1.5 s."},
      {-0.01f, "+0.0;-0.0;none", "none"},
  };
  for (const auto& [value, format, text] : cases) EXPECT_EQ(ToText(value, format), text) << format;
  EXPECT_EQ(ToText(0.1 + 0.2), "0.30000000000000004");
}

TEST(Format, PrintsIntegers) {
  // Digits fill a pattern from the right, so 930 in "00:00" becomes 09:30. A second section
  // replaces the minus sign with its own marks.
  const std::tuple<int32_t, const char*, const char*> cases[] = {
      {7, "00", "07"},       {123, "00", "123"},      {-7, "D3", "-007"},           {255, "x4", "00ff"},
      {-1, "X", "FFFFFFFF"}, {1200, "F1", "1200.0"},  {1234567, "N0", "1,234,567"}, {1234567, "#,##0", "1,234,567"},
      {0, "#,##0", "0"},     {930, "00:00", "09:30"}, {3, "+0;-0", "+3"},           {-3, "+0;(0)", "(3)"},
  };
  for (const auto& [value, format, text] : cases) EXPECT_EQ(ToText(value, format), text) << format;
}

TEST(Numbers, ParsesWholeTextsOnly) {
  EXPECT_EQ(TryParse<int32_t>(" +12 "), 12);
  EXPECT_EQ(TryParse<int32_t>("-2147483648"), INT32_MIN);
  EXPECT_EQ(TryParse<float>("-.5e1"), -5.0f);
  for (const char* bad : {"", "-", "+-1", "1.0", "1 2", "0x10", "12a"})
    EXPECT_THROW(Parse<int32_t>(bad), FormatError) << bad;
  for (const char* bad : {"inf", "nan", ".", "1,5", "1e99"}) EXPECT_FALSE(TryParse<float>(bad)) << bad;
  // Well-formed numbers that do not fit raise a different error from malformed text.
  EXPECT_THROW(Parse<int32_t>("2147483648"), OverflowError);
  EXPECT_THROW(Parse<uint64_t>("-1"), OverflowError);
}

TEST(Numbers, ConversionsAreDefinedForEveryValue) {
  EXPECT_EQ(RoundHalfToEven(2.5f), 2);
  // Scaled by 100 this is 37.5, and the even neighbour is 38.
  EXPECT_EQ(RoundHalfToEven(0.375, 2), 0.38);
  EXPECT_EQ(Mathf::RoundToInt(-3.5f), -4);
  EXPECT_EQ(ToInt(-1.9f), -1);
  // A plain C++ cast is undefined for NaN and for values out of range; ToInt gives 0 for the first
  // and the nearest limit for the others. The number 0x1p63 is one more than INT64_MAX.
  EXPECT_EQ(ToInt(NAN), 0);
  EXPECT_EQ(ToInt(-1e20f), INT32_MIN);
  EXPECT_EQ(ToInt<int64_t>(0x1p63), INT64_MAX);
  EXPECT_THROW(Narrow<uint8_t>(256), OverflowError);
}

TEST(Errors, DescribeTheirTypeAndCause) {
  const std::vector<int> three(3);
  EXPECT_THROW(At(three, -1), OutOfRangeError);
  EXPECT_THROW(At(three, 3u), OutOfRangeError);
  try {
    Deref(std::optional<int>(), "the level");
    FAIL();
  } catch (const Error&) {
    // The error being handled becomes the cause of the new one. DescribeError follows that chain,
    // while ErrorMessage gives the outermost text.
    const auto outer = std::make_exception_ptr(FileNotFoundError("no save", std::current_exception()));
    EXPECT_EQ(DescribeError(outer), "FileNotFoundError: no save ---> NullReferenceError: the level is null");
    EXPECT_EQ(ErrorMessage(outer), "no save");
  }
  EXPECT_EQ(DescribeError(std::make_exception_ptr(std::runtime_error("foreign"))), "Error: foreign");
}

}  // namespace
}  // namespace Engine
