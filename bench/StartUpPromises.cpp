#include "GameRun.h"
#include "Promise.h"

#include <cstdio>

namespace
{
/// A new player, a local realm that has yet to make its file, and the first picture of the world.
Bench::GameRun FirstStart()
{
    return Bench::GameRun::Measure({"--seconds", "30"}, "Player Ready");
}

/// Prints the load steps, so that the next one to mend is known.
double SecondsToTheWorld()
{
    const Bench::GameRun run = FirstStart();
    for (const std::string& line : run.Log)
        if (line.find("!!!") != std::string::npos)
            std::fputs(line.c_str(), stdout);
    return run.Seconds;
}

const Bench::Promise promises[] = {
    Bench::Promise::Amount("Start-up: from the process's start to the world's first picture", SecondsToTheWorld, 3,
                           "s"),
    Bench::Promise::Amount(
        "Start-up: memory up to that picture", [] { return FirstStart().Megabytes; }, 400, "MB"),
};
}
