/*
 * Runs another player's game in a child process and keeps it in step with the test through lines
 * of JSON on the child's standard input and output. `SecondGame` is the test's end and `Follower`
 * the child's. The child speaks first, once it has booted; after that each `Frame`, `Play` or
 * `Ask` order is met by one `Report`. A script in the child gets its frames by waiting for further
 * orders, so reports go on while it plays and tell when it is done.
 */
#include "Journeys/Fixture/SecondGame.h"

#include "Client/GameTest.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/LogSink.h"
#include "Engine/Base/Paths.h"
#include "Engine/Base/Random.h"
#include "Engine/Base/SimulatedClock.h"
#include "Engine/Base/Time.h"
#include "Workshop/Script/ScriptPlayer.h"

#include <iostream>

using namespace Game;

// The test sends one line with an order, and the second game answers each with one line.
namespace Testing
{
DESCRIBE(SecondGame::Params, FIELD(Name), FIELD(AuthUrl), FIELD(World), FIELD(HasTraffic), FIELD(Folder),
         FIELD(PictureFolder), FIELD(Network), FIELD(Date), FIELD(Seed));

namespace
{
struct Report
{
    RECORD(Report)

    bool IsPlaying = false;
    std::string Failure;
    std::string Answer;
    std::vector<std::string> Errors;
};
DESCRIBE(Report, FIELD(IsPlaying), FIELD(Failure), FIELD(Answer), FIELD(Errors));

using Question = std::string (*)();

/// Both processes run one program, at different addresses. A function is named by its distance from this one.
intptr_t Origin()
{
    // With `Origin` at 5000 and a question at 5300 in the test, 300 is sent; a child that has
    // `Origin` at 9000 calls 9300.
    return reinterpret_cast<intptr_t>(&Origin);
}

/// The second game's side.
class Follower
{
public:
    explicit Follower(const SecondGame::Params& params)
        : _clock(params.Date, params.Network), _player({.RunFrame = [this] { AwaitFrame(); },
                                                        .FailurePicture = params.Name + "-failed.png",
                                                        .Folder = params.PictureFolder})
    {
        Paths::SetUserData(params.Folder + "/" + params.Name);
        Paths::SetAssetOverlay(params.Folder + "/assets");
        Random::Shared().Seed(params.Seed);
        BuildInfoSettings::LoadInstance()->HasTraffic = params.HasTraffic;
        BuildInfoSettings::LoadInstance()->ShowsEveryError = false;
        GameTest::BootInto(params.World, [url = params.AuthUrl] { return url; });
    }

    [[noreturn]] void Run()
    {
        while (true)
            AwaitFrame();
    }

private:
    /// Carries out orders up to and with the next frame.
    void AwaitFrame()
    {
        // While a script plays, its player calls this again from within `Play`, and the return
        // after one frame lets the script go on. Questions are answered in between. A second
        // `Play` would nest inside the first, which `Begin` prevents.
        while (true)
        {
            const Json order = ReportAndListen();
            if (const Json* seconds = order.Find("Frame"))
                return RunFrame(*seconds);
            if (const Json* steps = order.Find("Play"))
                Play(steps->AsText());
            else
                Answer(reinterpret_cast<Question>(Origin() + order["Ask"].AsInteger()));
        }
    }

    Json ReportAndListen()
    {
        // Leaves a fresh report that keeps nothing but `IsPlaying`, so each failure, answer and
        // error is told once. `std::endl` flushes; without that the line could stay in the buffer
        // while both sides wait.
        std::cout << Records::ToText(std::exchange(_report, {.IsPlaying = _report.IsPlaying})) << std::endl;
        std::string line;
        if (!std::getline(std::cin, line))
            std::_Exit(0);
        return Json::Parse(line);
    }

    void RunFrame(const Json& times)
    {
        const auto [seconds, dateAfter] = Records::FromJson<std::array<double, 2>>(times);
        // The date sent is that after the frame. For a frame of 0.5 s and a date of 100.5 the
        // clock is set to 100 before the frame runs.
        _clock.SetDate(dateAfter - seconds); // the test may have set its clock
        _clock.Settle();
        Loop::RunFrame(static_cast<float>(seconds));
    }

    void Play(const std::string& steps)
    {
        // Reports sent from inside the script say that it is playing. The first one after it says
        // that it is not and carries the failure, if there was one.
        _report.IsPlaying = true;
        _report.Failure = FailureIn([&] { _player.Play(Script(steps)); });
        _report.IsPlaying = false;
    }

    void Answer(Question question)
    {
        LogSink::Guard([&] { _report.Answer = question(); });
    }

    SimulatedClock _clock;
    ScriptPlayer _player;
    Report _report;
    // Declared after `_report`, which it writes to, and in place before the constructor's body, so
    // errors during the boot are reported as well.
    Disposable _log = LogSink::Redirect([this](LogLevel level, std::string_view line) {
        if (level == LogLevel::Error)
            _report.Errors.emplace_back(line);
    });
};

const ChildRole role("--second-game",
                     [](const std::string& params) { Follower(Records::FromText<SecondGame::Params>(params)).Run(); });
}

SecondGame::SecondGame(const Params& params) : _name(params.Name), _process(role.Command(Records::ToText(params)))
{
    // Sends nothing and waits for the child's first report, so the constructor returns only when
    // that game has booted.
    Exchange(nullptr, {});
    _frames = Loop::Subscribe(Phase::Draw, [this] {
        SimulatedClock& clock = *SimulatedClock::Current();
        Exchange("Frame", Json::List({Time::UnscaledDelta(), clock.Date()}));
        clock.Settle();
    });
}

void SecondGame::Play(std::string_view steps, Place place)
{
    Begin(steps);
    Finish(place);
}

void SecondGame::Begin(std::string_view steps)
{
    if (_isPlaying)
        throw std::logic_error(_name + " has not finished its earlier steps");
    Exchange("Play", steps);
}

void SecondGame::Finish(Place place)
{
    // Each frame here makes the `Draw` listener exchange a line, which is what updates
    // `_isPlaying`.
    while (_isPlaying)
        SimulatedClock::Current()->RunFrame();
    // Taking the failure out keeps the destructor from reporting it a second time.
    EndTestIfFailed(_isAlive ? std::exchange(_failure, {}) : _name + " is not running", place);
}

void SecondGame::Kill()
{
    // The listener goes first, so that no later frame writes to a process that has ended.
    _frames.Clear();
    _process.Kill();
    _isAlive = _isPlaying = false;
}

std::string SecondGame::AskForText(std::string (*question)())
{
    return Exchange("Ask", reinterpret_cast<intptr_t>(question) - Origin());
}

std::string SecondGame::Exchange(const char* order, const Json& argument)
{
    if (order)
        _process.WriteLine(Json::Object({{order, argument}}).ToText());
    const std::string line = _process.ReadLine();
    // A report is never an empty line, so an empty one means that the child's output has ended.
    if (line.empty())
    {
        Kill();
        throw std::runtime_error(_name + " has ended");
    }
    const auto report = Records::FromText<Report>(line);
    for (const std::string& error : report.Errors)
        LogSink::Error(Format("{0}: {1}", _name, error));
    _isPlaying = report.IsPlaying;
    // Kept until `Finish` or the destructor looks at it; later reports without a failure do not
    // wipe it out.
    if (!report.Failure.empty())
        _failure = Format("{0}: {1}", _name, report.Failure);
    return report.Answer;
}
}
