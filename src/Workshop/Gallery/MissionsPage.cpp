// The gallery's page "Missions": the windows around a mission, each in several forms. Only its template names this
// class.

#include "Analytics/AppMetricaAnalytics.h"
#include "Client/ClientComponent.h"
#include "Client/LocalStorage/LocalDataStorage.h"
#include "Client/Missions/Campaign/CampaignPlaces.h"
#include "Client/Missions/Campaign/Windows/CampaignMainWindow.h"
#include "Client/Missions/Follow/CurrentFollowMissionUi.h"
#include "Client/Missions/Offer/AcceptMissionWindow.h"
#include "Client/Missions/Offer/FollowMissionInfoWindow.h"
#include "Client/Missions/Windows/MissionCancelWindow.h"
#include "Client/Missions/Windows/MissionFailureWindow.h"
#include "Client/Missions/Windows/MissionRewardsWindow.h"
#include "Client/StuntMissionSystem/SceneStuntMissionData.h"
#include "Client/StuntMissionSystem/StuntMissionWindows.h"
#include "Client/StuntMissionSystem/StuntMissionWrapper.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Engine/Reactive/Streams.h"
#include "WebContent/Content.h"
#include "Workshop/Gallery/GalleryPlayer.h"

namespace Game
{
namespace
{
// FoodDelivery serves both the failure and the cancel window; Pursuit serves the first offer and
// the second failure.
const MissionName FoodDelivery{"quest_delivery_title", "quest_delivery_title_type_food"};
const MissionName Pursuit{"quest_pursuit_title"};

// Offers() calls this inside lambdas, so the text is looked up when a widget asks for it and not
// when the offers are built.
std::string TextOf(std::string_view key)
{
    return LocalizationSystem::Client().LocalizationSystem->TextOf(key);
}

// Four offers that differ in what they leave out, so that the window is seen with and without each
// part: the pursuit has no LifeSeconds, the fast track has no BaseReward, and only the pursuit has
// a BonusReward.
std::vector<MissionOffer> Offers()
{
    using enum SimpleMapMarkerKind;
    // Only the markers of the bike delivery use these two points. The stunt zone has four corners
    // of its own, a rectangle of 100 by 80 in x and z.
    const Vector3 start{-90, 0, -40};
    const Vector3 end{110, 0, 70};
    // The lifetimes cover different lengths: 754 seconds are 12:34, 600 are ten minutes, and 20000
    // are 5 hours, 33 minutes and 20 seconds.
    return {
        {.Type = MissionType::CampaignFollow,
         .Name = Pursuit,
         .DescriptionCode = "quest_startscreen_text_pursuit",
         .BaseReward = {{"soft", 400}},
         .BonusReward = {{"hard", 5}},
         .Widgets = {CarefulTargetWidgetParams{}, DurationWidgetParams{90}, BonusRewardWidgetParams{{"soft", 120}}},
         .Markers = {{Follow}}},
        {.Type = MissionType::Stunt,
         .Name = {"quest_stunter_title"},
         .DescriptionCode = "quest_startscreen_text_stunter",
         .BaseReward = {{"like", 12}},
         .LifeSeconds = 754,
         .Widgets = {StuntPointsWidgetParams{450},
                     BikeTypeWidgetParams{[] { return TextOf("cross"); }, "quest_stunter_mototype"},
                     DurationWidgetParams{125}, StuntTypeWidgetParams{"legs"}},
         .Markers = {{.Kind = StuntZone, .Points = {{-50, 0, -40}, {50, 0, -40}, {50, 0, 40}, {-50, 0, 40}}}}},
        {.Type = MissionType::FastTrack,
         .Name = {"quest_controlpoints_title"},
         .DescriptionCode = "quest_startscreen_text_controlpoints",
         .LifeSeconds = 20000,
         .Widgets = {BikeTypeWidgetParams{[] { return TextOf("street") + ", " + TextOf("cross"); },
                                          "quest_controlpoints_mototype"},
                     DurationWidgetParams{75}, FastTrackDepthWidgetParams{3, 8},
                     BonusRewardSimpleWidgetParams{{"soft", 25}}},
         .Markers = {{FastTrack}}},
        {.Type = MissionType::BikeDelivery,
         .Name = {"quest_motodelivery_title"},
         .DescriptionCode = "quest_startscreen_text_motodelivery",
         .BaseReward = {{"soft", 350}},
         .LifeSeconds = 600,
         .Widgets = {BikeDeliveryMissionWidgetParams{3}, BikeDeliveryMissionCheckPointsWidgetParams{6},
                     DurationWidgetParams{150}, BonusRewardSimpleWidgetParams{{"soft", 20}}},
         .Markers = {{DeliveryStart, start}, {Checkpoint, end}}},
    };
}

// Every place answers CampaignDelivery, whatever the kind of the mission that Campaigns() puts
// there. The return type is written as Game::MissionType because the method of the same name hides
// the type inside the class.
class GalleryCampaignPlace final : public CampaignMissionSceneData
{
    OBJECT_TYPE(GalleryCampaignPlace)

    Game::MissionType MissionType() const override { return MissionType::CampaignDelivery; }
};
DESCRIBE_TYPE(GalleryCampaignPlace, CampaignMissionSceneData);

/// Those of the game data. One mission is completed in the first, and the others are locked.
std::vector<CampaignData> Campaigns(const Content& content, std::span<const Ref<GalleryCampaignPlace>> places)
{
    // Read with at(), so a kind in the game data that is not listed here throws instead of passing
    // as some other mission.
    const std::map<std::string_view, MissionType> kinds{{"delivery", MissionType::CampaignDelivery},
                                                        {"follow", MissionType::CampaignFollow},
                                                        {"stunt", MissionType::CampaignStunt}};
    std::vector<CampaignData> campaigns;
    // empty() is evaluated before the element goes in, so it is true for the first chain alone.
    // Chain points into the content, which therefore has to outlive the result; the same holds for
    // Terms below.
    for (const WebContent::CampaignMissionChains& chain : content.CampaignMissionChains)
        campaigns.push_back({.Chain = &chain, .IsUnlocked = campaigns.empty()});
    for (const WebContent::CampaignMissions& terms : content.CampaignMissions)
    {
        // Chains are numbered from 1 and found by their position in the table: chain 2 is
        // campaigns[1]. A number outside the table throws. All chains have to be in the list
        // before this loop starts.
        std::vector<CampaignMission>& missions = campaigns.at(terms.Chain - 1).MissionsData;
        // Taken before the push, while the size still counts only the earlier missions of this
        // chain.
        const bool isFirst = missions.empty();
        // The size read in here is also the one before the push. It spreads missions over the
        // places: with three places, the missions of chain 1 get places 1, 2 and 0, then 1 again.
        // It also leaves the first two missions of each chain unlocked. The first has no bonus,
        // and in chain 1 it is the completed one.
        missions.push_back(std::make_shared<CampaignMissionData>(
            CampaignMissionData{.MissionType = kinds.at(terms.Kind),
                                .Id = terms.Code,
                                .Terms = &terms,
                                .Place = places[(terms.Chain + missions.size()) % places.size()],
                                .BaseReward = {"soft", 120},
                                .BonusRewards = isFirst ? std::vector<RewardMoney>() : PriceOf(terms.RewardResolve),
                                .IsUnlocked = missions.size() < 2,
                                .AlreadyCompleted = isFirst && terms.Chain == 1}));
    }
    return campaigns;
}

// OnStarted sets up what the windows read, then gives each button its window. Most buttons go
// through ShowInTurn with forms that are built once, at the start; the stunt mission is built anew
// at each click. OnDisabled closes the windows while _player and _localData still exist.
class MissionsPage final : public ClientComponent
{
    OBJECT_TYPE(MissionsPage)

private:
    void OnStarted() override
    {
        // First of all, because the lines below already use the user and the content of Client().
        _player.emplace();
        // The page keeps the storage itself and hands the asset only its address.
        ClientDependenciesAsset::Instance().LocalDataStorage = &_localData.emplace();
        // The analytics are initialised and told of the user before the asset gets them.
        _analytics->Init({}).AddTo(Disposables());
        _analytics->SetUser(*Client().User, *Client().Content);
        ClientDependenciesAsset::Instance().Analytics = _analytics;
        Client()
            .WindowManager->SubscribeToUserActiveState(Streams::Return(UserActiveState::InCity))
            .AddTo(Disposables());

        // The follow panel stands still in one state: its resolver answers 74 each time, so the
        // time does not run down, and the detection stays at 60 percent.
        _follow->Init({}).AddTo(Disposables());
        _follow->Info().SetTimeResolver([] { return 74; });
        _follow->Info().SetBonus(36);
        _follow->SetState(FollowState::InDetectionArea);
        _follow->SetDetectionPercent(0.6f);

        // The first four clicks show the four offers in their order, and the fifth shows the
        // pursuit again.
        ShowInTurn<AcceptMissionWindow>(_offer, Offers());
        ShowInTurn<FollowMissionInfoWindow>(_pursuit, {{{}, 400, 120, 90, true}});
        // The first form lists three soft rewards, 240, 85 and 70. The second is that of a
        // campaign, with two currencies and a next mission always at hand.
        ShowInTurn<MissionRewardsWindow>(
            _reward, {{"quest_delivery_title",
                       {{"quest_reward", "soft", 240},
                        {"quest_reward_timebonus", "soft", 85},
                        {"quest_reward_mechanismbonus", "soft", 70}}},
                      {.MissionTitleCode = "quest_pursuit_title",
                       .Rewards = {{"quest_reward", "soft", 400}, {"quest_rewardscreen_campaignbonus", "hard", 5}},
                       .IsCampaignMission = true,
                       .HaveNextMission = [] { return true; }}});
        ShowInTurn<MissionFailureWindow>(_failure, {{FoodDelivery, "quest_failscreen_reson_timer"},
                                                    {Pursuit, "quest_failscreen_reson_toclose", true}});
        // The campaigns are built here once. Copies of the form share their missions, which are
        // held by shared pointers. The callback for a mission does nothing.
        ShowInTurn<CampaignMainWindow>(
            _campaign, {{Campaigns(*Client().Content, _campaignPlaces), 1, [](const CampaignMission&) {}}});
        ShowInTurn<MissionCancelWindow>(_cancel, {{FoodDelivery, "quest_delivery_cancel"}});
        // Not through ShowInTurn, since the offer depends on the time of the click.
        _stunt->Clicked().Subscribe([this] { ShowStuntMission(); }).AddTo(Disposables());
        ShowInTurn<StuntMissionSuccessWindow>(_stuntReward, {{12, 7}});
    }

    // Builds the offer from the zone in the scene and from the player's clock. The zone gives the
    // mission's id and also goes into the wrapper that the window gets.
    void ShowStuntMission() const
    {
        constexpr int LifeSeconds = 754;
        // The last argument is a point in time and not a length: if the server's clock stands at
        // 1000 seconds, the offer ends at 1754.
        const auto offer =
            std::make_shared<UserStuntMissions::StuntMission>(_player->ServerTime(),
                                                              StuntMissionDTO{.missionId = _stuntZone->MissionId(),
                                                                              .timer = 125,
                                                                              .baseRewardLike = 12,
                                                                              .bikeType = "cross",
                                                                              .stuntCategory = "legs"},
                                                              _player->ServerTime().GetTimeSec() + LifeSeconds);
        Client().WindowManager->Show<StuntMissionAcceptWindow>(
            {std::make_shared<StuntMissionWrapper>(offer, *_stuntZone)});
    }

    // The base class comes last, after the windows have closed. With no window manager there is
    // nothing to close, and only the base class's step is left.
    void OnDisabled() override
    {
        // They report as they close, which needs the player.
        if (Client().WindowManager)
            Client().WindowManager->CloseAllWindowsImmediately();
        ClientComponent::OnDisabled();
    }

    /// Each click shows the next of the forms.
    template <class T>
    void ShowInTurn(const Ref<Button>& button, std::vector<typename T::Params> forms)
    {
        // The handler owns the forms and its counter, so each button keeps its own place and
        // starts again with the page. It is mutable because the counter moves. The list must not
        // be empty, as its size is the divisor.
        button->Clicked()
            .Subscribe(
                [forms, next = size_t()]() mutable { Client().WindowManager->Show<T>(forms[next++ % forms.size()]); })
            .AddTo(Disposables());
    }

    Ref<AppMetricaAnalytics> _analytics;
    Ref<CurrentFollowMissionUi> _follow;
    Ref<Button> _offer;
    Ref<Button> _pursuit;
    Ref<Button> _reward;
    Ref<Button> _failure;
    Ref<Button> _cancel;
    Ref<Button> _campaign;
    Ref<Button> _stunt;
    Ref<Button> _stuntReward;
    // Read at each click on _stunt, for the mission's id and for the wrapper.
    Ref<SceneStuntMissionData> _stuntZone;
    // Campaigns() takes a remainder by the number of places, so at least one is needed once the
    // game data has a campaign mission.
    std::vector<Ref<GalleryCampaignPlace>> _campaignPlaces;

    // Declared before _localData and so destroyed after it.
    std::optional<GalleryPlayer> _player;
    /// Remembers how far the campaigns are scrolled.
    std::optional<LocalDataStorage> _localData;
};
// _player and _localData are missing here because OnStarted makes them.
DESCRIBE_TYPE(MissionsPage, Component, FIELD(_analytics), FIELD(_follow), FIELD(_offer), FIELD(_pursuit),
              FIELD(_reward), FIELD(_failure), FIELD(_cancel), FIELD(_campaign), FIELD(_stunt), FIELD(_stuntReward),
              FIELD(_stuntZone), FIELD(_campaignPlaces));
}
}
