/*
 * Extracts the completion curve of each winning run from a file with one JSON object per line.
 * EnumerateWinRuns puts lines together from the pieces of the file and gives those that mention a
 * completion to a new LineReader, which walks the line once, noting the win flags and filling a
 * vector of numbers. That vector is reused from line to line, so a visitor must copy what it wants
 * to keep after its call.
 */
#include "editor/remote/ai/ai_tasks_parser.h"

#include <charconv>
#include <string>

#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "platform/base/text.h"

namespace Match3Editor {

using namespace Engine;

namespace {

// Objects and arrays are read by recursion, so this bounds the stack that one line can take. A
// line nested deeper counts as malformed.
constexpr int kMaxDepth = 64;

// Moves forward through one line. Each reading function takes one value, and is false when that is malformed.
class LineReader {
 public:
  // Keeps pointers into the line and a reference to `progress`, so both must outlive the reader.
  // The flags are never reset, so a reader serves for one line.
  LineReader(std::string_view line, std::vector<double>& progress)
      : at_(line.data()), end_(line.data() + line.size()), progress_(progress) {}

  // Decides only after the whole object is read, so the flags and the curve may come in either
  // order. When it is false, `progress` may hold part of a curve or an older one and must not be
  // used.
  bool IsWinningRun() {
    const auto member = [&](std::string_view key) { return key == "result" && Peek() == '{' ? Result() : Skip(); };
    return Object(member) && won_ && has_progress_;
  }

 private:
  bool Result() {
    return Object([&](std::string_view key) {
      if (key == "is_win" || key == "is_win_1" || key == "is_win_2") return WinFlag();
      return key == "message" && Peek() == '{' ? Message() : Skip();
    });
  }

  bool Message() {
    return Object([&](std::string_view key) { return key == "completion" && Peek() == '[' ? Completion() : Skip(); });
  }

  bool Completion() {
    // The vector may still hold an earlier line's numbers, or those of an earlier "completion" in
    // this one, of which the last counts.
    progress_.clear();
    has_progress_ = true;
    // Elements that are not numbers are passed over: [0.2, null, 1] gives 0.2 and 1. An empty
    // array still counts as a curve.
    return Array([&] { return AtNumber() ? Number(progress_.emplace_back()) : Skip(); });
  }

  bool WinFlag() {
    double number = 0;
    std::string_view text;
    // Skip hands back no value, so a bare true is noted here before it is stepped over.
    if (Peek() == 't') text = "true";
    const bool sound = AtNumber() ? Number(number) : Peek() == '"' ? String(text) : Skip();
    // One flag is enough, and a later false does not undo an earlier true.
    won_ = won_ || number != 0 || TryParseBool(text).value_or(false);
    return sound;
  }

  bool Skip() {
    std::string_view text;
    switch (Peek()) {
      case '{': return Object([&](std::string_view) { return Skip(); });
      case '[': return Array([&] { return Skip(); });
      case '"': return String(text);
      case 't': return Word("true");
      case 'f': return Word("false");
      case 'n': return Word("null");
      default: return SkipNumber();
    }
  }

  template <class Member>
  bool Object(Member member) {
    return Sequence('{', '}', [&] {
      std::string_view key;
      return String(key) && Take(':') && member(key);
    });
  }

  template <class Element>
  bool Array(Element element) {
    return Sequence('[', ']', element);
  }

  // After a comma another element must follow, so [1,] is refused. The depth is not restored on
  // failure, because a false ends the reading of the whole line.
  template <class Element>
  bool Sequence(char open, char close, Element element) {
    if (!Take(open) || ++depth_ > kMaxDepth) return false;
    if (Peek() != close) {
      do {
        if (!element()) return false;
      } while (Take(','));
    }
    --depth_;
    return Take(close);
  }

  // With its escapes as they stand.
  bool String(std::string_view& text) {
    if (!Take('"')) return false;
    for (const char* const begin = at_; at_ != end_; ++at_) {
      if (*at_ == '"') {
        text = {begin, at_++};
        return true;
      }
      // Steps over the character after a backslash, so that an escaped quote does not end the
      // text.
      if (*at_ == '\\' && ++at_ == end_) break;
    }
    return false;
  }

  bool AtNumber() { return Text::IsDigit(Peek()) || Peek() == '-'; }

  // from_chars does not skip blanks, so AtNumber has to come first: its Peek moves past them. A
  // number too large for a double, such as 1e999, makes the line malformed.
  bool Number(double& number) {
    const auto [next, error] = std::from_chars(at_, end_, number);
    at_ = next;
    return error == std::errc();
  }

  bool SkipNumber() {
    const auto is_part = [](char c) {
      // Setting the bit of the space, 0x20, turns 'E' (0x45) into 'e' (0x65), so one comparison
      // covers both.
      return Text::IsDigit(c) || c == '.' || c == '-' || c == '+' || (c | ' ') == 'e';
    };
    if (!AtNumber()) return false;
    while (at_ != end_ && is_part(*at_)) ++at_;
    return true;
  }

  bool Word(std::string_view word) {
    if (!std::string_view(at_, end_).starts_with(word)) return false;
    at_ += word.size();
    return true;
  }

  // The next character that is not blank; zero at the line's end.
  char Peek() {
    while (at_ != end_ && (*at_ == ' ' || *at_ == '\t' || *at_ == '\r')) ++at_;
    return at_ != end_ ? *at_ : '\0';
  }

  bool Take(char wanted) {
    if (Peek() != wanted) return false;
    ++at_;
    return true;
  }

  const char* at_;
  const char* const end_;
  std::vector<double>& progress_;
  int depth_ = 0;
  bool won_ = false;
  bool has_progress_ = false;
};

}  // namespace

void AiTasksParser::EnumerateWinRuns(std::string_view file_path,
                                     const std::function<void(std::span<const double>)>& visit) {
  if (!Files::Exists(file_path)) return;
  std::vector<double> progress;
  std::string line;
  const auto end_line = [&] {
    // A quick search spares the parsing of lines without a curve. It misses none, because the
    // reader compares keys with their escapes as they stand.
    if (Text::Contains(line, "\"completion\"") &&
        LineReader(Text::WithoutByteOrderMark(line), progress).IsWinningRun()) {
      visit(progress);
    }
    line.clear();
  };
  Files::ReadInPieces(file_path, [&](std::string_view piece) {
    // A piece may end in the middle of a line, whose start then waits in `line`: "ab\ncd" followed
    // by "ef\n" gives "ab" and "cdef".
    for (size_t end; (end = piece.find('\n')) != std::string_view::npos; piece.remove_prefix(end + 1)) {
      line += piece.substr(0, end);
      end_line();
    }
    line += piece;
  });
  // The last line may have no line break. After a final break `line` is empty, and nothing is
  // visited.
  end_line();
}

// Expects the line without a byte order mark, which only EnumerateWinRuns removes.
std::optional<std::vector<double>> AiTasksParser::ExtractWinProgress(std::string_view json_line) {
  std::vector<double> progress;
  if (!LineReader(json_line, progress).IsWinningRun()) return std::nullopt;
  return progress;
}

}  // namespace Match3Editor
