// The speed goals. A goal is a ratio to a floor, the plainest code that does the same work, measured in the same run,
// so that it means the same on any machine. Each *_bench.cpp holds groups of measures:
//
//   LUMO_BENCH(maps, bench) {
//     const auto rows = MakeRows();
//     bench.Compare("find a row", 1.5, [&] { Bench::Keep(rows.at(7)); }, [&] { Bench::Keep(plain.at(7)); });
//     bench.Allocations("find a row: allocations", 0, [&] { Bench::Keep(rows.at(7)); });
//   }
//
// A group runs with a temporary home directory, and only when --filter matches its name.
#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

#include <benchmark/benchmark.h>

namespace Bench {

// Stops the optimiser from dropping the work that made a value.
template <class T>
void Keep(const T& value) {
  benchmark::DoNotOptimize(value);
}

using Action = std::function<void()>;

// Each measure runs at once and prints its line.
class Group {
 public:
  explicit Group(std::string_view name) : name_(name) {}

  // Ours may take at most `goal` times as long as the floor. The two run by turns and each keeps its best time, as
  // other work on the machine only ever adds. When one call does the work `operations` times, figures are for one.
  template <class Ours, class Floor>
  void Compare(std::string_view name, double goal, Ours&& ours, Floor&& floor, int64_t operations = 1) {
    CompareLoops(name, goal, Looped(ours), Looped(floor), operations);
  }

  // The same for work that must be set up anew each time: each function returns the seconds that count (see Seconds).
  void CompareTimes(std::string_view name, double goal, const std::function<double()>& ours,
                    const std::function<double()>& floor, int rounds = 7);
  // Figures of any other kind, such as bytes of memory.
  void CompareFigures(std::string_view name, double goal, double ours, double floor, std::string_view unit);

  // A call of `action`, once warm, may allocate at most this often.
  void Allocations(std::string_view name, int64_t most, const Action& action);
  // Any other count, such as draw calls.
  void Count(std::string_view name, int64_t most, int64_t count);

  int Missed() const { return missed_; }

 private:
  using Loop = std::function<void(int64_t times)>;

  // The loop is compiled round the work, so that no indirect call is timed with it.
  template <class Work>
  static Loop Looped(Work& work) {
    return [&work](int64_t times) {
      for (; times > 0; --times) {
        work();
        benchmark::ClobberMemory();
      }
    };
  }

  void CompareLoops(std::string_view name, double goal, const Loop& ours, const Loop& floor, int64_t operations);
  void Report(std::string_view name, std::string_view ours, std::string_view floor, std::string_view ratio,
              std::string_view goal, bool met);

  std::string_view name_;
  int missed_ = 0;
};

// How long one call takes.
double Seconds(const Action& action);

bool AddGroup(std::string_view name, void (*run)(Group&));
// Runs the groups whose names match the regular expression, and returns how many goals were missed.
int RunGroups(std::string_view filter);

}  // namespace Bench

#define LUMO_BENCH(name, group)                                                             \
  static void Bench_##name(::Bench::Group&);                                                \
  [[maybe_unused]] static const bool added_##name = ::Bench::AddGroup(#name, Bench_##name); \
  static void Bench_##name(::Bench::Group& group)
