// The number formats of format.h. Each works on the number's decimal digits, so what is rounded is the number as it
// would be printed: 2.675f gives "2.68" although the nearest float is a little less.
#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <optional>

#include "platform/base/errors.h"
#include "platform/base/format.h"
#include "platform/base/numbers.h"
#include "platform/base/text.h"

namespace Engine {
namespace {

constexpr size_t kNone = std::string_view::npos;

// The number 0.digits times ten to the power of `point`. Zero has no digits; others have no zero at either end.
struct Decimal {
  bool negative = false;
  // 2.675 is "2675" with a point of 1, and 0.05 is "5" with a point of -1.
  std::string digits;
  int point = 0;

  int Count() const { return static_cast<int>(digits.size()); }
  char Digit(int index) const { return index >= 0 && index < Count() ? digits[static_cast<size_t>(index)] : '0'; }

  // Trims zeros at the end only, so the caller must not leave any at the front. When nothing
  // remains the sign goes too, so -0.001 rounded to two places prints as 0.00.
  void Normalise() {
    digits.erase(digits.find_last_not_of('0') + 1);
    if (digits.empty()) *this = {};
  }

  void Scale(int powers) {
    if (!digits.empty()) point += powers;
  }

  // Keeps the first `count` digits. The sign is kept apart, so rounding up means away from zero:
  // 2.675 to three digits drops a 5 and becomes 2.68. With a negative count the dropped digit
  // reads as '0' and the number becomes zero.
  void RoundToDigits(int count) {
    if (count >= Count()) return;
    const bool up = Digit(count) >= '5';
    digits.resize(static_cast<size_t>(std::max(count, 0)));
    if (up) {
      // Nines that carry would turn into closing zeros, so they are dropped. If all were nines, a
      // 1 takes their place one power higher: 9.96 to two digits goes from "99" to "1" with a
      // point of 2, which is 10.
      digits.erase(digits.find_last_not_of('9') + 1);
      if (digits.empty()) {
        digits = "0";
        ++point;
      }
      ++digits.back();
    }
    Normalise();
  }

  std::string Whole(size_t least_digits, bool grouped) const {
    std::string text;
    // `left` counts the places still to write before the point. Above the number's own places the
    // index is negative and gives a leading zero. A comma follows when a multiple of three
    // remains, as in 1,234,567.
    for (int left = std::max(point, static_cast<int>(least_digits)); left > 0; --left) {
      text += Digit(point - left);
      if (grouped && left > 1 && left % 3 == 1) text += ',';
    }
    return text;
  }

  std::string Fraction(int places) const {
    std::string text;
    for (int place = 0; place < places; ++place) text += Digit(point + place);
    return text;
  }
};

template <class Real>
Decimal ShortestDecimal(Real value) {
  std::array<char, 32> buffer;
  // Without a precision, to_chars gives the shortest digits that read back as the same Real, so a
  // float must not be widened first. 2.675f gives "2.675e+00", hence "2675" and a point of 0 + 1.
  const char* end = std::to_chars(buffer.begin(), buffer.end(), std::abs(value), std::chars_format::scientific).ptr;
  const auto [mantissa, exponent] = Text::SplitOnce({buffer.data(), end}, "e");
  Decimal number{value < 0, Text::Replace(mantissa, ".", ""), Parse<int32_t>(exponent) + 1};
  number.Normalise();
  return number;
}

struct StandardFormat {
  char letter;  // In upper case.
  bool lower_case;
  std::optional<int> precision;
};

// No result means that the format is a picture. A letter with up to two digits counts as standard
// even if no such format exists, and Standard then refuses it.
std::optional<StandardFormat> AsStandard(std::string_view format) {
  if (format.empty()) return StandardFormat{'G', false, std::nullopt};
  const char letter = Text::AsciiUpper(format[0]);
  const std::string_view digits = format.substr(1);
  if (letter < 'A' || letter > 'Z' || digits.size() > 2 || !std::ranges::all_of(digits, Text::IsDigit)) return {};
  return StandardFormat{letter, letter != format[0], TryParse<int32_t>(digits)};
}

std::string Fixed(Decimal number, int places, bool grouped) {
  number.RoundToDigits(number.point + places);
  return (number.negative ? "-" : "") + number.Whole(1, grouped) + (places > 0 ? "." : "") + number.Fraction(places);
}

std::string Scientific(Decimal number, int places, size_t exponent_digits, bool lower_case) {
  number.RoundToDigits(places + 1);
  // Taken after rounding, since a carry raises it: 9.96 with one place is 1.0E+001.
  const int exponent = number.digits.empty() ? 0 : number.point - 1;
  number.point = 1;
  return Fixed(number, places, false) + (lower_case ? 'e' : 'E') + (exponent < 0 ? '-' : '+') +
         Text::PadLeft(std::to_string(std::abs(exponent)), exponent_digits, '0');
}

std::string General(Decimal number, int precision, bool lower_case) {
  number.RoundToDigits(precision);
  // 0.0001 has a point of -3 and is printed in full; 0.00001 has -4 and becomes 1E-05.
  if (number.point > precision || number.point < -3) return Scientific(number, number.Count() - 1, 2, lower_case);
  return Fixed(number, std::max(number.Count() - number.point, 0), false);
}

// `type_digits` is how many digits the number's type shows before it turns to an exponent.
std::string Standard(Decimal number, StandardFormat format, int type_digits) {
  // By default no digit is rounded off. The float 16777216 has eight digits and prints in full,
  // while 1e7f has one, and its point of 8 exceeds 7, so it prints as 1E+07.
  const int all_digits = std::max(number.Count(), type_digits);
  switch (format.letter) {
    case 'E': return Scientific(number, format.precision.value_or(6), 3, format.lower_case);
    case 'F': return Fixed(number, format.precision.value_or(2), false);
    case 'G': return General(number, format.precision > 0 ? *format.precision : all_digits, format.lower_case);
    case 'N': return Fixed(number, format.precision.value_or(2), true);
    case 'P': number.Scale(2); return Fixed(number, format.precision.value_or(2), true) + " %";
    case 'R': return General(number, all_digits, false);
    default: throw FormatError(Format("the format \"{0}\" does not suit this number", format.letter));
  }
}

// One section of a picture format, such as "#,##0.0# s".
class Picture {
 public:
  // Each place and the first point open a new literal, and other text joins the last one.
  // "#,##0.0# s" has six places and a point, so it yields eight literals, the last being " s".
  explicit Picture(std::string_view text) {
    for (size_t i = 0; i < text.size(); ++i) {
      const char symbol = text[i];
      if (symbol == '0' || symbol == '#') {
        AddPlace(symbol == '0');
      } else if (symbol == '.') {
        if (!has_point_) literals_.emplace_back();
        has_point_ = true;
      } else if (symbol == ',') {
        // A comma is not printed; it turns on grouping if a whole place comes before it.
        grouped_ |= !has_point_ && whole_places_ > 0;
      } else if (symbol == '\\') {
        literals_.back() += text.substr(++i, 1);
      } else if (symbol == '\'' || symbol == '"') {
        const size_t close = std::min(text.find(symbol, i + 1), text.size());
        literals_.back() += text.substr(i + 1, close - i - 1);
        i = close;
      } else {
        if (symbol == '%') scale_ += 2;
        literals_.back() += symbol;
      }
    }
  }

  Decimal Round(Decimal number) const {
    number.Scale(scale_);
    number.RoundToDigits(number.point + places_);
    return number;
  }

  // The digits of a rounded number among the picture's literals, with no sign.
  std::string Fill(const Decimal& number) const {
    auto literal = literals_.begin();
    std::string text = *literal++;
    const std::string whole = number.Whole(least_whole_, grouped_);
    // The first place takes all the digits that have no place of their own.
    size_t used = 0;
    // `after` is how many whole places follow this one. "000-0000" with 12345678 holds back six
    // digits at first, so the first place writes "12" and the result is 1234-5678.
    for (size_t after = whole_places_; after-- > 0; text += *literal++) {
      // Held-back digits bring their commas: four of them take five characters, as in "4,567".
      const size_t held_back = grouped_ && after > 0 ? after + (after - 1) / 3 : after;
      for (; used + held_back < whole.size(); ++used) text += whole[used];
    }
    if (!has_point_) return text;
    const std::string fraction = number.Fraction(std::max(least_places_, number.Count() - number.point));
    // Whole digits are left over when the picture has no whole place: 12.5 in ".00" gives 12.50.
    // The point is dropped with an empty fraction, so 3 in "0.##" gives 3.
    text += whole.substr(used) + (fraction.empty() ? "" : ".") + *literal++;
    for (size_t place = 0; literal != literals_.end(); ++place, text += *literal++) {
      if (place < fraction.size()) text += fraction[place];
    }
    return text;
  }

 private:
  void AddPlace(bool required) {
    literals_.emplace_back();
    if (has_point_) {
      ++places_;
      if (required) least_places_ = places_;
    } else {
      ++whole_places_;
      // Once a '0' is seen, each later '#' before the point counts as required too.
      if (required || least_whole_ > 0) ++least_whole_;
    }
  }

  std::vector<std::string> literals_{1};  // The opening text, then what follows each place and the point.
  size_t whole_places_ = 0;
  size_t least_whole_ = 0;
  int places_ = 0;
  int least_places_ = 0;
  int scale_ = 0;
  bool has_point_ = false;
  bool grouped_ = false;
};

// A picture has up to three sections: for positive numbers, negative ones and zero.
std::string Pictured(const Decimal& number, std::string_view format) {
  if (format.find(';') == kNone) {
    const Picture picture(format);
    const Decimal rounded = picture.Round(number);
    return (rounded.negative ? "-" : "") + picture.Fill(rounded);
  }
  std::vector<std::string> sections = Text::Split(format, ";");
  sections.resize(3);
  if (sections[1].empty()) sections[1] = "-" + sections[0];
  if (sections[2].empty()) sections[2] = sections[0];
  const Picture picture(sections[number.negative ? 1 : 0]);
  const Decimal rounded = picture.Round(number);
  // Chosen after rounding, so 0.001 in "+0;-0;0" takes the zero section and prints 0, not +0.
  return rounded.digits.empty() ? Picture(sections[2]).Fill(rounded) : picture.Fill(rounded);
}

template <class Real>
std::string RealText(Real value, std::string_view format, int type_digits) {
  if (std::isnan(value)) return "NaN";
  if (std::isinf(value)) return value < 0 ? "-Infinity" : "Infinity";
  const Decimal number = ShortestDecimal(value);
  const auto standard = AsStandard(format);
  return standard ? Standard(number, *standard, type_digits) : Pictured(number, format);
}

std::string HexText(uint64_t bits, size_t size, StandardFormat format) {
  // Bits arrive sign-extended to 64, so an int8_t of -1 is cut back to FF. For an eight-byte type
  // the shift by 64 would be undefined, hence the test.
  if (size < sizeof bits) bits &= (uint64_t{1} << size * 8) - 1;
  std::array<char, 16> buffer;
  const std::string digits(buffer.begin(), std::to_chars(buffer.begin(), buffer.end(), bits, 16).ptr);
  return Text::PadLeft(format.lower_case ? digits : Text::ToUpper(digits),
                       static_cast<size_t>(format.precision.value_or(0)), '0');
}

}  // namespace

void FormatArgument::AppendInteger(std::string& out, uint64_t bits, bool is_signed, size_t size,
                                   std::string_view format) {
  const bool negative = is_signed && static_cast<int64_t>(bits) < 0;
  // Unsigned negation gives the right magnitude for the lowest int64_t too.
  const std::string digits = std::to_string(negative ? 0 - bits : bits);
  const auto standard = AsStandard(format);
  if (format.empty() || (standard && standard->letter == 'D')) {
    if (negative) out += '-';
    out += Text::PadLeft(digits, static_cast<size_t>(standard->precision.value_or(0)), '0');
  } else if (standard && standard->letter == 'X') {
    out += HexText(bits, size, *standard);
  } else {
    Decimal number{negative, digits, static_cast<int>(digits.size())};
    number.Normalise();
    // No 64-bit integer has more than 20 digits, so G without a precision does not turn one to an
    // exponent.
    out += standard ? Standard(number, *standard, 20) : Pictured(number, format);
  }
}

void FormatArgument::AppendReal(std::string& out, float value, std::string_view format) {
  out += RealText(value, format, 7);
}

void FormatArgument::AppendReal(std::string& out, double value, std::string_view format) {
  out += RealText(value, format, 15);
}

}  // namespace Engine
