// The gallery's page "Panels": what stands beside the map. Only its template names this class.

#include "Analytics/AppMetricaAnalytics.h"
#include "Client/ClientComponent.h"
#include "Client/Collectables/CollectablesPanels.h"
#include "Client/Missions/Offer/MissionPanel.h"
#include "Client/UI/Windows/IWindowManager.h"
#include "Engine/Base/Time.h"
#include "Engine/Reactive/Streams.h"
#include "Shared/User/Diff.h"
#include "Shared/User/Parts/UserCollectables.h"
#include "WebContent/Content.h"
#include "WebContent/Records/MechanismRecords.h"
#include "Workshop/Gallery/GalleryPlayer.h"

namespace Game
{
namespace
{
// Shows two things side by side, the collectables with their details and a mission in progress.
// Both are set up once at the start, after the player, the analytics and the user's state.
class PanelsPage final : public ClientComponent
{
    OBJECT_TYPE(PanelsPage)

private:
    void OnStarted() override
    {
        // Made first, since the next lines and both Show methods read the user or the content of
        // Client().
        _player.emplace();
        // Only when the analytics are initialised and know the user does the asset get them.
        _analytics->Init({}).AddTo(Disposables());
        _analytics->SetUser(*Client().User, *Client().Content);
        ClientDependenciesAsset::Instance().Analytics = _analytics;
        Client()
            .WindowManager->SubscribeToUserActiveState(Streams::Return(UserActiveState::InCity))
            .AddTo(Disposables());
        ShowCollectables();
        ShowMission();
    }

    // The windows close before the base class's step, while _player still holds its value.
    void OnDisabled() override
    {
        // The question reports as it closes, which needs the player.
        if (Client().WindowManager)
            Client().WindowManager->CloseAllWindowsImmediately();
        ClientComponent::OnDisabled();
    }

    void ShowMission()
    {
        // The end is fixed when the panel is set up, and each call counts down to it. After 80
        // seconds the difference is -5, and the panel gets 0.
        const auto timeLeft = [end = Time::Now() + 75] { return std::max(end - Time::Now(), 0.0); };
        // The widget takes the first mechanism of the game data, so there has to be one. The two
        // lines differ on purpose: the first has a share of 0.8 beside its text, the second has a
        // caption and a distance. Rejecting only hides the panel's object.
        _mission
            ->Init({.Offer = {.Name = {"quest_delivery_title", "quest_delivery_title_type_food"},
                              .DescriptionCode = "quest_startscreen_text_delivery",
                              .BaseReward = RewardMoney{"soft", 240},
                              .BonusReward = RewardMoney{"soft", 500},
                              .Widgets = {MechanismInfoViewParams{Client().Content->Mechanisms.First()->Id}}},
                    .TimeLeft = timeLeft,
                    .Lines = {{.Icon = "icons/Parcel", .Value = [] { return "80%"; }, .Share = [] { return 0.8f; }},
                              {"icons/Pin", "map_mission_stop", 1, [] { return "340 m"; }}},
                    .OnRejectCallback = [this] { _mission->GetSceneObject().SetActive(false); }})
            .AddTo(Disposables());
    }

    void ShowCollectables()
    {
        // The finds are written to the user as a diff, before the views are set up. Badges 1, 2
        // and 5 are in it and 3 and 4 are not, so the finds do not simply run on from the first.
        Diff found;
        found.collectables.emplace().availableCollectables = std::vector<CodeEntry>{
            {"oldtown_badge_1"}, {"oldtown_badge_2"}, {"oldtown_badge_5"}, {"oldtown_helmet_1"}, {"oldtown_helmet_2"}};
        Client().User->Collectables().ApplyDiff(found);

        _overview->Init({"oldtown"}).AddTo(Disposables());
        _details->Init({{"oldtown"}}).AddTo(Disposables());
        // StartWith() puts one event ahead of the clicks, so the details open at once and again at
        // each click.
        _overview->Clicked().StartWith().Subscribe([this] { _details->Show(); }).AddTo(Disposables());
    }

    Ref<AppMetricaAnalytics> _analytics;
    Ref<MissionPanel> _mission;
    Ref<UICollectablesOverviewView> _overview;
    Ref<UICollectablesDetailedView> _details;
    // Lives until the page is destroyed, and so is still there in OnDisabled.
    std::optional<GalleryPlayer> _player;
};

DESCRIBE_TYPE(PanelsPage, Component, FIELD(_analytics), FIELD(_mission), FIELD(_overview), FIELD(_details));
}
}
