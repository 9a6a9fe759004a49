#include "Client/City/ZeltGraph.h"
#include "Client/Missions/Delivery/DeliveryRun.h"
#include "Client/StuntMissionSystem/SceneStuntMissionData.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/Map/BigMap.h"
#include "Client/UI/Map/MapLegendSettings.h"
#include "Client/UI/Map/MapView.h"
#include "Client/UI/MapWindow/MapLegendView.h"
#include "Client/UI/MapWindow/MapWindow.h"
#include "Client/World/Services/CityServices.h"
#include "Client/World/Services/MissionServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Scene/Catalogue.h"
#include "Journeys/Fixture/Journey.h"
#include "LocalRealm/Rules/PlayerState.h"
#include "Workshop/Script/RideVerbs.h"

using namespace Game;
using namespace testing;

namespace
{
class Map : public Testing::Journey
{
protected:
    static MissionServices& Missions() { return Services().Missions; }
    static size_t Count(MapMarkType kind) { return The<BigMap>().GetMarksOfType({kind}).size(); }
    static const std::optional<std::string>& Tracked() { return Missions().Tracker.TrackedPointCode().Value(); }

    /// A day on which every kind of mission is on offer.
    void StartWithAllOffers(const std::string& dealer, const std::string& stuntZone, const std::string& track)
    {
        AlsoPrepare = [=](LocalRealm::PlayerState& player) {
            player.Edit(&Diff::bikeDeliveryMissions) = {dealer, false, player.Now() + 300, player.Now() + 600};
            player.Edit(&Diff::fastTrackMissions).missions = std::vector<FastTrackMissionsDiff::Mission>{{track}};
            player.Edit(&Diff::stuntMissions) = {
                player.Now(),
                std::vector{StuntMissionDTO{stuntZone, "STATE_AVAILABLE", 300, 400, 120, 4, "sport", "legs"}}};
        };
        Start();
        WaitUntil("a pursuit is offered", [] { return !Missions().Pursuits.AvailableMissions().empty(); });
    }

    /// Opens the map on what runs, and gives it up there.
    void GiveUp(const std::string& picture)
    {
        // The first opening shows the map alone.
        const std::string panel = std::exchange(_isFirst, false) ? "click ReturnToMission; " : "";
        Play("pass 1; tap M; wait MapWindow; pass 0.3; " + panel + "wait MapWindow/MissionPanel; pass 0.5; shot " +
             picture);
        Play("click MissionPanel/Cancel; wait MissionCancelWindow; click MissionCancelWindow/Cancel;"
             "wait no MissionCancelWindow; expect MapWindow/MissionPanel");
        Play("click MissionPanel/Cancel; click MissionCancelWindow/Confirm; wait no MapWindow");
        EXPECT_FALSE(Missions().Observer->CurrentActiveMission());
    }

private:
    bool _isFirst = true;
};

TEST_F(Map, AllThatThereIsToDoInVarnholtHasItsMarkAndItsRow)
{
    World = "Varnholt";
    Options.HasEvents = true;
    StartWithAllOffers("oldtown_dealer", "oldtown_market", "oldtown_alleys");
    Play("pass 1; shot riding.png; click MiniMap/Open; wait MapWindow; pass 1; shot middle.png");
    Play("move 900 600; wheel 4; pass 0.5; shot near.png; wheel -20; pass 0.5; shot far.png");
    using enum MapMarkType;
    for (const MapMarkType kind : {DeliveryMission, FollowMission, StuntMission, FastTrack, BikeDeliveryMission,
                                   SpeedCheck, JumpCheck, StuntCheck, Garage, Player, NavigationPath})
        EXPECT_GE(Count(kind), 1) << EnumText(kind);

    Play("click ShowPanel; wait Activities/MissionRow; pass 0.5; shot list.png");
    Play("click Order; pass 0.3; shot orders.png; click 'Best paid first'; pass 0.3; shot paid.png");
    Play("click Info; click Info; pass 0.3; shot legend.png");
    EXPECT_EQ(The<MapLegendView>().GetSceneObject().FindAllBelow<MapLegendListItem>().size(),
              Catalogue::Get<MapLegendSettings>("settings/MapLegendSettings")->Data.size());
    Play("click Legend/Close; click Collectables; pass 0.3; shot collectables.png; click CollectableDetails/Close");
    Client().LocalizationSystem->ChangeLanguage("ko-KR");
    Play(
        "click DistrictPanel; wait DistrictProgressWindow; tap Escape; wait no DistrictProgressWindow; shot korean.png;"
        "tap Escape; wait no MapWindow");
}

TEST_F(Map, WhatIsPickedInTheListOrOnTheMapIsTrackedAndTheRibbonLeadsThere)
{
    StartWithAllOffers("oldtown_dealer", "village_square", "oldtown_alleys");
    Play("tap M; wait MapWindow; click ShowPanel; wait Activities/MissionRow; click MissionRow/Track; pass 0.5; shot "
         "picked.png");
    ASSERT_TRUE(Tracked());
    Play("click MissionRow/Track; pass 0.2");
    EXPECT_FALSE(Tracked());
    Play("click MapWindow/Pursuit; pass 0.5");
    EXPECT_EQ(Tracked(), Missions().Pursuits.AvailableMissions().front()->ID());
    Play("tap Escape; wait no MapWindow; pass 1; expect Gps/Arrow; shot ribbon.png");
}

TEST_F(Map, EachKindOfMissionThatRunsShowsItsPanelAndIsGivenUpThere)
{
    StartWithAllOffers("oldtown_dealer", "village_square", "oldtown_alleys");
    const auto delivery = Missions().Deliveries.MissionsOnClient().begin()->Value.front();
    Missions().Deliveries.ForceMissionStart(delivery);
    Play("pass 0.5; shot delivery_ride.png");
    GiveUp("delivery.png");
    Play("click MissionFailureWindow/Ok; wait no MissionFailureWindow");

    Missions().Pursuits.ForceMissionStart(Missions().Pursuits.AvailableMissions().front()->ID());
    GiveUp("pursuit.png");
    Play("click MissionFailureWindow/Ok; wait no MissionFailureWindow");

    Missions().FastTracks.StartMission("oldtown_alleys");
    Play("tap M; wait MapWindow; expect BikeType/'Street, Cross'");
    Client().LocalizationSystem->ChangeLanguage("ko-KR");
    Play("expect BikeType/'스트리트, 크로스'; tap M; wait no MapWindow");
    Client().LocalizationSystem->ChangeLanguage("en-US");
    GiveUp("track.png");

    Missions().StuntMissions.StartMission("village_square");
    WaitUntil("the show has begun", [] { return Missions().StuntMissions.ActiveMission().Value() != nullptr; });
    GiveUp("stunts.png");
    Play("click MissionFailureWindow/Ok; wait no MissionFailureWindow");

    Play("put at BeforeDealer; pass 1; ride to DealerStart; wait AcceptMissionWindow; click Accept; wait "
         "BikeDelivery/'100%'");
    GiveUp("bike.png");
}
}
