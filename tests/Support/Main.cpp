#include "Support/ChildProcess.h"

#include <gmock/gmock.h>

#include <cstdlib>

/// The software graphics driver is not built with the thread sanitizer, which so cannot see how its threads take turns.
extern "C" const char* __tsan_default_suppressions()
{
    return "race:swrast_dri.so";
}

/// The leak check guesses where a loaded library keeps its thread-local data, and crashes where it guesses wrong.
extern "C" const char* __asan_default_options()
{
    return "intercept_tls_get_addr=0";
}

int main(int count, char** arguments)
{
    setenv("ALSOFT_DRIVERS", "null", 1); // even an offline mix would otherwise call the machine's sound server
    if (Testing::ChildRole::Play(count, arguments))
        return 0;
    testing::InitGoogleMock(&count, arguments);
    return RUN_ALL_TESTS();
}
