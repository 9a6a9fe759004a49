#pragma once

#include "Client/GameTest.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/SimulatedClock.h"
#include "Journeys/Fixture/SecondGame.h"
#include "LocalRealm/Rules/PlayerState.h"
#include "LocalRealm/Rules/PreparedPlayer.h"
#include "Workshop/Script/ScriptPlayer.h"

#include <list>

namespace Game
{
struct WorldServices;
}

namespace Testing
{
/// The real game from its boot scene, a realm in memory and one simulated clock; see docs/journeys.md. A step that
/// fails ends the test.
class Journey : public GameTest
{
public:
    /// Starts the game, anew if it runs, and puts the bike at the world's start. `player` counts the first time only.
    void Start(const LocalRealm::PreparedPlayer& player = {}, Place place = Place::current());
    /// The same until it has loaded, which leaves the player in the garage.
    void StartInGarage(const LocalRealm::PreparedPlayer& player = {}, Place place = Place::current());
    /// The same up to the first frame, for a journey that is about the start itself.
    void Launch(const LocalRealm::PreparedPlayer& player = {});
    /// Ends the game as a power cut does: nothing more is saved or sent. The realm and the clock go on.
    void Kill();
    /// Ends the game as closing its window does.
    void Quit();
    /// Gives the realm a few seconds to answer what the game has asked, for what the screen does not tell.
    static void AwaitAnswers();
    /// Starts the game of another player, who comes into the same room.
    SecondGame& Join(const LocalRealm::PreparedPlayer& player = {}, Place place = Place::current());

    /// At the frame rate of `TheClock`, as the steps do.
    static void RunFrames(int count = 1);
    void Play(std::string_view steps, Place place = Place::current());
    /// A step for what the screen does not tell: `WaitUntil("the bike has landed", [&] { return ...; })`.
    void WaitUntil(const std::string& what, const std::function<bool()>& isSo,
                   float timeLimit = Game::ScriptPlayer::UsualTimeLimit, Place place = Place::current());
    /// What the failure of these steps says; empty if they pass.
    std::string FailureOf(std::string_view steps);

    /// Runs from its first use on.
    LocalRealm::Realm& Realm();
    /// What the realm has stored for the player: `Stored(&Diff::bikes).equippedBikeId`.
    template <class Section>
    Section Stored(Game::DiffMember<Section> member)
    {
        Section section;
        Realm().Visit(_userId, [&](LocalRealm::PlayerState& player) { section = player.Read(member); });
        return section;
    }
    int StoredMoney(std::string_view code);

    /// What the world has in which the player is.
    static const Game::WorldServices& Services();
    static bool IsInJump();
    /// Rides off from where the bike stands, does these stunts one after the other, and lands.
    void Jump(std::initializer_list<std::string_view> stuntKeys = {}, Place place = Place::current());
    /// In the air: holds the button until the stunt is earned, or the landing is near.
    void DoStunt(std::string_view key, Place place = Place::current());

    /// Of this test; beside the programs' folder, where it outlasts the test.
    static std::string PictureFolder();
    /// For a test with "Soak" in its name: `whole` in the soak run, else `brief`.
    static int SoakOr(int whole, int brief);

    /// For `TheClock.SetLinkDelay`: what a phone far from the servers may have.
    static constexpr double SlowLink = 0.2;
    Engine::SimulatedClock TheClock{Engine::SimulatedClock::UsualDate};
    /// To be changed before the first start. Its seed is the games' too.
    LocalRealm::RealmOptions Options = RealmWithGameData();
    /// Whether the games that start from now on put cars and pedestrians on the streets.
    bool HasTraffic = false;
    /// Whether they have the debug window.
    bool HasDebugWindow = false;
    /// Whether they tell of every refused or lost call, as debug builds do and players never see.
    bool ShowsEveryError = false;
    /// Runs on each new player after the head start, for what that cannot say.
    std::function<void(LocalRealm::PlayerState&)> AlsoPrepare;

protected:
    Journey();
    ~Journey() override;

private:
    Game::ScriptPlayer _player;
    LocalRealm::PreparedPlayer _nextPlayer;
    std::string _userId;
    std::list<SecondGame> _secondGames;
};
}
