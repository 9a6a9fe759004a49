/*
 * A logged message reaches stderr with its tags dropped and the escape character replaced by a
 * question mark, while accents, line breaks and tabs stay.
 */
#include "Engine/Base/LogSink.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(Logs, WhatAStrangerHasSentDoesNotSteerTheTerminal)
{
    testing::internal::CaptureStderr();
    LogSink::Info("Can't read 'caf\u00e9 \x1b[2J'\n\tat <b>1</b>");
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "Can't read 'caf\u00e9 ?[2J'\n\tat 1\n");
}
