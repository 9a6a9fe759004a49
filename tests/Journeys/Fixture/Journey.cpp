/*
 * Drives the game inside one test: boots it against a realm in memory, plays scripted steps in it,
 * and ends it by a clean quit or an abrupt kill. `Launch` keeps the head start, makes the realm if
 * there is none and boots; `StartInGarage` and `Start` each build on the one before and go a stage
 * further by script. Steps and waits pass through one `ScriptPlayer`, whose frames come from the
 * simulated clock. The realm outlives `Quit` and `Kill`, so a later start finds what the player
 * had stored there.
 */
#include "Journeys/Fixture/Journey.h"

#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Client/Stunts/StuntMachine.h"
#include "Client/World/Services/StuntServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Base/Files.h"
#include "Engine/Base/Paths.h"
#include "Engine/Base/Time.h"
#include "Engine/Host/Host.h"
#include "Engine/Physics/Physics.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Rendering/Screen.h"
#include "MetaNetwork/NakamaClient.h"
#include "Shared/User/User.h"
#include "Workshop/Script/RideVerbs.h"

#include <filesystem>

using namespace Game;

namespace Testing
{
namespace
{
// Seeds the realm and this process's random numbers, and each second game with its own number
// added, unless a test puts another seed into `Options`.
constexpr uint64_t UsualSeed = 1;
constexpr const char* UntilInGarage = "wait no LoadingScreen within 60";
constexpr const char* UntilOnStreet = "skip garage";

/// A rider whose hands are off the bike when it lands falls.
bool IsLastMomentToSitDown()
{
    constexpr float Seconds = StuntMachine::CompletionTime + 0.2f;
    const RigidBody& bike = OwnBike().Rigidbody();
    // How far the bike will have dropped after `Seconds`. Rising at 2 m/s under a gravity of -10,
    // one second gives -(2 - 5) * 1 = 3 m. Zero or less means that it will be no lower than now,
    // so no ray is cast.
    const float fall = -(bike.Velocity().Y + Physics::Gravity().Y * Seconds / 2) * Seconds;
    return fall > 0 && Physics::CastRay({bike.Position(), Vector3::Down}, fall, {.Ignored = &bike});
}
}

const WorldServices& Journey::Services()
{
    return The<WorldEntryPoint>().Services();
}

bool Journey::IsInJump()
{
    return Services().Stunts.System->StuntsAvailable().Value();
}

void Journey::Jump(std::initializer_list<std::string_view> stuntKeys, Place place)
{
    Play("press Up", place);
    // Frame by frame, as two stunts leave no tenth of a second to spare.
    for (const double end = Time::RealNow() + ScriptPlayer::UsualTimeLimit; !IsInJump() && Time::RealNow() < end;)
        _player.RunFrames();
    // With a limit of 0 this is a check rather than a wait: the loop above has waited, and a bike
    // still on the ground becomes a failure at the caller's line.
    WaitUntil("the jump has begun", IsInJump, 0, place);
    Play("release Up", place);
    for (const std::string_view key : stuntKeys)
        DoStunt(key, place);
    WaitUntil("the jump has ended", [] { return !IsInJump(); }, ScriptPlayer::UsualTimeLimit, place);
}

void Journey::DoStunt(std::string_view key, Place place)
{
    bool isEarned = false;
    DisposableSlot earning;
    // Listening begins before the key goes down, and `SkipCurrent` passes over the stunt that is
    // already there, so an earlier reward cannot count for this one. The slot is declared after
    // `isEarned` and so lets go of it first.
    earning = Services()
                  .Stunts.Model.CurrentStunt()
                  .SkipCurrent()
                  .SwitchToLatest([](const std::shared_ptr<StuntModel>& next) {
                      return next ? next->BaseRewardReceived() : Observable<>();
                  })
                  .Subscribe([&isEarned] { isEarned = true; });
    Play(Format("press {0}", key), place);
    while (IsInJump() && !isEarned && !IsLastMomentToSitDown())
        _player.RunFrames();
    Play(Format("release {0}", key), place);
}

std::string Journey::PictureFolder()
{
    const testing::TestInfo& test = *testing::UnitTest::GetInstance()->current_test_info();
    return std::filesystem::path(Paths::Program()).parent_path() / "journeys" / test.test_suite_name() / test.name();
}

Journey::Journey()
    : GameTest(std::nullopt),
      _player({.RunFrame = [] { RunFrames(); }, .FailurePicture = "failed.png", .Folder = PictureFolder()})
{
    Files::Remove(PictureFolder());
    if (const char* seconds = std::getenv("LINK_DELAY"))
        TheClock.SetLinkDelay(std::atof(seconds));
    if (const char* rate = std::getenv("FRAME_RATE"))
        TheClock.SetFrameRate(static_cast<float>(std::atof(rate)));
    Options.Seed = UsualSeed;
    Options.HasEvents = false;
    // Reads `_nextPlayer` when the realm makes a player, not now, so `Launch` and `Join` must set
    // it before their game signs in. `AlsoPrepare` comes second and can overrule the head start.
    Options.PrepareNewPlayer = [this](LocalRealm::PlayerState& player) {
        _nextPlayer.ApplyTo(player);
        if (AlsoPrepare)
            AlsoPrepare(player);
    };
}

Journey::~Journey()
{
    // The second games go first, since they listen to the loop and use the realm. The loop is then
    // reset while the realm still stands, and the screen size, which is shared by the whole
    // process, is put back for the next test.
    _secondGames.clear();
    Loop::Reset();
    TheRealm.reset();
    Screen::SetSize(Screen::DefaultWidth, Screen::DefaultHeight);
}

LocalRealm::Realm& Journey::Realm()
{
    if (TheRealm)
        return *TheRealm;
    Options.Rooms.World = World;
    return TheRealm.emplace(Options);
}

void Journey::Launch(const LocalRealm::PreparedPlayer& player)
{
    if (Scene::FindAnywhere<ClientEntryPoint>())
        Quit();
    _nextPlayer = player;
    // Its rooms are in one world, and a game in another is refused.
    if (Options.Rooms.World != World)
        TheRealm.reset();
    Realm();
    Random::Shared().Seed(Options.Seed.value());
    BuildInfoSettings::LoadInstance()->HasTraffic = HasTraffic;
    BuildInfoSettings::LoadInstance()->HasDebugWindow = HasDebugWindow;
    BuildInfoSettings::LoadInstance()->ShowsEveryError = ShowsEveryError;
    Boot();
}

void Journey::Start(const LocalRealm::PreparedPlayer& player, Place place)
{
    StartInGarage(player, place);
    Play(UntilOnStreet, place);
}

void Journey::StartInGarage(const LocalRealm::PreparedPlayer& player, Place place)
{
    Launch(player);
    Play(UntilInGarage, place);
    // `Stored` finds the player by this id, so it needs a start that got this far, or a `Kill`
    // once the user was known; `Launch` alone does not set it.
    _userId = Client().User->UserId();
}

void Journey::Kill()
{
    // The objects must still end in this process. What they send meanwhile finds no link, and what they write is
    // undone.
    namespace fs = std::filesystem;
    // Copied before anything ends, as the state on disk at the moment of the kill. At the end the
    // written folder is removed first, because a rename does not replace a folder that has files
    // in it.
    const fs::path data = Paths::UserData();
    const fs::path copy = Folder() + "/user-at-the-kill";
    fs::copy(data, copy, fs::copy_options::recursive);
    if (Client().User)
        _userId = Client().User->UserId();
    Realm().Meta().CutSockets(_userId);
    TheClock.Settle();
    Loop::Reset();
    fs::remove_all(data);
    fs::rename(copy, data);
}

void Journey::Quit()
{
    // As the host does, which then waits for the answers.
    Scene::AnnouncePaused();
    AwaitAnswers();
    Host::EndGame();
    TheClock.Settle();
}

void Journey::AwaitAnswers()
{
    const Ref<NakamaClient> link = Client().NakamaClient;
    for (double end = Time::RealNow() + 5; link && link->HasCallsUnderWay() && Time::RealNow() < end;)
        RunFrames();
}

SecondGame& Journey::Join(const LocalRealm::PreparedPlayer& player, Place place)
{
    _nextPlayer = player;
    // The test's own game counts as the first, so the first to join is "game2" and, with the usual
    // seed of 1, gets seed 3. The list keeps earlier references valid as more games join.
    const int number = static_cast<int>(_secondGames.size()) + 2;
    SecondGame& game =
        _secondGames.emplace_back(SecondGame::Params{.Name = Format("game{0}", number),
                                                     .AuthUrl = Realm().AuthUrl(),
                                                     .World = World,
                                                     .HasTraffic = HasTraffic,
                                                     .Folder = Folder(),
                                                     .PictureFolder = PictureFolder(),
                                                     .Network = TheClock.Network(),
                                                     .Date = TheClock.Date(),
                                                     .Seed = static_cast<int64_t>(*Options.Seed + number)});
    game.Play(UntilOnStreet, place);
    return game;
}

void Journey::RunFrames(int count)
{
    for (int frame = 0; frame < count; ++frame)
        SimulatedClock::Current()->RunFrame();
}

void Journey::Play(std::string_view steps, Place place)
{
    EndTestIfFailed(FailureOf(steps), place);
}

std::string Journey::FailureOf(std::string_view steps)
{
    // The `Script` is made inside the guard, so what its making throws is returned as text too.
    return FailureIn([&] { _player.Play(Script(steps)); });
}

void Journey::WaitUntil(const std::string& what, const std::function<bool()>& isSo, float timeLimit, Place place)
{
    const auto wait = [&](ScriptPlayer& player) {
        player.Await(timeLimit, [&] { return isSo() ? "" : "it is not so"; });
    };
    EndTestIfFailed(FailureIn([&] { _player.Play({"wait until " + what, wait}); }), place);
}

int Journey::StoredMoney(std::string_view code)
{
    const MoneyDiff section = Stored(&Diff::money);
    // A currency without an entry counts as 0, just like one that has been spent.
    const MoneyDiff::Money* money = LocalRealm::FindEntry(section.money, &MoneyDiff::Money::code, code);
    return money ? money->amount : 0;
}

int Journey::SoakOr(int whole, int brief)
{
    // Being set is enough: even an empty `SOAK` asks for the whole run.
    return std::getenv("SOAK") ? whole : brief;
}
}
