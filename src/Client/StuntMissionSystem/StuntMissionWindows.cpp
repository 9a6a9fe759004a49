/*
 * Fills two windows from their params: one offers a mission with its map and terms, the other
 * shows the likes it earned. The accept window leaves through its button, which runs the callback,
 * or through the close button, which reports a rejection. The success window first shows the plain
 * rewards and shows them multiplied once its advert view reports a watched advert.
 */
#include "Client/StuntMissionSystem/StuntMissionWindows.h"

#include "Client/Missions/Widgets/MissionWidgets.h"
#include "Client/Missions/Windows/VideoAdBonusRewardView.h"
#include "Client/StuntMissionSystem/SceneStuntMissionData.h"
#include "Client/StuntMissionSystem/StuntMissionWrapper.h"
#include "Client/UI/Localization/AmountText.h"
#include "Client/UI/Map/SimpleMap.h"
#include "Client/UI/Timers/Timer.h"
#include "Shared/User/Parts/UserVideoAdsController.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(StuntMissionAcceptWindow, Window, FIELD(_mapView), FIELD(_acceptButton), FIELD(_lifeTimeTimer),
              FIELD(_taskTimeTimer), FIELD(_bikeType), FIELD(_stuntCategory), FIELD(_baseReward));
DESCRIBE_TYPE(StuntMissionSuccessWindow, Window, FIELD(_baseReward), FIELD(_currentReward), FIELD(_videoAdBonusReward),
              FIELD(_advertBonusAddedTween), FIELD(_advertDependentObjects));

void StuntMissionAcceptWindow::Init()
{
    AnalyticsWindow::Init();
    const StuntMissionWrapper& mission = *InputParams().Mission;
    const SceneStuntMissionData& zone = *mission.SceneData();
    _mapView->Init({.Center = zone.Center(), .Markers = {zone.AsMarker()}}).AddTo(Disposables());

    const StuntMissionDTO& terms = mission.MetaModel().MissionData();
    // Two different times: this one is how long the offer still stands, the task time below is how
    // long the ride may take.
    _lifeTimeTimer->SetCountdown(mission.TimeLeft());
    Disposable::Of(_lifeTimeTimer.Get()).AddTo(Disposables());
    _taskTimeTimer->Init({Math::TruncateToInt(terms.timer)}).AddTo(Disposables());
    _bikeType->Init(mission.BikeType()).AddTo(Disposables());
    _stuntCategory->Init({terms.stuntCategory}).AddTo(Disposables());
    _baseReward->SetText(AmountText(terms.baseRewardLike));

    // The callback is copied into the handler, so it does not depend on the params once Close has
    // been called. It runs after Close, and an empty one is skipped.
    OnClick(_acceptButton, [this, callback = InputParams().Callback] {
        Close();
        if (callback)
            callback();
    });
}

void StuntMissionAcceptWindow::OnCloseButtonClicked()
{
    // Fired before Close, while the window's listeners are still there to hear it.
    _rejected.Execute();
    Close();
}

void StuntMissionSuccessWindow::Init()
{
    // Read once: an advert that becomes ready later does not bring these objects up.
    const bool isAdvertReady = Client().User->VideoAdsController().GetAdvertState() == AdvertState::Ready;
    for (const Ref<SceneObject>& object : _advertDependentObjects)
        object->SetActive(isAdvertReady);
    ShowRewards(1);
    // Subscribed before the view is initialised, so nothing it reports from then on is missed.
    _videoAdBonusReward->Watched()
        .Subscribe([this] {
            ShowRewards(Client().Content->VideoAdSettings->RewardMultiplier);
            RestartSafe(_advertBonusAddedTween);
        })
        .AddTo(Disposables());
    const std::string likes(Client().Content->UiSettings->LikeMoneyCode);
    // The view gets both rewards as one sum, whereas the labels show them apart.
    _videoAdBonusReward->Init({likes, InputParams().BaseReward + InputParams().CurrentReward}).AddTo(Disposables());
}

void StuntMissionSuccessWindow::ShowRewards(float multiplier) const
{
    // Each reward is rounded by itself, so the two labels need not add up to the rounded total: at
    // a multiplier of 1.3, 11 and 11 show as 14 and 14, while 22 would give 29.
    const auto times = [multiplier](int likes) {
        return AmountText(Math::RoundToInt(static_cast<float>(likes) * multiplier));
    };
    _baseReward->SetText(times(InputParams().BaseReward));
    _currentReward->SetText(times(InputParams().CurrentReward));
}
}
