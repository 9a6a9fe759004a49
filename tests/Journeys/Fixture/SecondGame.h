#pragma once

#include "Engine/Base/Disposable.h"
#include "Engine/Base/Records.h"
#include "Journeys/Fixture/Failures.h"
#include "Support/ChildProcess.h"

namespace Testing
{
/// Another player's game, in a process of its own. It runs one frame after each of this process, never at the same
/// time, so a journey of several games is as repeatable as one of one. The errors it logs are logged here.
class SecondGame
{
public:
    struct Params
    {
        RECORD(Params)

        /// Begins its log lines, and names its data folder and its picture of a failure.
        std::string Name;
        std::string AuthUrl;
        std::string World;
        bool HasTraffic = false;
        /// The test's, with the assets that it has laid over the shipped ones.
        std::string Folder;
        std::string PictureFolder;
        // Of the test's simulation.
        std::string Network;
        double Date = 0;
        int64_t Seed = 0;
    };

    explicit SecondGame(const Params& params);
    /// Steps that were begun and failed unnoticed fail the test here.
    ~SecondGame() { EXPECT_EQ(_failure, ""); }

    /// `Begin` and `Finish`.
    void Play(std::string_view steps, Place place = Place::current());
    /// The steps go on while the test's own game plays others.
    void Begin(std::string_view steps);
    /// Lets both games run until those steps are done.
    void Finish(Place place = Place::current());
    void Kill();

    /// Calls a lambda without captures in that game, and gives its result, which is anything a record can hold.
    template <class Question>
    auto Ask(Question)
    {
        using Answer = decltype(Question()());
        return Engine::Records::FromText<Answer>(AskForText([] { return Engine::Records::ToText(Question()()); }));
    }

private:
    std::string AskForText(std::string (*question)());
    /// Gives the answer of a question.
    std::string Exchange(const char* order, const Engine::Json& argument);

    std::string _name;
    ChildProcess _process;
    bool _isAlive = true;
    bool _isPlaying = false;
    std::string _failure;
    Engine::DisposableSlot _frames;
};
}
