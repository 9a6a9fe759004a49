#include "Engine/Host/Host.h"

#include "Engine/Audio/AudioOutput.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/LogSink.h"
#include "Engine/Base/Paths.h"
#include "Engine/Base/SimulatedClock.h"
#include "Engine/Base/SteadyClock.h"
#include "Engine/Base/Text.h"
#include "Engine/Base/Time.h"
#include "Engine/Canvas/Sprite.h"
#include "Engine/Device/Preferences.h"
#include "Engine/Host/CommandLine.h"
#include "Engine/Host/DesktopWindow.h"
#include "Engine/Host/QualityGovernor.h"
#include "Engine/Rendering/Renderer.h"
#include "Engine/Rendering/Screen.h"
#include "Engine/Scene/Catalogue.h"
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
const CommandLineOption qualityOption("--quality", "LEVEL",
                                      "High, Medium, Low or Lowest, instead of what the machine keeps up with");
const CommandLineOption sceneOption("--scene", "NAME", "begin with this scene of assets/scenes");
const CommandLineOption screenshotOption("--screenshot", "FILE", "write the last picture as a PNG file");
const CommandLineOption secondsOption("--seconds", "N", "quit after so many seconds");
const CommandLineOption sizeOption("--size", "WxH", "the size of the window or the picture, in pixels");

using Clock = SteadyClock;
using Seconds = std::chrono::duration<float>;

constexpr int StandardFrameRate = 60;
/// After a stall the game goes on from where it was, instead of racing to catch up.
constexpr float LongestGameFrame = 0.1f;
/// After a longer one the machine has slept, and nobody has said so.
constexpr float LongestStall = 10;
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

/// A window with what draws into it.
///
/// Without a graphics card the processor draws, on all its cores, and a picture needs some milliseconds more after the
/// last call. Whoever shows it at once stands still for them. So there it is shown late: this thread goes on with the
/// next frame of the game, its draw list and its shadows, and shows the picture before it draws into the window again.
/// If there is time to spare before the next frame, it is shown as soon as it is done. A graphics card's driver does
/// all that by itself, and there a picture is shown at once.
class Display
{
public:
    /// Until the game has chosen a quality, one that the device is likely to keep up with.
    explicit Display(const std::string& title) : Window(title)
    {
        Presentation::Settings().Quality = Renderer.IsSoftware() ? QualityLevel::Medium : QualityLevel::High;
    }

    void Draw(std::optional<QualityLevel> chosen)
    {
        const Clock::time_point start = Clock::now();
        const PresentationSettings& settings = Presentation::Settings();
        if (Governor.Best() != settings.Quality)
            Governor = QualityGovernor(settings.Quality);
        Presentation::Statistics().Quality = chosen.value_or(Governor.Level());
        Renderer.Draw(Presentation::QualityAt(Presentation::Statistics().Quality), [this] { Show(); });
        _isWaiting = true;
        if (!Renderer.IsSoftware() || !IsGameSteady())
            Show();
        const float seconds = Seconds(Clock::now() - start).count() + std::exchange(_secondsSpared, 0);
        Governor.Note(seconds);
        Presentation::Statistics().DrawSeconds = seconds;
        ++Pictures;
        DrawingSeconds += seconds;
    }

    /// Shows the last picture if it is done within the time that there is to spare.
    void UseSpareTime(Clock::duration spare)
    {
        const Clock::time_point start = Clock::now();
        const auto isDoneInTime = [&] {
            const Clock::duration left = start + spare - Clock::now();
            return left.count() > 0 && Renderer.IsDoneWithin(Seconds(left).count());
        };
        if (_isWaiting && isDoneInTime())
        {
            Renderer.Complete();
            if (isDoneInTime())
                Show();
        }
        _secondsSpared += Seconds(Clock::now() - start).count();
    }

    DesktopWindow Window;
    Engine::Renderer Renderer;
    QualityGovernor Governor{QualityLevel::High};
    int Pictures = 0;
    double DrawingSeconds = 0;

private:
    /// A long frame of the game would leave the picture before it unseen for as long, and while the game loads, one
    /// long frame follows another.
    bool IsGameSteady()
    {
        constexpr int SteadyFrames = 30;
        const bool isLong = Presentation::Statistics().GameSeconds * StandardFrameRate > 1;
        _shortFrames = isLong ? 0 : _shortFrames + 1;
        return _shortFrames >= SteadyFrames;
    }

    void Show()
    {
        if (!std::exchange(_isWaiting, false))
            return;
        Renderer.Complete();
        Window.SetVerticalSync(Presentation::Settings().HasVerticalSync);
        Window.Present();
    }

    /// Whether a picture is drawn and not yet shown.
    bool _isWaiting = false;
    /// Frames of the game since the last long one.
    int _shortFrames = 0;
    /// Went into that picture since it was drawn.
    float _secondsSpared = 0;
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
        if (_program.ReadScript)
            _script = _program.ReadScript();
        if (qualityOption.IsGiven())
            _quality = ParseEnum<QualityLevel>(*qualityOption.Value(), true);
        if (qualityOption.IsGiven() && !_quality)
            throw std::invalid_argument(Format("--quality has no level \"{0}\"", *qualityOption.Value()));
        if (secondsOption.IsGiven())
            _length = Text::ParseFloat(*secondsOption.Value()).value_or(-1);
        else if (headlessOption.IsGiven() && screenshotOption.IsGiven() && !_script)
            _length = SecondsBeforeScreenshot;
        if (_length < 0)
            throw std::invalid_argument(
                Format("--seconds expected a number from 0 up, got \"{0}\"", *secondsOption.Value()));
        if (_program.Prepare)
            Prepare();
    }

    void Run()
    {
        wasInterrupted = 0;
        CatchSignals();
        LogSink::Guard([this] {
            Begin();
            RunFrames();
            if (screenshotOption.IsGiven())
                Renderer::SavePicture(*screenshotOption.Value());
        });
        End();
    }

private:
    void Prepare() const
    {
        try
        {
            _program.Prepare();
        }
        // A wrong option is a `logic_error`, and for the terminal alone.
        catch (const std::runtime_error& error)
        {
            TellWithoutWindow(error);
            throw;
        }
    }

    void Begin()
    {
        try
        {
            if (!headlessOption.IsGiven())
            {
                _display.emplace(_program.Title);
                if (!sizeOption.IsGiven())
                    _display->Window.FitDesktop();
                if (!_program.Icon.empty())
                    LogSink::Guard([this] { _display->Window.SetIcon(*Catalogue::Get<Sprite>(_program.Icon)); });
                AudioOutput::OpenDevice();
            }
            Scene::LoadNow(sceneOption.Value().value_or(_program.DefaultScene)).Activate();
        }
        catch (const std::exception& error)
        {
            TellWithoutWindow(error);
            throw;
        }
    }

    void TellWithoutWindow(const std::exception& error) const
    {
        const bool isSomebodyThere = !headlessOption.IsGiven() && !_script && !secondsOption.IsGiven();
        if (isSomebodyThere)
            DesktopWindow::ShowMessage(_program.Title, error.what());
    }

    void RunFrames()
    {
        _frameStart = Clock::now();
        RunFrame();
        if (_script)
            PlayScript();
        // Without a window or a time, nobody is left to end the run after a script.
        const bool goesOn = !_script || _display || secondsOption.IsGiven();
        while (goesOn && !IsOver())
            RunFrame();
        FinishWork();
    }

    void FinishWork()
    {
        // Nobody plays any more, so what has been gathered is to be stored now.
        Scene::AnnouncePaused();
        constexpr double LongestWait = 5;
        const double end = Time::RealNow() + LongestWait;
        while (_program.IsBusy && _program.IsBusy() && Time::RealNow() < end)
            RunFrame();
    }

    void PlayScript()
    {
        struct RunIsOver
        {
        };
        try
        {
            _script([this] { IsOver() ? throw RunIsOver() : RunFrame(); });
        }
        catch (const RunIsOver&)
        {
            if (_played >= _length)
                LogSink::Error(Format("The {0} seconds were over before the script was", _length));
        }
    }

    bool IsOver() const { return _played >= _length || Loop::IsQuitRequested() || wasInterrupted; }

    void RunFrame()
    {
        const Clock::time_point previousStart = std::exchange(_frameStart, WaitForNextFrame(_frameStart));
        const float seconds =
            Host::IsFast() ? SimulatedClock::UsualFrameSeconds : Seconds(_frameStart - previousStart).count();
        ReadWindow();
        if (seconds > LongestStall && !_isPaused)
            Scene::AnnounceResumed();
        Loop::RunFrame(seconds, LongestGameFrame);
        Presentation::Statistics().FrameSeconds = Seconds(_frameStart - previousStart).count();
        Presentation::Statistics().GameSeconds = Seconds(Clock::now() - _frameStart).count();
        if (_display && !_isPaused)
            LogSink::Guard([this] { _display->Draw(_quality); }); // one lost picture does not end the game
        _played += std::min(seconds, LongestGameFrame);
    }

    /// With a display that waits for its refresh this does not sleep: the limit is a little above its rate.
    Clock::time_point WaitForNextFrame(Clock::time_point lastStart)
    {
        constexpr float Headroom = 1.05f;
        const int displayRate = std::max(_display ? _display->Window.RefreshRate() : 0, StandardFrameRate);
        const int target = Presentation::Settings().TargetFrameRate.value_or(0);
        const float rate = target > 0 ? target : displayRate * Headroom;
        if (Host::IsFast())
            return Clock::now();
        const Clock::time_point next = lastStart + std::chrono::duration_cast<Clock::duration>(Seconds(1 / rate));
        if (_display)
            _display->UseSpareTime(next - Clock::now());
        std::this_thread::sleep_for(next - Clock::now());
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
        DesktopWindow::KeepScreenAwake(!_isPaused);
        (_isPaused ? Scene::AnnouncePaused : Scene::AnnounceResumed)();
        Preferences::Save();
    }

    void End()
    {
        if (_display && _display->Pictures > 0)
            LogSink::Info(Format("Drew {0} pictures in {1:F1} ms each, the last at the quality {2}", _display->Pictures,
                                 1000 * _display->DrawingSeconds / _display->Pictures,
                                 EnumText(_quality.value_or(_display->Governor.Level()))));
        Host::EndGame();
    }

    const Host::Program& _program;
    std::optional<Display> _display;
    std::optional<QualityLevel> _quality;
    Host::Script _script;
    Clock::time_point _frameStart;
    double _played = 0;
    double _length = Math::Infinity;
    bool _isPaused = false;
};
}

bool Host::IsFast()
{
    return fastOption.IsGiven();
}

void Host::EndGame()
{
    Scene::AnnounceQuitting();
    Preferences::Save();
    // What is saved while the scenes end counts too.
    Disposable lastSave = Loop::Subscribe(Phase::EndTasks, Preferences::Save);
    Loop::Reset();
    lastSave.Dispose();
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
