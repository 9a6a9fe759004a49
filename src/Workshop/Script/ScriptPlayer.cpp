/*
 * Plays steps one after another, each action blocking until it is done, and turns what a step
 * throws into a full report. The actions call back into the player: Await waits by way of Pass,
 * and Pass by way of RunFrames, which lets the album look after each frame.
 */
#include "Workshop/Script/ScriptPlayer.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/Time.h"
#include "Engine/Rendering/Renderer.h"
#include "Workshop/Script/Sight.h"

#include <filesystem>

namespace Game
{
namespace
{
/// Looking for a name walks all scenes, which costs more than a frame.
constexpr float SecondsBetweenLooks = 0.1f;
/// Frames that add up to a time but for a rounding error must not cost one more.
constexpr double TimeTolerance = 1e-4;
}

ScriptPlayer::ScriptPlayer(Params params) : _params(std::move(params))
{
    // The last two levels of the folder name the album: `out/city/ride` gives `city/ride`.
    const std::filesystem::path folder = _params.Folder.empty() ? "Play/Play" : _params.Folder;
    _album = Album::Open(folder.parent_path().filename() / folder.filename(), _params.RunFrame);
}

void ScriptPlayer::Play(const Script& script)
{
    for (const Script::Step& step : script.Steps())
        Play(step);
}

void ScriptPlayer::Play(const Script::Step& step)
{
    try
    {
        step.Act(*this);
    }
    catch (const std::exception& error)
    {
        throw StepFailure(Format("The step \"{0}\" has failed: {1}.\n{2}{3}", step.Text, error.what(),
                                 Sight::DescribeScreen(), SaveFailurePicture()));
    }
}

std::string ScriptPlayer::SaveFailurePicture() const
{
    if (_params.FailurePicture.empty())
        return {};
    // A picture that cannot be saved must not hide why the step failed, so its error becomes one
    // more line of the report.
    try
    {
        Renderer::SavePicture(PathOf(_params.FailurePicture));
        return "\n  picture: " + PathOf(_params.FailurePicture);
    }
    catch (const std::exception& error)
    {
        return Format("\n  no picture: {0}", error.what());
    }
}

void ScriptPlayer::RunFrames(int count) const
{
    for (int frame = 0; frame < count; ++frame)
    {
        _params.RunFrame();
        if (_album)
            _album->Look();
    }
}

void ScriptPlayer::Pass(float seconds) const
{
    for (const double end = Time::RealNow() + seconds - TimeTolerance; Time::RealNow() < end;)
        RunFrames();
}

// Asks before it checks the clock, so even a limit of 0 gets one look, and a goal reached during
// the last pause still counts. With 0.25 s it looks at about 0, 0.1, 0.2 and 0.3 s and then
// throws.
void ScriptPlayer::Await(float timeLimit, const std::function<std::string()>& obstacle) const
{
    const double end = Time::RealNow() + timeLimit - TimeTolerance;
    for (std::string reason = obstacle(); !reason.empty(); reason = obstacle())
    {
        if (Time::RealNow() >= end)
            throw std::runtime_error(timeLimit > 0 ? Format("after {0} s {1}", timeLimit, reason) : reason);
        Pass(SecondsBetweenLooks);
    }
}

std::string ScriptPlayer::PathOf(const std::string& file) const
{
    return file.starts_with('/') || _params.Folder.empty() ? file : _params.Folder + "/" + file;
}
}
