// The gallery's page "Garage": the tiles of rewards, and the windows that the room does not open. Only its template
// names this class.

#include "Client/ClientComponent.h"
#include "Client/Rewards/MoneyPreviewWindow.h"
#include "Client/Rewards/RewardsController.h"
#include "Client/UI/Garage/FilterBikesWindow.h"
#include "Client/UI/Windows/IWindowManager.h"
#include "Engine/Reactive/Streams.h"
#include "Workshop/Gallery/GalleryPlayer.h"

namespace Game
{
namespace
{
// Nine models in all. Money comes twice, in soft and in hard, and nitro three times, once for each
// of its slot types; the other kinds stand once.
std::vector<RewardModelBase> OneOfEachKind()
{
    using enum CustomizationSlotType;
    return {MoneyRewardModel{"soft", 500},
            MoneyRewardModel{"hard", 5, true},
            BikeStuntRewardModel{"swallow"},
            BikeColorRewardModel{2, 11},
            BikeFlagRewardModel{3},
            BikeRewardModel{6},
            BikeNitroRewardModel{2, NitroFireColor},
            BikeNitroRewardModel{6, NitroTraceShape},
            BikeNitroRewardModel{9, NitroTraceColor}};
}

class GaragePage final : public ClientComponent
{
    OBJECT_TYPE(GaragePage)

private:
    void OnStarted() override
    {
        // The player is made before anything below reads Client().
        _player.emplace();
        Client()
            .WindowManager->SubscribeToUserActiveState(Streams::Return(UserActiveState::InGarage))
            .AddTo(Disposables());

        // Not to be pressed: a preview needs a world.
        _rewards.HandleRewards(OneOfEachKind(), *_tiles, false).AddTo(Disposables());
        // The two buttons work alike: each click opens its window afresh with the same fixed
        // values.
        _money->Clicked()
            .Subscribe([] { Client().WindowManager->Show<MoneyPreviewWindow>({"soft", 500}); })
            .AddTo(Disposables());
        _filter->Clicked()
            .Subscribe([] { Client().WindowManager->Show<FilterBikesWindow>({{"street", "sport"}}); })
            .AddTo(Disposables());
    }

    Ref<SceneObject> _tiles;
    Ref<Button> _money;
    Ref<Button> _filter;

    std::optional<GalleryPlayer> _player;
    // Built together with the page, so before OnStarted fills _player. As it is declared after
    // _player, it is also destroyed before it.
    RewardsController _rewards{Client(), nullptr, nullptr};
};
// Lists the references that no code here assigns. _player and _rewards are made in code and stay
// out.
DESCRIBE_TYPE(GaragePage, Component, FIELD(_tiles), FIELD(_money), FIELD(_filter));
}
}
