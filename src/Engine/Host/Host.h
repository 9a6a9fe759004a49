#pragma once

#include <functional>
#include <string>

namespace Engine
{
/// Runs a program's loop, in a window or without one, as its command line says.
namespace Host
{
struct Program
{
    /// Of the window.
    std::string Title;
    /// Of the folder for the user's files.
    std::string DataName;
    std::string DefaultScene;
    /// Optional; runs once the options are read and before the window opens. It throws to refuse an option.
    std::function<void()> Prepare;
};

/// All of `main`. Gives 2 for a command line that it cannot follow, 1 if an error was logged, and else 0.
int Run(const Program& program, int argumentCount, char** arguments);
}
}
