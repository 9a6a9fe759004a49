/*
 * Checks when handles end in groups and slots. Noting makes a handle that adds its letter to Ended
 * once it ends, so the string shows both which handles have ended and in what order. The handles
 * write to the fixture, which outlives the groups and slots inside a test.
 */
#include "Engine/Base/Disposable.h"

#include "Support/EngineTest.h"

using namespace Engine;

namespace
{
struct Disposables : Testing::EngineTest
{
    Disposable Noting(char name)
    {
        return Disposable::FromAction([this, name] { Ended += name; });
    }

    std::string Ended;
};
}

TEST_F(Disposables, AClearedGroupCanBeFilledAgainAndADisposedOneCannot)
{
    DisposableGroup group;
    group.Add(Noting('a'));
    group.Add(Noting('b'));
    group.Clear();
    group.Add(Noting('c'));
    EXPECT_EQ(Ended, "ab");

    group.Dispose();
    // A disposed group keeps nothing: d ends as soon as it is added.
    group.Add(Noting('d'));
    EXPECT_EQ(Ended, "abcd");
}

TEST_F(Disposables, LaterMembersEndAlsoIfOneDestroysTheGroupOrThrows)
{
    auto owned = std::make_unique<DisposableGroup>();
    // The group is gone after its first member, yet Clear still has to end the rest before the
    // second one's exception leaves it.
    owned->Add(Disposable::FromAction([&] { owned.reset(); }));
    owned->Add(Disposable::FromAction([] { throw std::runtime_error("stuck"); }));
    owned->Add(Noting('a'));

    EXPECT_THROW(owned->Clear(), std::runtime_error);
    EXPECT_EQ(Ended, "a");
}

TEST_F(Disposables, WhatIsAddedDuringAClearBelongsToTheNextUse)
{
    DisposableGroup group;
    group.Add(Disposable::FromAction([&] { group.Add(Noting('b')); }));
    group.Add(Noting('a'));
    group.Clear();
    EXPECT_EQ(Ended, "a");
    EXPECT_EQ(group.Count(), 1);
}

TEST_F(Disposables, ASlotEndsTheHandleItReplaces)
{
    {
        DisposableSlot slot;
        slot = Noting('a');
        slot = Noting('b');
        EXPECT_EQ(Ended, "a");
    }
    EXPECT_EQ(Ended, "ab");
}
