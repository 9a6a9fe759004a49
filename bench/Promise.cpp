/*
 * Collects performance promises and checks them. Constants in other files call the factories of
 * Promise before main starts, and each call adds a Check to one shared list. Main filters and
 * sorts the list, then forks a child for each check. The child measures, takes a median where
 * times are involved, prints the result and reports through its exit code.
 */
#include "Promise.h"

#include "Engine/Base/LogSink.h"
#include "Engine/Base/Loop.h"

#include <cmath>
#include <cstdio>
#include <sys/wait.h>
#include <unistd.h>

namespace Bench
{
namespace
{
struct Rounds
{
    int Count;
    double Seconds;
};

constexpr Rounds RoundsOfATime{7, 0.1};
/// Many and short, so that the two sides meet the same load on the machine.
constexpr Rounds RoundsOfARatio{41, 0.02};

struct Check
{
    std::string Name;
    std::function<double()> Measure;
    double Limit;
    const char* Unit;
};

// A static inside the function exists from the first call on, so constants of other files can
// register whatever the order in which files are initialised.
std::vector<Check>& Checks()
{
    static std::vector<Check> checks;
    return checks;
}

struct Stopwatch : benchmark::BenchmarkReporter
{
    bool ReportContext(const Context&) override { return true; }
    void ReportRuns(const std::vector<Run>& runs) override
    {
        const Run& run = runs.front();
        if (run.error_occurred)
            std::fprintf(stderr, "%s\n", run.error_message.c_str());
        else
            Microseconds = run.GetAdjustedRealTime();
    }

    // Stays NaN if the benchmark reports an error. NaN passes through the ratio and the median and
    // fails the comparison with the limit.
    double Microseconds = NAN;
};

double TimeOf(Body body, const Rounds& rounds)
{
    // Otherwise the bodies registered by earlier rounds would run again and be reported too.
    benchmark::ClearRegisteredBenchmarks();
    // The library calls a body several times while it looks for the number of iterations.
    const auto bodyThenReset = [body](benchmark::State& state) {
        body(state);
        Engine::Loop::Reset();
    };
    benchmark::RegisterBenchmark("body", bodyThenReset)->MinTime(rounds.Seconds)->Unit(benchmark::kMicrosecond);
    Stopwatch stopwatch;
    benchmark::RunSpecifiedBenchmarks(&stopwatch);
    return stopwatch.Microseconds;
}

double MedianOf(const Rounds& rounds, const std::function<double()>& measure)
{
    std::vector<double> values(rounds.Count);
    // Stops at the first failure, also because NaN has no place in an order and would upset the
    // sort. Both counts are odd, so the middle value, such as index 20 of 41, is the median.
    for (double& value : values)
        if (value = measure(); std::isnan(value))
            return value;
    std::sort(values.begin(), values.end());
    return values[rounds.Count / 2];
}

bool IsKept(const Check& check)
{
    const Engine::Disposable quiet = Engine::LogSink::Redirect([](Engine::LogLevel level, std::string_view line) {
        if (level != Engine::LogLevel::Info)
            std::fprintf(stderr, "%.*s\n", static_cast<int>(line.size()), line.data());
    });
    const double value = check.Measure();
    Engine::Loop::Reset();
    const bool isKept = value <= check.Limit;
    std::printf("%-88s %9.2f %-5s limit %8.2f  %s\n", check.Name.c_str(), value, check.Unit, check.Limit,
                isKept ? "kept" : "BROKEN");
    // The child leaves through _exit, which doesn't flush, so without this the line could be lost.
    std::fflush(stdout);
    return isKept;
}

/// What one measurement leaves behind would count for the next: its threads, and its memory, which even a program
/// that is started from here inherits as its peak.
bool IsKeptInAProcessOfItsOwn(const Check& check)
{
    const pid_t child = fork();
    if (child == 0)
        _exit(IsKept(check) ? 0 : 1);
    // Not 0, so that a failed fork counts as broken. A child that exits with 1 or dies from a
    // signal also leaves a status other than 0.
    int status = -1;
    if (child < 0 || waitpid(child, &status, 0) != child || !WIFEXITED(status))
        std::printf("%-88s could not be measured\n", check.Name.c_str());
    // Text still in the buffer would be copied into the next child and printed twice.
    std::fflush(stdout);
    return status == 0;
}
}

Promise Promise::Ratio(const char* name, Body measured, Body baseline, double limit)
{
    // The two take turns, so that a busy moment of the machine weighs on both.
    const auto round = [=] { return TimeOf(measured, RoundsOfARatio) / TimeOf(baseline, RoundsOfARatio); };
    Checks().push_back({name, [=] { return MedianOf(RoundsOfARatio, round); }, limit, "x"});
    return {};
}

Promise Promise::Microseconds(const char* name, Body measured, double limit)
{
    const auto round = [=] { return TimeOf(measured, RoundsOfATime); };
    Checks().push_back({name, [=] { return MedianOf(RoundsOfATime, round); }, limit, "us"});
    return {};
}

Promise Promise::Amount(const char* name, double (*measure)(), double limit, const char* unit)
{
    Checks().push_back({name, measure, limit, unit});
    return {};
}
}

int main(int count, char** arguments)
{
    const std::string filter = count > 1 ? arguments[1] : "";
    auto& checks = Bench::Checks();
    std::erase_if(checks, [&](const auto& check) { return check.Name.find(filter) == std::string::npos; });
    if (checks.empty())
    {
        std::fprintf(stderr, "No promise has \"%s\" in its name\n", filter.c_str());
        return 1;
    }
    // The order in which files register is not fixed, so sorting by name keeps the report the same
    // from build to build.
    std::sort(checks.begin(), checks.end(), [](const auto& a, const auto& b) { return a.Name < b.Name; });

    bool allKept = true;
    // The &= doesn't short-circuit, so the remaining checks still run after a broken one.
    for (const auto& check : checks)
        allKept &= Bench::IsKeptInAProcessOfItsOwn(check);
    return allKept ? 0 : 1;
}
