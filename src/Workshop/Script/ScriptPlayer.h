#pragma once

#include "Workshop/Script/Album.h"
#include "Workshop/Script/Script.h"

#include <stdexcept>

namespace Game
{
/// Says which step failed, what it waited for, what was on the screen, and where the picture of that is.
class StepFailure : public std::runtime_error
{
public:
    using runtime_error::runtime_error;
};

/// Plays scripts. It acts between the frames, and runs them itself while a step takes time.
class ScriptPlayer
{
public:
    /// Counts for a step that waits and names no limit of its own.
    static constexpr float UsualTimeLimit = 20;

    struct Params
    {
        std::function<void()> RunFrame;
        /// The file for the picture of a step that fails; empty for none.
        std::string FailurePicture;
        /// Where files go that are named without a leading slash; empty for the working folder.
        std::string Folder;
    };

    explicit ScriptPlayer(Params params);

    /// Throws `StepFailure` at the first step that fails.
    void Play(const Script& script);
    void Play(const Script::Step& step);

    // The verbs call these. Seconds are real ones, so they also pass while the game's time stands still.

    void RunFrames(int count = 1) const;
    void Pass(float seconds) const;
    /// Asks at once and then ten times a second. `obstacle` says what is not yet so, and is empty when all is; the step
    /// fails with its last answer.
    void Await(float timeLimit, const std::function<std::string()>& obstacle) const;
    std::string PathOf(const std::string& file) const;

private:
    std::string SaveFailurePicture() const;

    Params _params;
    std::unique_ptr<Album> _album;
};
}
