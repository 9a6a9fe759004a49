/*
 * Records what a state machine does as one line of words and compares it with the expected order.
 * The machine, its states and the listeners added by the fixture all append to the shared `trace`,
 * which the fixture clears before each test. A change completes and disposes the old state, then
 * announces the new one, then enters it.
 */
#include "Runtime/StateMachine/StateMachineBase.h"
#include "Support/EngineTest.h"

using namespace Game;

namespace
{
std::string trace;

struct Machine : StateMachineBase
{
    void OnStateChanged(const std::shared_ptr<State>& state) override { trace += "changed:" + state->Name() + " "; }
};

struct Step : State
{
    Step(Machine* machine, std::weak_ptr<const StateTable> table, std::string name)
        : State(machine, std::move(table)), OwnName(std::move(name))
    {
    }

    std::string Name() const override { return OwnName; }
    void Enter() override
    {
        trace += "enter:" + OwnName + " ";
        // Starts a second change while the first is still inside `Enter`. A name that the table
        // lacks leads to the empty state, as the last change to "Missing" shows.
        if (!LeavesFor.empty())
            StateMachine()->ChangeState(TryGetState(LeavesFor));
    }
    void OnDispose() override { trace += "dispose:" + OwnName + " "; }

    std::string OwnName;
    std::string LeavesFor;
};

struct StateMachineTest : Testing::EngineTest
{
    StateMachineTest() { trace.clear(); }

    std::shared_ptr<Step> Add(const std::string& name)
    {
        const auto step = std::make_shared<Step>(TheMachine.get(), Table, name);
        // The name is captured by copy, since the listener outlives the reference passed in.
        std::ignore = step->StateCompleted().Subscribe([name] { trace += "completed:" + name + " "; });
        Table->Add(name, step);
        return step;
    }

    std::shared_ptr<Machine> TheMachine = std::make_shared<Machine>();
    std::shared_ptr<StateTable> Table = std::make_shared<StateTable>();
};
}

TEST_F(StateMachineTest, ChangingToTheCurrentStateLeavesAndEntersIt)
{
    const auto a = Add("A");
    TheMachine->Initialize(a);
    TheMachine->ChangeState(a);
    TheMachine->Dispose();
    EXPECT_EQ(trace, "changed:A enter:A completed:A dispose:A changed:A enter:A dispose:A ");
    // Disposal leaves the shared empty state as the current one, not null. It also disposes A
    // without completing it.
    EXPECT_EQ(TheMachine->CurrentState(), State::Empty());
}

TEST_F(StateMachineTest, AStateMayLeaveWhileItIsEntered)
{
    Add("A")->LeavesFor = "B";
    Add("B")->LeavesFor = "Missing";
    TheMachine->Initialize(Table->At("A"));
    EXPECT_EQ(trace, "changed:A enter:A completed:A dispose:A changed:B enter:B completed:B dispose:B changed:Empty ");
}

TEST_F(StateMachineTest, AListenerMayDisposeTheMachineAndItsOwnerDuringAChange)
{
    std::ignore = Add("A")->StateCompleted().Subscribe([&] {
        // The fixture gives up the machine and the table while `ChangeState` is still running. A
        // is disposed twice, once by this call and once by the change, which still goes on to
        // enter B.
        std::exchange(TheMachine, nullptr)->Dispose();
        Table.reset();
    });
    Add("B");
    TheMachine->Initialize(Table->At("A"));
    TheMachine->ChangeState(Table->At("B"));
    EXPECT_EQ(trace, "changed:A enter:A completed:A dispose:A dispose:A changed:B enter:B ");
}
