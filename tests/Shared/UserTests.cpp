/*
 * Checks that the sign-in's user name reaches the client's state.
 */
#include "Shared/UserTest.h"

using Testing::UserTest;

TEST_F(UserTest, TakesTheNicknameFromTheSession)
{
    EXPECT_EQ(Me().Username().Value(), "Rider1");
}
