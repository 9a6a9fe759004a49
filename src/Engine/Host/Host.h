#pragma once

#include <functional>
#include <string>

namespace Engine
{
/// Runs a program's loop, in a window or without one, as its command line says.
namespace Host
{
/// Plays in the player's place, and calls `runFrame` to let time pass. When the run ends meanwhile, that call throws
/// something that is no `std::exception`. What the script itself throws is logged, and ends the run.
using Script = std::function<void(const std::function<void()>& runFrame)>;

struct Program
{
    /// The title of the window.
    std::string Title;
    /// The address of a sprite by which the desktop shows it; empty for none.
    std::string Icon;
    /// The name of the folder for the user's files.
    std::string DataName;
    std::string DefaultScene;
    /// Optional; runs once the options are read and before the window opens. It throws to refuse an option.
    std::function<void()> Prepare;
    /// Optional; likewise, and it may give none. Without a window and `--seconds`, the run ends with the script.
    std::function<Script()> ReadScript;
    /// Optional: whether something is under way that must not get lost. However a run ends, the scenes are told that it
    /// is paused, and it goes on for that, but no longer than five seconds.
    std::function<bool()> IsBusy;
};

/// Whether `--fast` was given.
bool IsFast();

/// Tells the scenes, ends them and saves the preferences, as the end of a run does.
void EndGame();

/// All of `main`. Gives 2 for a command line that it cannot follow, 1 if an error was logged, and else 0.
int Run(const Program& program, int argumentCount, char** arguments);
}
}
