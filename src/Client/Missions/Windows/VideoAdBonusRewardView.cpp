#include "Client/Missions/Windows/VideoAdBonusRewardView.h"

#include "Client/Tutorial/Gate/TutorialGate.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Engine/Canvas/Button.h"
#include "Engine/Canvas/Label.h"
#include "Shared/User/Parts/UserVideoAdsController.h"
#include "Shared/User/PlayerRules.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_ENUM(AdvertState, Unavailable, Available, Ready)
DESCRIBE_TYPE(VideoAdBonusRewardView, Component, FIELD(_watchButton), FIELD(_offerText), FIELD(_looks));
DESCRIBE_TYPE(VideoAdContainerView, Component, FIELD(_videoAdBonusReward));

void VideoAdBonusRewardView::Init()
{
    const auto& [code, amount] = InputParams();
    const int bonus = Client().User->VideoAdsController().MissionAdvertBonus(code, amount);
    const bool isWhole = bonus == PlayerRules::AdvertBonus(*Client().Content, amount);
    const float multiplier = Client().Content->VideoAdSettings->RewardMultiplier;
    Client()
        .LocalizationSystem
        ->Localize(_offerText, isWhole ? "quest_reward_advert" : "quest_reward_advert_rest",
                   {isWhole ? PhraseValue(multiplier) : PhraseValue(bonus)})
        .AddTo(Disposables());

    const auto showAdvertState = [this] { Show(Client().User->VideoAdsController().GetAdvertState()); };
    if (Client().Tutorial->IsAllowedOnStep(TutorialIndex::Nitro))
        showAdvertState();
    else
    {
        Show(AdvertState::Unavailable);
        Client().Tutorial->UnblockOnStep(TutorialIndex::Nitro).Subscribe(showAdvertState).AddTo(Disposables());
    }

    _watchButton->Clicked()
        .Subscribe([this] {
            Show(AdvertState::Unavailable);
            _watched.Execute();
        })
        .AddTo(Disposables());
}

void VideoAdBonusRewardView::Show(AdvertState state)
{
    _looks.Show(state);
    _watchButton->SetInteractable(state == AdvertState::Ready);
}

void VideoAdContainerView::Init()
{
    _isWatched = false;
    _videoAdBonusReward->Watched().Subscribe([this] { _isWatched = true; }).AddTo(Disposables());
    _videoAdBonusReward->Init(InputParams()).AddTo(Disposables());
}
}
