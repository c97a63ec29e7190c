/*
 * Exercises the references, events and delegates that connect objects which may die before each
 * other. Counter serves as the target, and its totals show which listeners ran.
 */
#include "platform/base/event.h"

#include <gmock/gmock.h>

#include "platform/base/errors.h"
#include "tests/support/allocation_counter.h"

namespace Engine {
namespace {

using testing::ElementsAre;

struct Counter : Object {
  void Add(int amount) { total += amount; }
  void Subtract(int amount) { total -= amount; }
  int total = 0;
};

TEST(Ref, NeverNamesTheObjectThatTookItsSlot) {
  auto first = std::make_unique<Counter>();
  const Ref<Counter> ref = *first;
  first.reset();
  const Counter second;
  // The test means something only if the new object really took the old slot; the references must
  // then differ by more than the index.
  ASSERT_EQ(second.GetHandle().index, ref.GetHandle().index);
  EXPECT_FALSE(ref);
  EXPECT_THROW(ref->Add(1), NullReferenceError);
}

TEST(Event, RemovesByFunctionAndTarget) {
  Counter a, b;
  Event<int> event;
  event.Add(Bind<&Counter::Add>(&a));
  event.Add(Bind<&Counter::Add>(&b));
  event.Add(Bind<&Counter::Add>(&a));
  event.Remove(Bind<&Counter::Subtract>(&b));
  // Takes away one of the two equal entries for a, so one call each remains and both totals are 5.
  // The removal of Subtract before it matches nothing.
  event.Remove(Bind<&Counter::Add>(&a));

  // Counting starts after the listeners are added, so it covers Invoke alone.
  const Testing::AllocationCounter allocations;
  event.Invoke(5);
  EXPECT_EQ(allocations.Count(), 0);
  EXPECT_EQ(a.total, 5);
  EXPECT_EQ(b.total, 5);
}

TEST(Event, VisitsWhatWasThereWhenItBeganEvenIfAListenerDestroysIt) {
  auto event = std::make_unique<Event<>>();
  std::vector<std::string> calls;
  // The listener destroys the event that holds it and then reads its own capture. Forty characters
  // do not fit a string's inline buffer, so the name lives on the heap and would be gone if Invoke
  // did not keep the listener alive.
  event->Add([&, name = std::string(40, 'a')] {
    event->Add([&] { calls.push_back("added"); });
    event.reset();
    calls.push_back(name.substr(0, 1));
  });
  event->Add([&] { calls.push_back("b"); });
  event->Invoke();
  EXPECT_THAT(calls, ElementsAre("a", "b"));
}

TEST(Delegate, IsSilentOnceItsTargetIsGone) {
  struct Shared : std::enable_shared_from_this<Shared> {
    int Answer() const { return 42; }
  };
  auto shared = std::make_shared<Shared>();
  auto counter = std::make_unique<Counter>();
  const Delegate<int()> weak = Bind<&Shared::Answer>(shared.get());
  const Delegate<int()> guarded = Guarded(counter.get(), [] { return 7; });
  EXPECT_EQ(weak() + guarded(), 49);
  shared.reset();
  counter.reset();
  // A call whose target is gone gives the default value, here 0 + 0, whereas a delegate that was
  // never bound throws.
  EXPECT_EQ(weak() + guarded(), 0);
  EXPECT_THROW(Action<>()(), NullReferenceError);
}

}  // namespace
}  // namespace Engine
