/*
 * Rides timed gate tracks and checks what they pay, when they close and when they open again. A
 * test sets the day's missions with Draw, starts the game, takes a mission through the offer
 * window or directly with StartMission, and may follow the tracked position from gate to gate.
 * Stored money and the available missions then show the result. Faults added to the local realm
 * drop or delay the finish call, so that a run can end before its pay has come.
 */
#include "Client/FastTrackMissions/FastTrackPoints.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/WorldServices.h"
#include "Journeys/Fixture/Journey.h"
#include "LocalRealm/Meta/MetaServer.h"
#include "LocalRealm/Rules/PlayerState.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/Parts/UserFastTrackMissions.h"
#include "Shared/User/User.h"
#include "Workshop/Script/RideVerbs.h"

using namespace Game;
using namespace testing;

namespace
{
class FastTrack : public Testing::Journey
{
protected:
    static MissionServices& Missions() { return Services().Missions; }

    // Only stores a step that edits the player's state, so it must be called before Start. The
    // list is captured by value, as the step runs after this call has returned, and a second Draw
    // replaces the first.
    void Draw(std::vector<FastTrackMissionsDiff::Mission> today)
    {
        AlsoPrepare = [today](LocalRealm::PlayerState& player) {
            player.Edit(&Diff::fastTrackMissions).missions = today;
        };
    }

    // Rides into the start from outside and returns with the run under way. The track must be
    // open, or the offer never comes.
    void Accept()
    {
        Play("put at BeforeTrack; ride to TrackStart; wait AcceptMissionWindow; pass 1; shot offer.png");
        Play("click Accept; wait no AcceptMissionWindow; expect no TrackStart");
    }

    void RideByTheArrow(int gates)
    {
        for (int gate = 0; gate < gates; ++gate)
            Play(ToTheNextGate());
    }

    static std::string ToTheNextGate()
    {
        // Reads the tracked position without checking for one, so a run must be under way.
        return "ride through " + At(Missions().Tracker.TrackedPosition().Value()) + " within 60";
    }
};

TEST_F(FastTrack, ARunThatTimesOutPaysAndABetterOnePaysTheDifference)
{
    Draw({{"oldtown_alleys"}});
    Start();
    const int before = StoredMoney("soft");
    Play("put at BeforeTrack; pass 1; shot start.png");
    Accept();
    Play("expect Track/Gate1; expect no Track/Gate2; expect Gps/Arrow; pass 1; shot gate.png");
    RideByTheArrow(3);
    // Three gates are worth 160. Back at the start the rider passes no more of them, and the run
    // ends when its time is up.
    Play("shot riding.png; expect FastTrack/'160'; put at Start");
    Play("wait MissionRewardsWindow within 75; pass 2; shot reward.png; expect Total/'160'");
    EXPECT_EQ(StoredMoney("soft"), before + 160);
    Play("click Ok; wait no MissionRewardsWindow; pass 2; expect no Track/Gate4; expect no Gps/Arrow");

    Accept();
    RideByTheArrow(5);
    Play("wait MissionRewardsWindow; pass 2; expect Total/'40'; click Ok; pass 2; expect no TrackStart");
    // The full run is worth 200, of which 160 was paid before, so it adds only 40.
    EXPECT_EQ(StoredMoney("soft"), before + 200);
}

TEST_F(FastTrack, NothingIsPaidForARunThatIsNoBetterOrDroppedOrCancelled)
{
    Draw({{"oldtown_alleys", 1}});
    Start();
    const int before = StoredMoney("soft");
    Accept();
    RideByTheArrow(1);
    Play("put at " + At(Missions().FastTracks.GetMissionSceneContent("oldtown_alleys")->Route()[2]));
    Play("pass 1; put at Start; wait MissionFailureWindow within 75; pass 1; shot failed.png");
    Play("click Ok; wait no MissionFailureWindow");

    Accept();
    RideByTheArrow(2);
    // Dropping a run by hand brings no failure window, unlike running out of time above.
    Play("put at Start; tap G; click Return; ride out; expect no MissionFailureWindow; expect no Track/Gate3");

    Accept();
    RideByTheArrow(2);
    Diff tomorrow;
    tomorrow.fastTrackMissions = Stored(&Diff::fastTrackMissions);
    // Moves the renewal on by 86,400 seconds, one day. The change is applied to the client's user
    // only, and it must cancel the run in progress and offer the track again.
    tomorrow.fastTrackMissions->regenerationTime += 24 * 60 * 60;
    Client().User->FastTrackMissions().ApplyDiff(tomorrow);
    Play("wait MissionFailureWindow; expect no Track/Gate3; expect TrackStart");
    EXPECT_EQ(StoredMoney("soft"), before);
}

TEST_F(FastTrack, APayThatIsLateEndsNoOtherRunAndKeepsItsOwnTrackShut)
{
    World = "Varnholt";
    Draw({{"oldtown_alleys"}, {"oldtown_ramparts"}});
    Start();
    Realm().Meta().AddFault(
        {.What = LocalRealm::Fault::Kind::Delay, .CallName = "fast_track_mission_finish", .Seconds = 12});
    FastTrackMissionsSystem& tracks = Missions().FastTracks;
    tracks.StartMission("oldtown_alleys");
    Play("put at " + At(tracks.Run()->Position()) + "; wait MissionRewardsWindow within 90; click Ok");
    // The rewards window does not wait for the delayed finish call, so the first track is still
    // shut at this point.
    EXPECT_THAT(tracks.AvailableMissions(), ElementsAre("oldtown_ramparts"));

    tracks.StartMission("oldtown_ramparts");
    // The flying coins mark the late pay, which arrives during the second run and must leave that
    // run alone.
    Play("pass 1; wait CoinsFlyImageEffectWindow");
    EXPECT_EQ(tracks.Run()->Code(), "oldtown_ramparts");
    EXPECT_THAT(tracks.AvailableMissions(), SizeIs(2));
}

TEST_F(FastTrack, ATrackStaysShutInTheNextGameUntilItsPayIsThere)
{
    World = "Varnholt";
    Draw({{"oldtown_alleys"}, {"oldtown_ramparts"}});
    Start();
    // One finish call is lost and one is held back for 60 seconds, so the pay is still open when
    // the game is killed.
    for (const auto kind : {LocalRealm::Fault::Kind::Drop, LocalRealm::Fault::Kind::Delay})
        Realm().Meta().AddFault({.What = kind, .CallName = "fast_track_mission_finish", .Seconds = 60});
    Missions().FastTracks.StartMission("oldtown_alleys");
    Play("put at " + At(Missions().FastTracks.Run()->Position()) + "; wait MissionRewardsWindow within 90");
    Kill();
    Start();
    // Looks the track up on every call, since objects from before Kill belong to the game that has
    // ended.
    const auto isOpen = [] {
        return Missions().FastTracks.GetMissionSceneContent("oldtown_alleys")->GetSceneObject().IsActive();
    };
    EXPECT_FALSE(isOpen());
    Play("pass 60");
    EXPECT_TRUE(isOpen());
}

TEST_F(FastTrack, TheWrongBikeIsToldWhichWouldDo)
{
    World = "Varnholt";
    Draw({{"harbour_sprint"}});
    Start();
    Play("expect no OldtownTrackAStart; put at HarbourTrackAStart; wait '*other bikes: cross, sport'");
    Play("pass 0.5; shot refused.png; expect no AcceptMissionWindow");
    // The refusal already on the screen must change its language without being triggered again.
    Client().LocalizationSystem->ChangeLanguage("ko-KR");
    Play("expect '*전용입니다: 크로스, 스포츠'; shot refused-ko.png");
}

TEST_F(FastTrack, SoakEachOfVarnholtIsRiddenToItsEndInTime)
{
    constexpr int Courier = 1;
    constexpr int Wasp = 2;
    World = "Varnholt";
    Draw({{"oldtown_alleys"},
          {"oldtown_ramparts"},
          {"harbour_sprint"},
          {"harbour_docks"},
          {"marina_hill"},
          {"marina_seafront"}});
    Start({.Bikes = {Courier, Wasp}});
    FastTrackMissionsSystem& tracks = Missions().FastTracks;
    std::vector<std::string> codes = tracks.AvailableMissions();
    ASSERT_THAT(codes, SizeIs(6));
    // Keeps either all six tracks or just the first, as SoakOr decides.
    codes.resize(SoakOr(6, 1));
    for (const std::string& code : codes)
    {
        // Goes back to the Courier for each track, so the Wasp is used only where the Courier is
        // not allowed.
        Client().User->Bikes().EquipBike(Courier);
        Play("pass 1");
        if (!tracks.IsRequiredBikeEquipped(code))
            Client().User->Bikes().EquipBike(Wasp);
        const auto start = tracks.GetMissionSceneContent(code);
        std::shared_ptr<FastTrackMission> run;
        // A scripted rider who gets caught at a corner may try again.
        for (int tries = 0; tries < 2 && !(run && run->IsDone()); ++tries)
        {
            Play("pass 1; put at " + start->GetSceneObject().Name() + "; click AcceptMissionWindow/Accept; pass 1");
            // The system lets go of the mission when it ends, as the loop below relies on. This
            // shared pointer keeps the run readable for the checks after that.
            run = std::static_pointer_cast<FastTrackMission>(tracks.Mission());
            Play("shot " + code + ".png");
            // Rides gate by gate until the run is over or a step fails. The mission is tested
            // first because ToTheNextGate needs a tracked position.
            while (tracks.Mission() && FailureOf(ToTheNextGate()).empty())
                ;
            Play("click MissionRewardsWindow/Ok; wait no MissionRewardsWindow");
        }
        EXPECT_TRUE(run->IsDone()) << code;
        // The oldtown tracks must leave more than 15 percent of their time; on the others anything
        // above zero will do.
        EXPECT_GT(run->NormalizedTimeLeft(), code.starts_with("oldtown") ? 0.15 : 0) << code;
    }
}
}
