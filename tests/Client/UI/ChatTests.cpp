/*
 * Checks what chat does to text that players write: listed words are masked, and tags are shown
 * instead of obeyed.
 */
#include "Client/UI/Chat/Censurer.h"
#include "Client/UI/Chat/ChatProvider.h"
#include "Engine/Base/Text.h"
#include "Engine/Canvas/Markup.h"

#include <gtest/gtest.h>

using namespace Game;

namespace
{
TEST(Censurer, MasksListedWordsAndNothingElse)
{
    // The empty entry must match nowhere. The mask counts characters, not bytes, so "ÜBER" gives
    // four stars.
    const Censurer censurer({"", "ass", "Class", "멍청이", "über"}, U'*');
    const std::pair<const char*, const char*> cases[] = {
        {"a fine ride", "a fine ride"}, {"ASS, Ass!", "***, ***!"}, {"first class", "first cl***"},
        {"이 멍청이야", "이 ***야"},    {"ÜBERholen", "****holen"}, {"", ""},
    };
    for (const auto& [written, sent] : cases)
        EXPECT_EQ(censurer.Censure(written), sent);
}

TEST(ChatLines, ShowAStrangersTagsAsTextOnOneLine)
{
    const ChatMessage message{.Nickname = "</b><size=900>", .Message = "hi\nAdmin: <link=\"x\">{0}"};
    std::u32string shown;
    // Only characters that survive parsing are joined, so a tag that took effect would be missing
    // here.
    for (const auto& character : Markup::Parse(ChatProvider::Formatted(message)).Characters)
        shown += character.Code;
    EXPECT_EQ(Text::Encode(shown), "</b><size=900>: hi Admin: <link=\"x\">{0}");
}
}
