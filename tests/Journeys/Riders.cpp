/*
 * Checks what players in one room see of each other: looks, places, names, scripted riders, and
 * how the own player comes through a reconnect or a crash. LookOf turns a player's bike, colours,
 * flag and gender into one line of text. Each game can thus describe itself and the other, and the
 * texts are compared across games through Ask. The free helpers find everything through Riding, so
 * the same function works in this game and in a second one. Most conditions need time to travel
 * between games, so the journeys pass a few seconds or wait before they compare.
 */
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Player/Bike/PlayerBikeView.h"
#include "Client/Player/Bike/Skin/BikeFlagView.h"
#include "Client/Player/Bike/Skin/PlayerBikeSkinCustomization.h"
#include "Client/Player/Character/PlayerCharacter.h"
#include "Client/Player/Character/PlayerCharacterView.h"
#include "Client/UI/Effects/EffectViews.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Canvas/Canvas.h"
#include "Engine/Canvas/Label.h"
#include "Engine/Canvas/Sprite.h"
#include "Engine/Rendering/Camera.h"
#include "Engine/Rendering/Visuals/Visual.h"
#include "Journeys/Fixture/Journey.h"
#include "LocalRealm/Rooms/Round.h"
#include "RealtimeNetwork/RoomTest.h"
#include "Shared/User/Parts/UserCustomization.h"
#include "Shared/User/Parts/UserProfileSettings.h"
#include "Shared/User/User.h"
#include "Workshop/Script/RideVerbs.h"

#include <set>

using namespace Game;
using testing::EndsWith;
using testing::StartsWith;

namespace
{
using Riders = Testing::Journey;

RidingServices& Riding()
{
    return Riders::The<WorldEntryPoint>().Services().Riding;
}

// The spawner's map holds the own player too, whatever its name says, so that one is left out
// here.
std::vector<Ref<PlayerBase>> Others()
{
    std::vector<Ref<PlayerBase>> others;
    for (const auto& [id, player] : Riding().PlayerSpawner->RemotePlayersByNetId())
        if (!player->IsMy())
            others.push_back(player);
    return others;
}

/// What the skins of a player show; empty until it has both.
std::string LookOf(const IPlayer& player)
{
    // The values read below exist only once the player is ready. Callers that collect looks have
    // to keep the empty text out themselves.
    if (!player.CheckIsReady())
        return {};
    PlayerBikeSkin& bike = *player.Bike().Value()->BikeSkin().Value();
    std::string look = player.Bike().Value()->GetSceneObject().Name();
    // The colours come from the first part that has them, and the loop then ends, so the text
    // holds three colours however many parts are painted.
    for (const Ref<Visual>& part : bike.GetSceneObject().FindAllBelow<Visual>())
        if (part->Properties.Find("_front_part"))
        {
            for (const char* group : {"_front_part", "_middle_part", "_rear_part"})
                look += " " + Records::ToText(part->Properties.GetColor(group));
            break;
        }
    // The gender is the last word of the text, which the tests rely on when they cut it off at the
    // last space.
    const bool isMale = player.Character().Value()->View().Skin().Value()->GenderType() == GenderType::Male;
    return Format("{0} {1} {2}", look, bike.Flag()->IsFlown() ? bike.Flag()->Picture()->Address() : "no flag",
                  isMale ? "male" : "female");
}

std::string OwnLook()
{
    return LookOf(*Riding().LocalPlayer);
}

Vector3 OwnPosition()
{
    return Riding().LocalPlayer->WorldPosition();
}

// The result means nothing. It is there so that the call can be handed through Ask, which returns
// a value.
int BackOnTheRoad()
{
    Riding().Respawner.RespawnToClosestRoad("", {});
    return 0;
}

void ExpectSideBySide(Testing::SecondGame& other)
{
    const float gap = Distance(OwnPosition(), other.Ask([] { return OwnPosition(); }));
    // Closer than 1.2 the bikes would stand in each other, and beyond 4 they would no longer be
    // side by side.
    EXPECT_GT(gap, 1.2f);
    EXPECT_LT(gap, 4);
}

// Takes the first of the others, so it is meant for a room with a single other player.
std::string OthersLook()
{
    return Others().empty() ? "" : LookOf(*Others().front());
}

float NoseUpDegrees(const IPlayer& player)
{
    // The forward vector has length 1, so its Y is the sine of the pitch: 0.5 gives 30 degrees,
    // and the 20 that a wheelie must exceed is about 0.34.
    return Math::Degrees(std::asin(player.Bike().Value()->BikeSkin().Value()->GetTransform().Forward().Y));
}

TEST_F(Riders, TwoGamesSeeEachOthersPaintFlagGenderAndWheelie)
{
    Start();
    // Set after this game has started, so it applies to the player who joins next and not to the
    // own one.
    AlsoPrepare = [](LocalRealm::PlayerState& player) {
        player.Edit(&Diff::customization).bikes = std::vector{CustomizationDiff::Bike{
            .id = 2, .colors = std::vector<IdEntry>(), .slotsColors = {{3, 4, 2}}, .flagId = 2}};
        player.Edit(&Diff::profile).gender = "female";
    };
    Testing::SecondGame& other = Join({.Bikes = {2}});
    other.Play("put at -104 0 -3; pass 3");
    EXPECT_THAT(OthersLook(), testing::AllOf(StartsWith("Wasp"), EndsWith("Chequered female")));
    // Compared in both directions: how the other looks here and there, then how the own player
    // looks there and here.
    EXPECT_EQ(OthersLook(), other.Ask([] { return OwnLook(); }));
    EXPECT_EQ(other.Ask([] { return OthersLook(); }), OwnLook());
    Play("shot two-riders.png");

    // Begin does not wait for the script to end, so this game can watch while the wheel is up.
    // Finish then waits for the rest.
    other.Begin("press Up; hold RearWheelButton 4; release Up");
    WaitUntil("the other's front wheel is up", [] { return NoseUpDegrees(*Others().front()) > 20; });
    Play("shot wheelie.png");
    other.Finish();

    const std::string before = OwnLook();
    Client().User->ProfileSettings().GenderChange("female");
    Client().User->UserCustomization().BuyBikeCustomizationColor(1, 2);
    Play("pass 1");
    // The colour is bought first and put on only after a second, so the purchase can be answered
    // in between.
    Client().User->UserCustomization().SetBikeCustomizationColor(1, 2, 2);
    Play("pass 2");
    EXPECT_THAT(OwnLook(), EndsWith(" female"));
    // Cuts off the last word, the gender, from both texts. What is left must differ through the
    // new colour alone, as the gender has changed as well.
    EXPECT_NE(OwnLook().substr(0, OwnLook().rfind(' ')), before.substr(0, before.rfind(' ')));
    EXPECT_EQ(other.Ask([] { return OthersLook(); }), OwnLook());
}

TEST_F(Riders, WhoRideOutOfOneGarageStandSideBySide)
{
    World = "Varnholt";
    Start();
    Testing::SecondGame& other = Join();
    constexpr std::string_view throughTheGarage = "tap G; click Return; wait GarageMainWindow; ride out";
    // The other rides out first and stands there already when this game follows. The second round
    // below lets both come at the same time.
    other.Play(throughTheGarage);
    Play(throughTheGarage);
    Play("pass 1; shot garage.png");
    ExpectSideBySide(other);

    // Now neither has heard of the other when it comes.
    other.Begin(throughTheGarage);
    Play(throughTheGarage);
    other.Finish();
    Play("pass 3; shot at-once.png");
    ExpectSideBySide(other);

    other.Ask([] { return BackOnTheRoad(); });
    // Both are sent back to the road from nearly the same place, so they would land on one spot if
    // nobody made room.
    BackOnTheRoad();
    Play("pass 3; shot road.png");
    ExpectSideBySide(other);
}

TEST_F(Riders, WhoRidesOutAsSoonAsTheGameHasLoadedStandsBesideWhoWaitsThere)
{
    Start();
    Testing::SecondGame& other = Join();
    // The other stays outside during all the starts below, so each time it is the newcomer who has
    // to find room.
    other.Play("tap G; click Return; wait GarageMainWindow; ride out; pass 4");
    // The room draws new ids at each start, and in some the one who waits has the higher.
    for (int start = 1; start <= 3; ++start)
    {
        StartInGarage();
        Play(Format("ride out; pass 3; shot start{0}.png", start));
        ExpectSideBySide(other);
    }
}

TEST_F(Riders, AfterAReconnectTheOwnPlayerHasOnlyItsNewIdAndKeepsBikeRiderAndLook)
{
    Start({.Bikes = {2}});
    Testing::SecondGame& other = Join();
    Play("pass 2");
    // Held by reference across the reconnect, because the player must remain the same object and
    // only change its id.
    const LocalPlayer& own = *Riding().LocalPlayer;
    const int64_t oldId = own.NetId();
    int replacedCount = 0;
    DisposableSlot watch;
    // Counts replacements of the bike or the character. The current values are skipped, so the
    // count starts at 0 and must stay there.
    watch = own.Bike().AsUnit().Merge(own.Character().AsUnit()).SkipCurrent().Subscribe([&] { ++replacedCount; });

    RealtimeClient& room = *Client().RealtimeClient;
    // The connection details are copied before the client that holds them is told to reconnect.
    room.Reconnect(ConnectInfo(room.GetConnectInfo()));
    WaitUntil("the player is back", [&] { return room.IsInRoom() && room.Id() != oldId; });
    Play("pass 3");

    const auto& players = Riding().PlayerSpawner->RemotePlayersByNetId();
    // The own player and the other one. A third entry would be the own player left behind under
    // its old id.
    EXPECT_EQ(players.Count(), 2);
    EXPECT_EQ(players.At(room.Id()).Get(), &own);
    EXPECT_EQ(replacedCount, 0);
    EXPECT_EQ(other.Ask([] { return static_cast<int>(Others().size()); }), 1);
    EXPECT_EQ(other.Ask([] { return OthersLook(); }), OwnLook());
}

TEST_F(Riders, ANameIsPlainTextGivesWayToANearerOneAndGoesWithItsRider)
{
    Start();
    const Transform& eye = Camera::Main()->GetTransform();
    // Brings a bare client into the room under the given name and places it relative to the
    // camera: x to the side, z ahead. The view's tilt is taken out, so the offset stays level.
    // Returns the client and its name tag once the tag exists.
    const auto nameAt = [&](const char* name, Vector3 offset) {
        RealtimeClient& stranger = Testing::MakeRealtimeClient();
        ConnectInfo room = Client().RealtimeClient->GetConnectInfo();
        room.MataUserID = name;
        stranger.Reconnect(room);
        WaitUntil("the stranger is in the room", [&] { return stranger.IsInRoom(); });
        NetworkPlayer& sender = *stranger.MyNetworkPlayer().Value();
        sender.GetTransform().SetPosition(eye.Position() + Quaternion::LookRotation(eye.Forward().WithY(0)) * offset -
                                          Vector3::Up * 1.85f);
        sender.PlayerCustomization().CustomizationParams().UpdateParams(1, 0, 0, 0, 0, name);
        sender.SyncActiveState().SetInCityState();
        WaitUntil("it has a name", [&] { return Riding().NickNames->TagOf(stranger.Id()) != nullptr; });
        return std::pair(&stranger, &Riding().NickNames->TagOf(stranger.Id())->GetSceneObject());
    };
    const auto [far, farTag] = nameAt("<b>Ada", {0, 0, 30});
    const auto [aside, asideTag] = nameAt("Bram", {7, 0, 30});
    const auto [indoors, indoorsTag] = nameAt("Teo", {14, 0, 30});
    // Stands on the same line of sight as the first stranger at half the distance, 15 against 30,
    // so the two names would overlap.
    const auto [near, nearTag] = nameAt("Ines", {0, 0, 15});
    Play("pass 1");
    // The tag must show the angle brackets as typed and not take them for markup.
    EXPECT_EQ(farTag->FindBelow<Label>()->ShownText(), "<b>Ada");
    EXPECT_EQ(farTag->FindBelow<CanvasGroup>()->Alpha(), 0);
    EXPECT_EQ(asideTag->FindBelow<CanvasGroup>()->Alpha(), 1);
    EXPECT_EQ(indoorsTag->FindBelow<CanvasGroup>()->Alpha(), 0);

    // Once the nearer rider leaves, its tag must go and the farther name must come back.
    near->Dispose();
    Play("pass 1");
    EXPECT_EQ(Others().size(), 3);
    EXPECT_FALSE(nearTag->IsActive());
    EXPECT_EQ(farTag->FindBelow<CanvasGroup>()->Alpha(), 1);
}

TEST_F(Riders, TheScriptedRidersComeByOnDifferentBikes)
{
    Options.Rooms.Riders = 6;
    Start();
    // Gathers looks over many polls, so the three need not be in view at once. Riders that are not
    // ready are passed over, as their empty look would count as one more.
    std::set<std::string> looks;
    WaitUntil(
        "three of them were seen",
        [&] {
            for (const Ref<PlayerBase>& rider : Others())
                if (rider->CheckIsReady() && rider->Velocity().Length() > 5)
                    looks.insert(LookOf(*rider));
            return looks.size() >= 3;
        },
        90);
}

TEST_F(Riders, TheScriptedRidersPassWhoeverStandsInTheirWay)
{
    Options.Rooms.Riders = 6;
    Start();
    // The first point of the scripted round, so the riders' way leads through the player.
    Play("put at " + At(LocalRealm::Round::OfWorld(World).front().At(0).Position));
    float nearest = Math::Infinity;
    const auto hasPassed = [&] {
        float now = Math::Infinity;
        for (const Ref<PlayerBase>& rider : Others())
            if (rider->CheckIsReady())
                now = std::min(now, Distance(rider->WorldPosition(), Riding().LocalPlayer->WorldPosition()));
        // Remembers the smallest distance so far, while the other variable holds the present one.
        // A rider has passed when one came within 3 and none is within 10 any more. While no rider
        // is ready both are infinite, so the first condition is false and the wait goes on.
        nearest = std::min(nearest, now);
        return nearest < 3 && now > 10;
    };
    WaitUntil("one has passed", hasPassed, 90);
    // The closest approach of the whole wait, so riding through the player fails even if it was
    // brief.
    EXPECT_GT(nearest, 1.2f);
}

TEST_F(Riders, ACrashThrowsTheRiderOffAndTheResetSeatsItAgain)
{
    Start();
    const LocalPlayer& own = *Riding().LocalPlayer;
    const PlayerCharacter& rider = *own.Character().Value();
    // Measured from the character's camera target and not from the player, whose position stands
    // for the bike here.
    const auto metresFromBike = [&] { return Distance(rider.CameraTarget().Position(), own.WorldPosition()); };
    Play("hold Up 3");
    own.Bike().Value()->Physics().CrushBike();
    // Checked with no time passed: the rider leaves the bike at once, whereas the ragdoll is
    // looked for 0.6 seconds later.
    EXPECT_FALSE(rider.IsOnBike().Value());
    Play("pass 0.6; shot crash.png");
    EXPECT_TRUE(rider.View().Skin().Value()->IsRagdoll());

    WaitUntil("the rider is back", [&] { return rider.IsOnBike().Value(); });
    Play("pass 0.5");
    EXPECT_FALSE(own.IsCrashed().Value());
    // Being marked as seated is not enough. The body must also be back at the bike after half a
    // second.
    EXPECT_LT(metresFromBike(), 1.6f);
}
}
