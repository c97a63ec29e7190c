/*
 * Builds a report by running one row function, picked from a table, over the local levels.
 * WriteLevelReport finds the rule by the enum's value, settles the element and the path, and keeps
 * the waiting overlay up while WriteRows loads the levels one by one. Each row function returns
 * the text that follows the level's id, or nothing to leave the level out. The text gathers in
 * memory and goes to disk in a single write at the end.
 */
#include "editor/remote/levels/level_reports.h"

#include <algorithm>

#include "editor/model/le_path_utility.h"
#include "editor/model/state/level_data_proxy.h"
#include "editor/model/tables/tables.h"
#include "editor/remote/csv.h"
#include "editor/remote/feedback.h"
#include "platform/base/files.h"
#include "platform/base/log.h"
#include "platform/base/paths.h"
#include "platform/base/text.h"
#include "platform/scene/waits.h"

namespace Match3Editor {

using namespace Engine;

namespace {

// Levels without a row count too, so a report that selects few still gives way to the next frame.
constexpr size_t kLevelsPerFrame = 200;

using Ids = std::vector<int32_t>;
// What follows the level's id; nothing for a level that is not selected.
using Row = std::optional<std::string>;

std::string RequireName(int32_t id) { return Deref(Tables::GetItem(id), Format("the row of element {0}", id)).Comment; }

// Looks the row up first, so an element missing from the tables gives a blank name and does not
// cost the level its row.
std::string NameOrEmpty(int32_t id) { return Tables::GetItem(id) ? RequireName(id) : ""; }

std::string ShortForm(int32_t id) { return Format("({0})[{1}]", id, RequireName(id)); }

// Element 18 named X gives "[(18)X]", and without a table row "[(18)]".
std::string BracketForm(int32_t id) { return Format("[({0}){1}]", id, NameOrEmpty(id)); }

// The target {101, 5} named X gives "[(101)X*5]".
std::string TargetForm(const IntArray& target) {
  return Format("[({0}){1}*{2}]", At(target, 0), NameOrEmpty(At(target, 0)), At(target, 1));
}

template <class Items, class Form>
std::string Listed(const Items& items, Form form) {
  std::vector<std::string> forms;
  for (const auto& item : items) forms.push_back(form(item));
  return Text::Join("+", forms);
}

// Needs the ids in ascending order; in an unsorted list the binary search could miss one that is
// there.
bool Has(const Ids& ids, int32_t id) { return std::ranges::binary_search(ids, id); }

// A selected level without ids still gets a row, with an empty list; only nullopt leaves it out.
Row ListIf(bool selected, const Ids& ids) { return selected ? Row(Listed(ids, ShortForm)) : std::nullopt; }

// The tab between the moves and the names matches the separator in this report's rule, so the line
// has three columns.
Row Elements(const LevelMeta& level, int32_t) {
  return Format("{0}\t{1}", level.config->move, Listed(level.GetElementIds(), RequireName));
}

// The quotes keep a comma inside a name from starting a new column.
Row All(const LevelMeta& level, int32_t) {
  return Format(R"({0},"{1}","{2}","{3}")", level.config->move, Listed(level.GetElementIds(), BracketForm),
                Listed(level.config->targets, TargetForm), Listed(level.GetSpawnIds(), BracketForm));
}

// Lists only the targets for this element, each with its amount, or 0 where none is given. For
// 101, the targets {101, 5}, {3, 2} and {101} give "[(101)X*5]+[(101)X*0]".
Row TargetHas(const LevelMeta& level, int32_t item) {
  PairList found;
  for (const IntArray& target : level.config->targets) {
    if (!target.empty() && target[0] == item) found.push_back({item, target.size() > 1 ? target[1] : 0});
  }
  return found.empty() ? std::nullopt : Row('"' + Listed(found, TargetForm) + '"');
}

// Lists what the level spawns instead; a level that spawns nothing is selected too.
Row SpawnLacks(const LevelMeta& level, int32_t item) {
  return ListIf(!Has(level.GetSpawnIds(), item), level.GetSpawnIds());
}

Row SpawnHas(const LevelMeta& level, int32_t item) {
  return ListIf(Has(level.GetSpawnIds(), item), level.GetSpawnIds());
}

Row BoardHas(const LevelMeta& level, int32_t item) {
  return ListIf(Has(level.GetElementIds(), item), level.GetElementIds());
}

// The row lists the spawn elements even when only the board has the element.
Row EitherHas(const LevelMeta& level, int32_t item) {
  return ListIf(Has(level.GetElementIds(), item) || Has(level.GetSpawnIds(), item), level.GetSpawnIds());
}

// Elements and All ignore the item, but their rules still set 0, since WriteLevelReport turns down
// a report without one.
struct ReportRule {
  std::string_view file;  // "{0}" is the element.
  Row (*row)(const LevelMeta& level, int32_t item);
  std::optional<int32_t> item;  // None when the manager chooses it.
  std::string_view title;       // For the toast; the report's name when empty.
  std::string_view header;      // Written just before the first row.
  char separator = ',';
};

// In the order of LevelReport.
constexpr ReportRule kRules[] = {
    {.file = "elements.csv", .row = Elements, .item = 0, .separator = '\t'},
    {"log_all.csv", All, 0, "Log all", "LevelName,步数,元素,目标元素,出生元素\n"},
    {"log_level_no2.csv", SpawnLacks, 2},
    {"log_has_light.csv", SpawnHas, 18},
    {"log_target_has_101.csv", TargetHas, 101, "Log target 101", "LevelName,目标元素\n"},
    {"log_has_ColorPot2.csv", EitherHas, 47},
    {"log_Spawn_has_{0}.csv", SpawnHas},
    {"log_board_has_{0}.csv", BoardHas},
    {"log_Level_has_{0}.csv", EitherHas},
};

// Takes the rule by value because it empties the header after use, which must not touch the shared
// table.
Task<> WriteRows(ReportRule rule, int32_t item, std::string path) {
  // A copy, so sorting leaves the proxy's list alone, and a change to that list between frames
  // cannot upset the loop.
  Ids ids = LevelDataProxy::Get()->LocalLevelIds();
  std::ranges::sort(ids);
  std::string text(kCsvStart);
  for (size_t done = 0; const int32_t id : ids) {
    Row row;
    // Caught for each level, so that one unreadable file costs one line and not the report.
    try {
      const LevelPtr level = LevelMeta::DeserializeFlatbuffersFile(LEPathUtility::GetBinaryLevelPath(id), false);
      row = rule.row(Deref(level, "the level"), item);
      // The exchange yields the header once and an empty text from then on; a report that selects
      // no level has no header.
      if (row) text += std::exchange(rule.header, {});
    } catch (const Error& error) {
      row = error.Message();
    }
    if (row) text += Format("{0}{1}{2}\n", id, rule.separator, row);
    if (++done % kLevelsPerFrame == 0) co_await NextFrame();
  }
  Files::Write(path, text);
}

}  // namespace

Task<> WriteLevelReport(LevelReport report, std::optional<int32_t> item_id) {
  const ReportRule& rule = At(kRules, static_cast<size_t>(report));
  // An element fixed by the rule outweighs the caller's: the report on 18 stays on 18 whatever is
  // passed.
  const std::optional<int32_t> item = rule.item ? rule.item : item_id;
  if (!item) co_return ErrorToast("Please input item id");
  const std::string name = EnumName(report);
  // With item 47, "log_board_has_{0}.csv" becomes "log_board_has_47.csv"; the fixed names have no
  // placeholder to fill.
  const std::string path = Paths::Combine(LEPathUtility::GetEditorRootPath(), Format(rule.file, item));
  if (LEPathUtility::ChooseSaveFilePath(name, path).empty()) co_return;

  const WaitingHold hold;
  // WriteRows handles the errors of single levels itself, so what arrives here concerns the whole
  // report, such as a failed write.
  try {
    co_await WriteRows(rule, *item, path);
    Toast(Format("{0} done. \n{1}", rule.title.empty() ? name : rule.title, path));
    Log::Info(Format("tools/> {0} done", name));
  } catch (const Error& error) {
    Log::Exception(std::current_exception());
    ErrorToast(error.Message());
  }
}

}  // namespace Match3Editor
