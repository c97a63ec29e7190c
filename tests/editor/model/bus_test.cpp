/*
 * Checks the editor's message bus, which passes a named notification to the mediators that want it
 * and to the command registered under that name, and also the base of asynchronous operations.
 * Handlers append to a text or to the fixture's record, so the order of delivery can be compared.
 */
#include "editor/model/bus/async_operation_base.h"
#include "tests/editor/model/model_fixture.h"

namespace Match3Editor {
namespace {

using namespace Engine;
using testing::ElementsAre;
using Bus = ModelTest;

// Runs the given handler on each "Ping", which lets a case change the bus in the middle of a
// delivery.
class Listener final : public Mediator {
 public:
  Listener(std::string name, Action<> handler) : Mediator(std::move(name)), handler_(std::move(handler)) {}
  std::vector<std::string_view> NotificationInterests() const override { return {"Ping"}; }
  void HandleNotification(const Notification&) override { handler_(); }

 private:
  Action<> handler_;
};

TEST_F(Bus, HandlersRunInOrderAndMayChangeOrRepealTheBus) {
  std::string order;
  const auto add = [](std::string name, Action<> handler) {
    EditorBus::RegisterMediator(std::make_shared<Listener>(name, handler));
  };
  add("first", [&] {
    EditorBus::RemoveMediator("first");
    EditorBus::Notify("Ping");
    order += "1";
    EditorBus::Repeal();
  });
  add("second", [&] { order += "2"; });
  EXPECT_THROW(add("second", nullptr), ArgumentError);
  EXPECT_THROW(EditorBus::RetrieveMediator<Recorder>("second"), InvalidCastError);
  EditorBus::Notify("Ping");
  // The first handler removes itself and notifies again, which reaches the second: "2". It then
  // adds "1" and repeals the bus, but the outer delivery still goes on to the second: "212". A
  // delivery must therefore work on the receivers it began with.
  EXPECT_EQ(order, "212");

  EditorBus::Notify("Ping");
  EXPECT_EQ(order, "212");
  EXPECT_EQ(EditorBus::RetrieveProxy<LevelDataProxy>(), nullptr);
  EditorBus::Setup();
  EXPECT_FALSE(EditorBus::HasCommand("UndoCommand"));
}

TEST_F(Bus, ACommandRunsUnderItsClassNameUntilItIsRemoved) {
  EditorBus::RegisterCommand<OnTestLevelCommand>();
  EditorBus::Notify("OnTestLevelCommand");
  EditorBus::Notify<OnTestLevelCommand>(8);
  EditorBus::RemoveCommand("OnTestLevelCommand");
  EditorBus::Notify<OnTestLevelCommand>(9);
  // Without a body the command uses 70, and the 9 sent after its removal goes unheard.
  EXPECT_THAT(heard->Take(), ElementsAre("Test 70", "Test 8"));
}

TEST_F(Bus, AFailedOperationStillAnswersWithItself) {
  struct Refusal final : AsyncOperationBase<Refusal> {
    void Execute() override { SetFailure(3, "no"); }
  };
  const auto operation = std::make_shared<Refusal>();
  EXPECT_EQ(operation->Perform().Result()->ErrorCode(), 3);
  // A count of 1 shows that the operation, which is its own result, does not keep itself alive.
  EXPECT_EQ(operation.use_count(), 1);
}

}  // namespace
}  // namespace Match3Editor
