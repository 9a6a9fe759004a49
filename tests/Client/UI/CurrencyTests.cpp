/*
 * Drives a row of balance views through SetBalance and reads the label texts back. Rises are
 * counted up over time, while drops appear at once. Locks, on the row or on one view, hold the
 * shown number until the last of them is disposed.
 */
#include "Client/InterfaceTest.h"
#include "Client/UI/Currency/MetaMoneyView.h"
#include "Client/UI/Currency/MoneyViews.h"

using namespace Game;

namespace
{
class Balances : public Testing::InterfaceTest
{
protected:
    Balances()
    {
        SetBalance("soft", 100);
        Row.Init({{"soft"}}).AddTo(Owner);
    }

    int Shown() const { return std::stoi(At<Label>(*Row.GetMoneyViewOfCode("soft"), "Text").GetText()); }

    MoneyViews& Row = Make<MoneyViews>("templates/ui/Balances");
};

TEST_F(Balances, StandStillUntilTheLastLockEndsAndThenCountToTheRealOne)
{
    // One lock covers the row and the other a single view; either alone must hold the number.
    Disposable first = Row.Lock();
    Disposable second = Row.GetMoneyViewOfCode("soft")->Lock();
    SetBalance("soft", 130);
    SetBalance("soft", 180);
    first.Dispose();
    RunSeconds(1);
    EXPECT_EQ(Shown(), 100);

    second.Dispose();
    RunSeconds(0.3f);
    EXPECT_THAT(Shown(), testing::AllOf(testing::Gt(100), testing::Lt(180)));
    RunSeconds(1);
    EXPECT_EQ(Shown(), 180);
}

TEST_F(Balances, EndOnTheRealOneWhateverHappensDuringACount)
{
    SetBalance("soft", 1000);
    RunSeconds(0.3f);
    SetBalance("soft", 80);
    // The count towards 1000 is cut off: a drop needs no frame to show.
    EXPECT_EQ(Shown(), 80);
    RunSeconds(1);
    EXPECT_EQ(Shown(), 80);

    SetBalance("soft", 500);
    RunSeconds(0.1f);
    Disposable lock = Row.Lock();
    // This arrives under the lock, in the middle of the count to 500, and must be the end result.
    SetBalance("soft", 600);
    RunSeconds(1);
    lock.Dispose();
    RunSeconds(1);
    EXPECT_EQ(Shown(), 600);
}

TEST_F(Balances, ComeBackFromThePoolUnlockedAndOutOfReachOfOldLocks)
{
    Disposable stale = Row.Lock();
    Row.Dispose();
    Row.Init({{"soft"}}).AddTo(Owner);
    SetBalance("soft", 50);
    EXPECT_EQ(Shown(), 50);

    Row.Lock().AddTo(Owner);
    // This lock dates from before the row was disposed, so it must not release the new one.
    stale.Dispose();
    SetBalance("soft", 20);
    EXPECT_EQ(Shown(), 50);
}

TEST_F(Balances, ShowACurrencyThatTheRowLacksInTheExtraView)
{
    const MetaMoneyView& extra = At<MetaMoneyView>(Row, "Extra");
    SetBalance("like", 7);
    Row.ShowCurrency("like");
    EXPECT_EQ(At<Label>(extra, "Text").GetText(), "7");
    EXPECT_EQ(Row.GetTransformCurrency("like"), extra.IconTransform());

    Row.Lock().AddTo(Owner);
    SetBalance("like", 9);
    Row.ShowCurrency("like");
    EXPECT_EQ(At<Label>(extra, "Text").GetText(), "7");

    Row.ShowCurrency("soft");
    EXPECT_FALSE(extra.GetSceneObject().IsActive());
}
}
