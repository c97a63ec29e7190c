/*
 * Keeps the registry of groups, runs the chosen ones and prints a table row for each measure.
 * Groups register themselves through AddGroup during static initialisation, and RunGroups later
 * calls them with a Group that counts missed goals. Timings by loop are first calibrated by Turn,
 * then go through CompareTimes like the rest. Each kind of measure ends in Report, the one place
 * where a row is printed and a miss is counted.
 */
#include "bench/bench.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <limits>
#include <map>

#include "platform/base/device.h"
#include "platform/base/errors.h"
#include "platform/base/format.h"
#include "platform/base/regex.h"
#include "tests/support/allocation_counter.h"
#include "tests/support/temp_dir.h"

namespace Bench {
namespace {

using namespace Engine;

// Turns are short, so that some of them escape the scheduler even on a busy machine.
constexpr double kTurnSeconds = 0.002;
// The time to spend on one comparison, shared by both sides.
constexpr double kMeasureSeconds = 0.6;
// Slow work still gets this many rounds: turns of 0.25 s on each side would allow only one round
// within the budget, which CompareLoops raises to 7.
constexpr int kLeastRounds = 7;

// A local static, since AddGroup is called from static initialisers in other files, whose order is
// not fixed. The keys are views, so a name must outlive the registry, as the literals from
// LUMO_BENCH do. Groups run in order of name, and two of the same name are both kept.
std::multimap<std::string_view, void (*)(Group&)>& Groups() {
  static std::multimap<std::string_view, void (*)(Group&)> groups;
  return groups;
}

template <class... Cells>
void PrintRow(const Cells&... cells) {
  std::puts(Format("{0,-68} {1,12} {2,12} {3,7} {4,9}  {5}", cells...).c_str());
  std::fflush(stdout);
}

std::string Duration(double seconds) {
  if (seconds < 1e-6) return Format("{0:F1} ns", seconds * 1e9);
  if (seconds < 1e-3) return Format("{0:F2} us", seconds * 1e6);
  return Format("{0:F2} ms", seconds * 1e3);
}

// A function that times one turn of the loop and gives the seconds for one operation.
std::function<double()> Turn(const std::function<void(int64_t)>& loop, int64_t operations, double& turn_seconds) {
  // An untimed call first, so that one-off costs do not disturb the calibration.
  loop(1);
  // Doubles the count until a turn lasts at least kTurnSeconds: work of 0.3 ms takes 0.3, 0.6, 1.2
  // and then 2.4 ms, and stops at 8. The returned function copies the count and the loop, so it
  // can outlive this call.
  int64_t times = 1;
  while ((turn_seconds = Seconds([&] { loop(times); })) < kTurnSeconds) times *= 2;
  return [=] { return Seconds([&] { loop(times); }) / static_cast<double>(times * operations); };
}

}  // namespace

double Seconds(const Action& action) {
  const auto start = std::chrono::steady_clock::now();
  action();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

void Group::CompareLoops(std::string_view name, double goal, const Loop& ours, const Loop& floor, int64_t operations) {
  double our_seconds = 0;
  double floor_seconds = 0;
  const auto our_turn = Turn(ours, operations, our_seconds);
  const auto floor_turn = Turn(floor, operations, floor_seconds);
  // Both turns last at least 2 ms, so the divisor is never zero and there are at most 150 rounds.
  const int rounds = static_cast<int>(kMeasureSeconds / (our_seconds + floor_seconds));
  CompareTimes(name, goal, our_turn, floor_turn, std::max(rounds, kLeastRounds));
}

void Group::CompareTimes(std::string_view name, double goal, const std::function<double()>& ours,
                         const std::function<double()>& floor, int rounds) {
  double our_best = std::numeric_limits<double>::infinity();
  double floor_best = our_best;
  for (int round = 0; round < rounds; ++round) {
    // Ours and the floor alternate within a round, so a slow spell of the machine falls on both.
    our_best = std::min(our_best, ours());
    floor_best = std::min(floor_best, floor());
  }
  const double ratio = our_best / floor_best;
  Report(name, Duration(our_best), Duration(floor_best), ToText(ratio, "F2"), ToText(goal, "F2"), ratio <= goal);
}

void Group::CompareFigures(std::string_view name, double goal, double ours, double floor, std::string_view unit) {
  Report(name, Format("{0:0.##} {1}", ours, unit), Format("{0:0.##} {1}", floor, unit), ToText(ours / floor, "F2"),
         ToText(goal, "F2"), ours / floor <= goal);
}

void Group::Allocations(std::string_view name, int64_t most, const Action& action) {
  action();
  // Created after the first call, so that what a first use allocates is left out.
  const Testing::AllocationCounter counter;
  action();
  Count(name, most, counter.Count());
}

void Group::Count(std::string_view name, int64_t most, int64_t count) {
  // A count has no floor, so those two columns hold a dash and the goal is an absolute number.
  Report(name, ToText(count), "-", "-", ToText(most), count <= most);
}

void Group::Report(std::string_view name, std::string_view ours, std::string_view floor, std::string_view ratio,
                   std::string_view goal, bool met) {
  PrintRow(Format("{0}: {1}", name_, name), ours, floor, ratio, Format("<= {0}", goal), met ? "ok" : "MISSED");
  if (!met) ++missed_;
}

bool AddGroup(std::string_view name, void (*run)(Group&)) {
  Groups().emplace(name, run);
  return true;
}

int RunGroups(std::string_view filter) {
  // An empty filter becomes a pattern that matches any name with at least one character.
  const Regex wanted(filter.empty() ? "." : filter);
  // A copy, so that filtering leaves the registry whole.
  auto groups = Groups();
  std::erase_if(groups, [&](const auto& group) { return !wanted.IsMatch(group.first); });
  // A mistyped filter must fail here, or the run would report no missed goals without measuring
  // anything.
  if (groups.empty()) throw ArgumentError(Format("no group matches \"{0}\"", filter));
  PrintRow("measure", "ours", "floor", "ratio", "goal", "");
  int missed = 0;
  for (const auto& [name, run] : groups) {
    // Every group gets a directory of its own. Locals are destroyed in reverse order, so the
    // override ends before the directory that it points to.
    const Testing::TempDir home;
    const Device::Override device;
    device->home_directory = home.Path();
    Group group(name);
    run(group);
    missed += group.Missed();
  }
  return missed;
}

}  // namespace Bench
