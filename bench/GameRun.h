#pragma once

#include <string>
#include <vector>

namespace Bench
{
/// One run of the game on an empty data folder. Not numbers if it failed.
struct GameRun
{
    /// Without a window, up to one picture.
    static GameRun Measure(std::vector<std::string> options);
    /// In a window, until the options' script quits. A machine without a display needs the package xvfb.
    static GameRun MeasureInWindow(std::vector<std::string> options);

    /// From the start of the process to its end.
    double Seconds = 0;
    /// The most that was in memory for the process, the graphics driver included. About a quarter of it is the code of
    /// libraries, which other programs share and the system can drop at any time.
    double Megabytes = 0;
    std::vector<std::string> Log;

private:
    static GameRun Run(std::vector<std::string> command);
};
}
