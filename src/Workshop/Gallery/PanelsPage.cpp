// The gallery's page "Panels": what stands beside the map. Only its template names this class.

#include "Analytics/AppMetricaAnalytics.h"
#include "Client/BikeDeliveryMissions/BikeDeliveryViews.h"
#include "Client/ClientComponent.h"
#include "Client/Collectables/CollectablesPanels.h"
#include "Client/UI/Windows/IWindowManager.h"
#include "Engine/Reactive/Streams.h"
#include "Shared/User/Diff.h"
#include "Shared/User/Parts/UserBikeDeliveryMissions.h"
#include "Shared/User/Parts/UserCollectables.h"
#include "WebContent/Content.h"
#include "WebContent/Records/SideMissionRecords.h"
#include "Workshop/Gallery/GalleryPlayer.h"

namespace Game
{
namespace
{
class PanelsPage final : public ClientComponent
{
    OBJECT_TYPE(PanelsPage)

private:
    void OnStarted() override
    {
        _player.emplace();
        _analytics->Init({}).AddTo(Disposables());
        _analytics->SetUser(*Client().User, *Client().Content);
        ClientDependenciesAsset::Instance().Analytics = _analytics;
        Client()
            .WindowManager->SubscribeToUserActiveState(Streams::Return(UserActiveState::InCity))
            .AddTo(Disposables());
        ShowCollectables();
        ShowBikeDelivery();
    }

    void OnDisabled() override
    {
        // The question reports as it closes, which needs the player.
        if (Client().WindowManager)
            Client().WindowManager->CloseAllWindowsImmediately();
        ClientComponent::OnDisabled();
    }

    void ShowBikeDelivery()
    {
        const auto ride = std::make_shared<BikeDeliveryMission>(*Client().Content->BikeDeliveryMissions.First(),
                                                                BikeDeliveryRoute{.CheckPointsCount = 4},
                                                                &Client().User->BikeDeliveryMissions());
        ride->CollectCheckpoint();
        ride->ApplyDamage(20);
        _bikeDelivery->Init({ride, [this] { _bikeDelivery->GetSceneObject().SetActive(false); }}).AddTo(Disposables());
    }

    void ShowCollectables()
    {
        Diff found;
        found.collectables.emplace().availableCollectables = std::vector<CodeEntry>{
            {"oldtown_badge_1"}, {"oldtown_badge_2"}, {"oldtown_badge_5"}, {"oldtown_helmet_1"}, {"oldtown_helmet_2"}};
        Client().User->Collectables().ApplyDiff(found);

        _overview->Init({"oldtown"}).AddTo(Disposables());
        _details->Init({{"oldtown"}}).AddTo(Disposables());
        _overview->Clicked().StartWith().Subscribe([this] { _details->Show(); }).AddTo(Disposables());
    }

    Ref<AppMetricaAnalytics> _analytics;
    Ref<BikeDeliveryMissionActiveView> _bikeDelivery;
    Ref<UICollectablesOverviewView> _overview;
    Ref<UICollectablesDetailedView> _details;
    std::optional<GalleryPlayer> _player;
};

DESCRIBE_TYPE(PanelsPage, Component, FIELD(_analytics), FIELD(_bikeDelivery), FIELD(_overview), FIELD(_details));
}
}
