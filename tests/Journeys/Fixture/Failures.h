#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <source_location>

namespace Testing
{
/// The line of a test that a failure is reported at.
using Place = std::source_location;

/// What `steps` throws; empty for nothing.
inline std::string FailureIn(const std::function<void()>& steps)
{
    try
    {
        steps();
        return {};
    }
    catch (const std::exception& failure)
    {
        return failure.what();
    }
}

/// Unlike an assertion, it ends the test from any depth of calls.
inline void EndTestIfFailed(const std::string& failure, Place place)
{
    if (failure.empty())
        return;
    ADD_FAILURE_AT(place.file_name(), place.line()) << failure;
    // The framework takes this exception for a failure that has been reported already.
    throw testing::AssertionException({testing::TestPartResult::kFatalFailure, place.file_name(), 0, ""});
}
}
