#include "Support/ChildProcess.h"

#include <gmock/gmock.h>

#include <cstdlib>
#include <ctime>
#include <map>
#include <unistd.h>

namespace
{
/// Undoes what a test has changed in the environment, which the tests after it in the same process would see.
class EnvironmentKeeper final : public testing::EmptyTestEventListener
{
    static std::map<std::string, std::string> Variables()
    {
        std::map<std::string, std::string> variables;
        for (char** entry = environ; *entry; ++entry)
        {
            const std::string text = *entry;
            const size_t sign = text.find('=');
            variables[text.substr(0, sign)] = text.substr(sign + 1);
        }
        return variables;
    }

    void OnTestStart(const testing::TestInfo&) override { _before = Variables(); }

    void OnTestEnd(const testing::TestInfo&) override
    {
        const auto after = Variables();
        if (after == _before)
            return;
        for (const auto& [name, value] : after)
            unsetenv(name.c_str());
        for (const auto& [name, value] : _before)
            setenv(name.c_str(), value.c_str(), true);
        tzset();
    }

    std::map<std::string, std::string> _before;
};
}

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
    // Even an offline mix would otherwise call the machine's sound server. The first writes a file, if a test names
    // one.
    setenv("ALSOFT_DRIVERS", "wave,null", 1);
    if (Testing::ChildRole::Play(count, arguments))
        return 0;
    testing::InitGoogleMock(&count, arguments);
    testing::UnitTest::GetInstance()->listeners().Append(new EnvironmentKeeper);
    return RUN_ALL_TESTS();
}
