// The gallery's page "Missions": the windows around a mission, each in several forms. Only its template names this
// class.

#include "Analytics/AppMetricaAnalytics.h"
#include "Client/ClientComponent.h"
#include "Client/Missions/Windows/MissionCancelWindow.h"
#include "Client/Missions/Windows/MissionFailureWindow.h"
#include "Client/Missions/Windows/MissionRewardsWindow.h"
#include "Engine/Reactive/Streams.h"
#include "Workshop/Gallery/GalleryPlayer.h"

namespace Game
{
namespace
{
const MissionName FoodDelivery{"quest_delivery_title", "quest_delivery_title_type_food"};
const MissionName Pursuit{"quest_pursuit_title"};

class MissionsPage final : public ClientComponent
{
    OBJECT_TYPE(MissionsPage)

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

        ShowInTurn<MissionRewardsWindow>(
            _reward, {{"quest_delivery_title",
                       {{"quest_reward", "soft", 240},
                        {"quest_reward_timebonus", "soft", 85},
                        {"quest_reward_mechanismbonus", "soft", 70}}},
                      {.MissionTitleCode = "quest_pursuit_title",
                       .Rewards = {{"quest_reward", "soft", 400}, {"quest_rewardscreen_campaignbonus", "hard", 5}},
                       .IsCampaignMission = true,
                       .HaveNextMission = true}});
        ShowInTurn<MissionFailureWindow>(_failure, {{FoodDelivery, "quest_failscreen_reson_timer"},
                                                    {Pursuit, "quest_failscreen_reson_toclose", true}});
        ShowInTurn<MissionCancelWindow>(_cancel, {{FoodDelivery, "quest_delivery_cancel"}});
    }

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
        button->Clicked()
            .Subscribe(
                [forms, next = size_t()]() mutable { Client().WindowManager->Show<T>(forms[next++ % forms.size()]); })
            .AddTo(Disposables());
    }

    Ref<AppMetricaAnalytics> _analytics;
    Ref<Button> _reward;
    Ref<Button> _failure;
    Ref<Button> _cancel;

    std::optional<GalleryPlayer> _player;
};
DESCRIBE_TYPE(MissionsPage, Component, FIELD(_analytics), FIELD(_reward), FIELD(_failure), FIELD(_cancel));
}
}
