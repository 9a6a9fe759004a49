/*
 * Checks the text that log calls leave behind, which the fixture hands back as logged lines or as
 * taken errors, along with the missing-value checks and the pool of string builders. `LogFromHere`
 * gives the call-stack test a caller whose name is known. The last two tests do without the engine
 * fixture.
 */
#include "Engine/Base/Text.h"
#include "Runtime/Log.h"
#include "Runtime/StringBuilderPool.h"
#include "Support/EngineTest.h"

using namespace Game;
using namespace testing;
using LogTest = Testing::EngineTest;

/// Exported, so that it has a name in a call stack.
[[gnu::noinline]] void LogFromHere()
{
    Log::Info("braces {0} stay");
    Log::Error("no stack");
}

TEST_F(LogTest, ALineNamesTimeFrameAndFile)
{
    RunFrames(7);
    Log::Info("ready");
    EXPECT_THAT(LoggedLines(), ElementsAre(MatchesRegex(
                                   R"(\[[0-9:]{8}(\.[0-9]{7})? :    7\] <color=#60C6F2>\[LogTests\]</color> ready)")));
}

TEST_F(LogTest, ALongLineIsCutBetweenCharacters)
{
    // The middle piece holds 2,000 characters, so 4,001 need a third piece. Decoding the middle
    // one alone exposes a cut inside a four-byte character, and joining all three exposes a lost
    // one.
    const std::string message = Text::Encode(std::u32string(4001, U'🏍'));
    Log::Error(message);
    const std::vector<std::string> pieces = TakeErrors();
    ASSERT_EQ(pieces.size(), 3u);
    EXPECT_EQ(Text::Decode(pieces[1]), std::u32string(2000, U'🏍'));
    EXPECT_THAT(Text::Join(pieces, ""), EndsWith(" " + message));
}

TEST_F(LogTest, CallStacksBeginAtTheCallerAndFollowOnlyPlainLines)
{
    setenv("VARNHOLT_LOG_STACKS", "1", true);
    LogFromHere();
    unsetenv("VARNHOLT_LOG_STACKS");
    EXPECT_THAT(LoggedLines()[0], HasSubstr("braces {0} stay\nLogFromHere()\n"));
    EXPECT_THAT(TakeErrors(), ElementsAre(EndsWith("no stack")));
}

TEST(LogAssert, IsTrueWhenSomethingIsMissing)
{
    const std::vector<int> none, one{0};
    EXPECT_TRUE(Log::Assert::IsNotNull(std::shared_ptr<int>()));
    EXPECT_TRUE(Log::Assert::IsNotNullOrEmpty(&none));
    EXPECT_TRUE(Log::Assert::IsNotNullOrEmpty(std::optional<std::string>()));
    EXPECT_FALSE(Log::Assert::IsNotNullOrEmpty(one));
}

TEST(StringBuilderPool, LendsTheSameMemoryEmptied)
{
    // This loan is a temporary that ends with the statement, so its builder is back in the pool
    // before the next loan.
    StringBuilderPool::Get().Builder.assign(500, 'x');
    const auto loan = StringBuilderPool::Get();
    EXPECT_EQ(loan.Builder, "");
    EXPECT_GE(loan.Builder.capacity(), 500u);
}
