/*
 * Runs the game as a child process and reports its time, its peak memory and what it printed. The
 * two public ways to measure only put words in front of the caller's options, and Run does the
 * rest: it starts the child on a pipe, reads until the pipe ends, then collects the exit status
 * and the usage.
 */
#include "GameRun.h"

#include "Engine/Base/Files.h"
#include "Engine/Base/Paths.h"

#include <chrono>
#include <cmath>
#include <cstdio>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

using namespace Engine;

namespace Bench
{
namespace
{
std::string Game()
{
    return Paths::Program() + "/game";
}

std::string DataFolder()
{
    return Paths::Program() + "/measured-run";
}

pid_t Start(std::vector<std::string> command, int output)
{
    std::vector<char*> arguments;
    for (std::string& word : command)
        arguments.push_back(word.data());
    // execvp finds the end of the arguments by this null.
    arguments.push_back(nullptr);
    const pid_t child = fork();
    if (child != 0)
        return child;
    dup2(output, STDOUT_FILENO);
    dup2(output, STDERR_FILENO);
    // execvp returns only when it fails. Its -1 then becomes a non-zero exit status, which Run
    // turns into NAN. _exit leaves alone the output buffers copied from the parent.
    _exit(execvp(arguments[0], arguments.data()));
}
}

GameRun GameRun::Measure(std::vector<std::string> options)
{
    // Put in front, so that the game is the word that gets executed and the caller's options
    // follow it.
    options.insert(options.begin(), {Game(), "--headless", "--screenshot", DataFolder() + "/last.png"});
    return Run(std::move(options));
}

GameRun GameRun::MeasureInWindow(std::vector<std::string> options)
{
    options.insert(options.begin(), Game());
    // A driver without any display never waits for a picture, so that unfinished ones would fill the memory.
    if (!std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY"))
        options.insert(options.begin(), {"xvfb-run", "--auto-servernum"});
    GameRun run = Run(std::move(options));
    if (std::isnan(run.Megabytes))
        std::fprintf(stderr, "The game did not run in a window. Without a display that takes the package xvfb.\n");
    return run;
}

GameRun GameRun::Run(std::vector<std::string> command)
{
    command.insert(command.end(), {"--data", DataFolder()});
    int ends[2];
    if (pipe(ends) != 0)
        return {NAN, NAN};
    const auto start = std::chrono::steady_clock::now();
    const pid_t child = Start(std::move(command), ends[1]);
    // While the parent held this end open, the reading below would never meet the end of the file.
    close(ends[1]);

    GameRun run;
    FILE* const log = fdopen(ends[0], "r");
    // Read before the wait, because a child that fills the pipe would block and never end. A line
    // over 1023 characters becomes several entries.
    for (char line[1024]; std::fgets(line, sizeof line, log);)
        run.Log.emplace_back(line);
    std::fclose(log);

    int status = -1;
    rusage usage{};
    wait4(child, &status, 0, &usage);
    // A death by signal gives a non-zero status too, and so does a failed wait, by the initial -1.
    const bool hasSucceeded = status == 0;
    run.Seconds = hasSucceeded ? std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count() : NAN;
    // Linux counts this in kilobytes, so 512000 becomes 500.
    run.Megabytes = hasSucceeded ? usage.ru_maxrss / 1024.0 : NAN;
    // Leaves nothing behind, so that the next run starts on an empty folder as well.
    Files::Remove(DataFolder());
    return run;
}
}
