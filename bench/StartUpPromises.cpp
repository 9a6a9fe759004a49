#include "GameRun.h"
#include "Promise.h"

#include <cstdio>

namespace
{
/// Of a new player, whose local realm has yet to make its file. Prints the load steps, so that the next one to mend is
/// known.
double SecondsToTheGarage()
{
    const Bench::GameRun run = Bench::GameRun::Measure({"--input", "wait GarageMainWindow"});
    for (const std::string& line : run.Log)
        if (line.find("!!!") != std::string::npos)
            std::fputs(line.c_str(), stdout);
    return run.Seconds;
}

/// The servers and the software that draws the pictures share the process.
double MegabytesOnARide()
{
    return Bench::GameRun::Measure({"--riders", "19", "--fast", "--input", "ride out; hold Up 20"}).Megabytes;
}

double MegabytesInAWindow()
{
    return Bench::GameRun::MeasureInWindow(
               {"--quality", "Medium", "--fast", "--seed", "3", "--input", "ride out; hold Up 12; quit"})
        .Megabytes;
}

const Bench::Promise promises[] = {
    Bench::Promise::Amount("Start-up: from the process's start to the garage's first picture", SecondsToTheGarage, 3,
                           "s"),
    Bench::Promise::Amount("Memory: the whole game on a ride through Varnholt in a full room", MegabytesOnARide, 400,
                           "MB"),
    Bench::Promise::Amount("Memory: the whole game in a window at the quality Medium", MegabytesInAWindow, 400, "MB"),
};
}
