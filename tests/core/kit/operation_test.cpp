/*
 * Checks how the operation service drives operations: a performed operation is updated when time
 * is stepped, and its completion callbacks run after the update in which it is found finished.
 * Scripted operations record their updates and completions in one trace, which shows order,
 * repetition and omission. Further tests cover the service's lifetime, the errors that failures
 * carry, time triggers and use from Lua.
 */
#include "core/kit/kit_types.h"
#include "core/kit/operations/operation_service.h"
#include "core/kit/operations/triggers.h"
#include "core/kit/sdk_values/errors.h"
#include "platform/scene/time.h"
#include "platform/scene/waits.h"
#include "tests/support/scene/scene_test.h"

namespace LumoKit {
namespace {

using namespace Engine;
using namespace Supports;
using namespace testing;

// An operation whose behaviour is a function. The step receives the operation and has to finish
// it, or it is called again in the next update.
struct Scripted : OperationBase {
  explicit Scripted(Engine::Action<Operation&> step) : step(std::move(step)) {}
  void Update() override { step(*this); }
  Engine::Action<Operation&> step;
};

class Operations : public Testing::SceneTest {
 protected:
  Operations() : SceneTest({RegisterKitTypes}) { OperationService::Launch(); }

  // Records the name at each update and "done" on completion. The callbacks copy name and step, as
  // they run long after this method has returned.
  std::shared_ptr<Operation> Perform(std::string name, Engine::Action<Operation&> step) {
    const auto operation = std::make_shared<Scripted>([=, this](Operation& self) {
      trace.push_back(name);
      step(self);
    });
    operation->Completed().Add([=, this](Operation&) { trace.push_back(name + " done"); });
    return operation->Perform();
  }
  static void Succeed(Operation& operation) { operation.SetSuccess(5); }

  std::vector<std::string> trace;
};

TEST_F(Operations, RunInOrderAndThoseStartedInAStepWaitForTheNext) {
  Perform("a", [this](Operation& self) {
    Perform("inner", Succeed);
    Succeed(self);
  });
  const auto aborted = Perform("b", [](Operation&) {});
  aborted->Abort();
  // The operation is already finished, so this callback runs at once. The one added in Perform has
  // to wait for the service, which still updates "b" once before it completes it.
  aborted->Completed().Add([this](Operation& done) { trace.push_back("late " + *done.ErrorInfo()); });
  Step();
  EXPECT_THAT(trace, ElementsAre("late Abort", "a", "a done", "b", "b done"));
  EXPECT_EQ(aborted->ErrorCode(), -6);
  EXPECT_EQ(aborted->Progress(), 1);

  trace.clear();
  // A finished operation can be performed again. Its "done" callback fires a second time, whereas
  // the late one was not kept. Three frames give one update each, since finished operations leave
  // the service.
  aborted->Perform()->SetSuccess({});
  StepFrames(3);
  EXPECT_THAT(trace, ElementsAre("inner", "inner done", "b", "b done"));
}

TEST_F(Operations, AnErrorHoldsUpNobodyAndNothingIsFinishedTwice) {
  Perform("a", Succeed)->Completed().Add([](Operation&) { throw FormatError("callback"); });
  Perform("b", Succeed);
  Perform("c", [](Operation& self) {
    // Destroys the operations while one of them is being updated. "c" succeeds afterwards but
    // never reports completion, and "d" is not updated at all.
    OperationService::DefaultService()->DestroyAll();
    Succeed(self);
  });
  Perform("d", Succeed);
  StepFrames(2);
  EXPECT_THAT(trace, ElementsAre("a", "a done", "b", "b done", "c"));
  EXPECT_THAT(TakeErrors(), ElementsAre(HasSubstr("callback")));
}

TEST_F(Operations, TheServiceIsMadeOnceAndItsAbsenceIsAnError) {
  const auto root = SceneObject::Create("Root");
  // The fixture has already launched a service. After this call the registered one is found below
  // Root, so destroying Root also ends the registration, and Perform then throws.
  OperationService::Launch(root);
  EXPECT_EQ(Services::Retrieve<IOperationService>(),
            Find("Root/OperationService")->GetComponent<OperationService>().Get());
  EXPECT_EQ(Services::Retrieve<IOssService>(), nullptr);
  DestroyImmediate(root);
  EXPECT_EQ(Services::Retrieve<IOperationService>(), nullptr);
  EXPECT_THAT([] { std::make_shared<OperationBase>()->Perform(); },
              ThrowsMessage<InvalidOperationError>("Default Operation Service NOT ready !!"));
}

TEST_F(Operations, ScriptsReachAnUndescribedProviderThroughItsInterface) {
  struct Eager final : IOperationService {
    // Finishes the operation inside the call, so the script can check the progress without a step.
    // Registering this provider takes the place of the fixture's service.
    void StartOperation(std::shared_ptr<IOperation> operation) override { operation->Finish(); }
  };
  Services::Register<IOperationService>(std::make_shared<Eager>());
  RunLua(R"(
    local operation = Supports.OperationBase()
    LumoKit.Services.Retrieve(LumoKit.IOperationService):StartOperation(operation)
    assert(operation.Progress == 1))");
}

TEST_F(Operations, EveryFailureCarriesAnSdkError) {
  OperationBase operation;
  operation.SetFailure(-1, "x");
  EXPECT_EQ(operation.Error()->ToJsonString(), R"({"errorCode":-1,"extra":"x","uniCode":0})");
  // With a source object its type name precedes the error text. Each call replaces the outcome of
  // the one before.
  operation.SetFailure(TimeTrigger(1), Errors::Get().M3ParseSessionError);
  EXPECT_EQ(operation.ErrorCode(), -1001);
  EXPECT_EQ(operation.ErrorInfo(),
            R"(Supports.TimeTrigger : {"errorCode":-1001,"extra":"m3_parse_session_error","uniCode":0})");
  operation.SetSuccess({});
  // A success also carries an error object, but its info is empty.
  EXPECT_TRUE(operation.Error() && !operation.ErrorInfo());
  RunLua(R"(local operation = Supports.OperationBase()
    operation:SetFailure(Supports.Errors.RtmLoginError)
    assert(operation.Error == Supports.Errors.RtmLoginError))");
}

TEST_F(Operations, ATaskCanAwaitATimeTriggerWhichCountsRealTime) {
  // Scaled time stands still, so the trigger can advance on real time alone.
  Time::SetTimeScale(0);
  // The lambda captures nothing, so the coroutine may outlive it.
  const Task<> waiting = []() -> Task<> { co_await std::make_shared<TimeTrigger>(5)->Perform(); }();
  Step(4.75f);
  EXPECT_FALSE(waiting.IsDone());
  // 4.75 + 0.25 makes exactly 5, both being exact in binary, so the limit itself counts as
  // reached.
  Step(0.25f);
  EXPECT_TRUE(waiting.IsDone());
}

TEST_F(Operations, ScriptsRunThem) {
  // The failure is set before any step, but the callback runs in the step that follows. It stores
  // false if it is handed a different object, and the info otherwise. With nil as the second
  // argument the text has no "extra" entry.
  RunLua(R"(
    local operation = Supports.OperationBase()
    operation.Completed:AddListener(function(done) seen = done == operation and done.ErrorInfo end)
    LumoKit.Services.Retrieve(LumoKit.IOperationService):StartOperation(operation)
    assert(operation.Status == LumoKit.Operation.EStatus.Running)
    operation:SetFailure(brisvanegame.KQError.E(5, nil)))");
  Step();
  EXPECT_EQ(RunLua("return seen").AsString(), R"({"errorCode":5,"uniCode":0})");
}

}  // namespace
}  // namespace LumoKit
