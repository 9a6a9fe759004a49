#include "Engine/Host/Host.h"

#include "Engine/Audio/AudioOutput.h"
#include "Engine/Base/Files.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/LogSink.h"
#include "Engine/Base/Paths.h"
#include "Engine/Base/Preferences.h"
#include "Engine/Base/Text.h"
#include "Engine/Host/CommandLine.h"
#include "Engine/Host/DesktopWindow.h"
#include "Engine/Host/InputScript.h"
#include "Engine/Host/QualityGovernor.h"
#include "Engine/Rendering/Screen.h"
#include "Engine/Scene/Scene.h"

#include <chrono>
#include <csignal>
#include <cstdio>
#include <thread>

namespace Engine
{
namespace
{
const CommandLineOption dataOption("--data", "FOLDER", "keep the player's files there");
const CommandLineOption fastOption("--fast", "", "do not wait: every frame is 1/60 s, however long it takes");
const CommandLineOption headlessOption("--headless", "", "run without a window");
const CommandLineOption helpOption("--help", "", "show this list");
const CommandLineOption inputOption("--input", "STEPS",
                                    "play by a timetable, or by @FILE: \"1 hold Up 3; 4 click 640 360; 5 shot a.png\"");
const CommandLineOption qualityOption("--quality", "LEVEL",
                                      "High, Medium, Low or Lowest, instead of what the machine keeps up with");
const CommandLineOption sceneOption("--scene", "NAME", "begin with this scene of assets/scenes");
const CommandLineOption screenshotOption("--screenshot", "FILE", "write the last picture as a PNG file");
const CommandLineOption secondsOption("--seconds", "N", "quit after so many seconds");
const CommandLineOption sizeOption("--size", "WxH", "the size of the window or the picture, in pixels");

using Clock = std::chrono::steady_clock;
using Seconds = std::chrono::duration<float>;

constexpr int StandardFrameRate = 60;
/// After a stall the game goes on from where it was, instead of racing to catch up.
constexpr float LongestGameFrame = 0.1f;
constexpr int LongestScreenSide = 8192;
/// For a headless run that wants a picture and does not say when.
constexpr float SecondsBeforeScreenshot = 1;

enum ExitCode
{
    Success,
    ErrorWasLogged,
    BadCommandLine,
};

volatile std::sig_atomic_t wasInterrupted = 0;

/// The first signal ends the run in good order; the same one again ends it at once.
void CatchSignals()
{
    for (const int number : {SIGINT, SIGTERM, SIGHUP})
        std::signal(number, [](int caught) {
            wasInterrupted = 1;
            std::signal(caught, SIG_DFL);
        });
    std::signal(SIGPIPE, SIG_IGN);
}

void SetScreenSize(const std::string& text)
{
    std::vector<int> sides;
    for (const std::string& side : Text::Split(text, 'x'))
        sides.push_back(Text::ParseInt(side).value_or(0));
    if (sides.size() != 2 || std::ranges::min(sides) < 1 || std::ranges::max(sides) > LongestScreenSide)
        throw std::invalid_argument(Format("--size expected a size like 1280x720, got \"{0}\"", text));
    Screen::SetSize(sides[0], sides[1]);
}

InputScript ReadScript(const std::string& text)
{
    if (!text.starts_with('@'))
        return InputScript(text);
    if (const std::optional<std::string> steps = Files::Read(text.substr(1)))
        return InputScript(*steps);
    throw std::invalid_argument(Format("--input cannot read the file \"{0}\"", text.substr(1)));
}

/// A window with what draws into it.
struct Display
{
    explicit Display(const std::string& title) : Window(title) {}

    void Draw(std::optional<QualityLevel> chosen)
    {
        const Clock::time_point start = Clock::now();
        Renderer.Draw(QualityGovernor::QualityOf(chosen.value_or(Governor.Level())));
        Window.Present();
        const float seconds = Seconds(Clock::now() - start).count();
        Governor.Note(seconds);
        ++Pictures;
        DrawingSeconds += seconds;
    }

    DesktopWindow Window;
    Engine::Renderer Renderer;
    QualityGovernor Governor{Renderer.IsSoftware() ? QualityLevel::Medium : QualityLevel::High};
    int Pictures = 0;
    double DrawingSeconds = 0;
};

class Session
{
public:
    /// Throws `std::invalid_argument` for an option's value that makes no sense.
    explicit Session(const Host::Program& program) : _program(program)
    {
        Paths::SetUserData(dataOption.Value().value_or(Paths::DefaultUserData(program.DataName)));
        if (sizeOption.IsGiven())
            SetScreenSize(*sizeOption.Value());
        if (inputOption.IsGiven())
            _script = ReadScript(*inputOption.Value());
        if (qualityOption.IsGiven())
            _quality = ParseEnum<QualityLevel>(*qualityOption.Value(), true);
        if (qualityOption.IsGiven() && !_quality)
            throw std::invalid_argument(Format("--quality has no level \"{0}\"", *qualityOption.Value()));
        if (secondsOption.IsGiven())
            _length = Text::ParseFloat(*secondsOption.Value()).value_or(-1);
        else if (headlessOption.IsGiven() && screenshotOption.IsGiven() && !inputOption.IsGiven())
            _length = SecondsBeforeScreenshot;
        if (_length < 0)
            throw std::invalid_argument(
                Format("--seconds expected a number from 0 up, got \"{0}\"", *secondsOption.Value()));
        if (_program.Prepare)
            _program.Prepare();
    }

    void Run()
    {
        CatchSignals();
        LogSink::Guard([this] {
            Begin();
            RunFrames();
            if (screenshotOption.IsGiven())
                InputScript::SaveScreenshot(*screenshotOption.Value());
        });
        End();
    }

private:
    void Begin()
    {
        if (!headlessOption.IsGiven())
        {
            _display.emplace(_program.Title);
            AudioOutput::OpenDevice();
        }
        Scene::LoadNow(sceneOption.Value().value_or(_program.DefaultScene)).Activate();
    }

    void RunFrames()
    {
        Clock::time_point frameStart = Clock::now();
        double played = 0;
        do
        {
            const Clock::time_point previousStart = std::exchange(frameStart, WaitForNextFrame(frameStart));
            const float seconds =
                fastOption.IsGiven() ? 1.0f / StandardFrameRate : Seconds(frameStart - previousStart).count();
            ReadWindow();
            Loop::RunFrame(seconds, LongestGameFrame);
            if (_display && !_isPaused)
                LogSink::Guard([this] { _display->Draw(_quality); }); // one lost picture does not end the game
            played += std::min(seconds, LongestGameFrame);
            _script.RunUntil(played);
        } while (played < _length && !Loop::IsQuitRequested() && !wasInterrupted && !IsScriptOver());
    }

    /// With a display that waits for its refresh this does not sleep: the limit is a little above its rate.
    Clock::time_point WaitForNextFrame(Clock::time_point lastStart) const
    {
        constexpr float Headroom = 1.05f;
        const int rate = std::max(_display ? _display->Window.RefreshRate() : 0, StandardFrameRate);
        if (!fastOption.IsGiven())
            std::this_thread::sleep_for(Seconds(1 / (rate * Headroom)) - (Clock::now() - lastStart));
        return Clock::now();
    }

    /// A minimised game is told that it is paused. Its frames go on, so that its connections stay alive.
    void ReadWindow()
    {
        if (!_display)
            return;
        _display->Window.ReadEvents();
        if (_isPaused == _display->Window.IsMinimized())
            return;
        _isPaused = !_isPaused;
        (_isPaused ? Scene::AnnouncePaused : Scene::AnnounceResumed)();
        Preferences::Save();
    }

    /// Without a window or a time, nobody is left to end the run.
    bool IsScriptOver() const
    {
        return !_display && inputOption.IsGiven() && !secondsOption.IsGiven() && _script.IsFinished();
    }

    void End()
    {
        if (_display && _display->Pictures > 0)
            LogSink::Info(Format("Drew {0} pictures in {1:F1} ms each, the last at the quality {2}", _display->Pictures,
                                 1000 * _display->DrawingSeconds / _display->Pictures,
                                 EnumText(_quality.value_or(_display->Governor.Level()))));
        Scene::AnnounceQuitting();
        Preferences::Save();
        // What is saved while the scenes end counts too.
        Disposable lastSave = Loop::Subscribe(Phase::EndTasks, Preferences::Save);
        Loop::Reset();
        lastSave.Dispose();
    }

    const Host::Program& _program;
    std::optional<Display> _display;
    std::optional<QualityLevel> _quality;
    InputScript _script;
    double _length = Math::Infinity;
    bool _isPaused = false;
};
}

int Host::Run(const Program& program, int argumentCount, char** arguments)
{
    std::optional<Session> session;
    try
    {
        CommandLine::Parse(std::vector<std::string>(arguments + 1, arguments + argumentCount));
        if (helpOption.IsGiven())
        {
            std::printf("%s\n%s", program.Title.c_str(), CommandLine::Help().c_str());
            return Success;
        }
        session.emplace(program);
    }
    catch (const std::exception& refusal)
    {
        std::fprintf(stderr, "%s\n", refusal.what());
        return BadCommandLine;
    }
    const int errorsBefore = LogSink::ErrorCount();
    session->Run();
    return LogSink::ErrorCount() > errorsBefore ? ErrorWasLogged : Success;
}
}
