/*
 * Draws one mission offer and turns the way the window ends into a single yes or no. Init first
 * arms a fallback "no" for disposal, then fills the texts, rewards, widgets, map and picture, and
 * last hooks up the two buttons. Both buttons and the close button lead to Answer. It shares the
 * _isAnswered flag with the fallback: whichever comes first sets it and reports, and the other
 * stays silent.
 */
#include "Client/Missions/Offer/AcceptMissionWindow.h"

#include "Client/Missions/Offer/MissionWindowWidgetFactory.h"
#include "Client/UI/Currency/MoneyView.h"
#include "Client/UI/Icons/IconBinding.h"
#include "Client/UI/Map/SimpleMap.h"
#include "Client/UI/Timers/Timer.h"
#include "Engine/Canvas/UiRect.h"

namespace Game
{
DESCRIBE_TYPE(AcceptMissionWindow, Window, FIELD(_missionTitleText), FIELD(_missionDescriptionText), FIELD(_mapView),
              FIELD(_picture), FIELD(_pictures), FIELD(_baseRewardView), FIELD(_bonusRewardView), FIELD(_life),
              FIELD(_lifeDurationView), FIELD(_widgetFactory), FIELD(_acceptButton), FIELD(_rejectButton));

void AcceptMissionWindow::Init()
{
    // First, so that an offer which cannot be drawn is declined too.
    _isAnswered = false;
    AtDispose([this] {
        // The flag is set before the listeners run, so nothing that they call can send a second
        // answer.
        if (!std::exchange(_isAnswered, true))
            _closeObserver.Execute(false);
    });
    AnalyticsWindow::Init();

    const MissionOffer& offer = InputParams();
    offer.Name.ShowIn(*_missionTitleText).AddTo(Disposables());
    Localize(_missionDescriptionText, offer.DescriptionCode);
    ShowReward(*_baseRewardView, offer.BaseReward);
    // A bonus of 0 is turned into none here, because ShowReward hides a view just for a missing
    // reward. A base reward of 0 is still drawn.
    ShowReward(*_bonusRewardView,
               offer.BonusReward && offer.BonusReward->Amount > 0 ? offer.BonusReward : std::nullopt);
    ShowLife();
    for (const MissionWindowWidget& widget : offer.Widgets)
        _widgetFactory->Create(widget).AddTo(Disposables());
    ShowMap();
    ShowPicture();

    OnClick(_acceptButton, [this] { Answer(true); });
    OnClick(_rejectButton, [this] { Answer(false); });
}

std::string AcceptMissionWindow::AnalyticsParameterPopUpID() const
{
    switch (MissionType())
    {
    case MissionType::Delivery: return "quest_delivery_start";
    case MissionType::Follow: return "quest_pursuit_start";
    case MissionType::Stunt: return "quest_stunt_start";
    case MissionType::FastTrack: return "quest_fast_track_start";
    case MissionType::BikeDelivery: return "quest_bike_delivery_start";
    case MissionType::CampaignDelivery: return "quest_campaign_delivery_start";
    case MissionType::CampaignFollow: return "quest_campaign_pursuit_start";
    case MissionType::CampaignStunt: return "quest_campaign_stunt_start";
    // The event kinds have no id here and get an empty one.
    default: return {};
    }
}

void AcceptMissionWindow::ShowReward(MoneyView& view, const std::optional<RewardMoney>& reward)
{
    view.GetSceneObject().SetActive(reward.has_value());
    if (reward)
        view.Init(*reward).AddTo(Disposables());
}

void AcceptMissionWindow::ShowLife()
{
    // An offer without a limit and one with 0 seconds look the same: the block is hidden.
    const int seconds = InputParams().LifeSeconds.value_or(0);
    _life->SetActive(seconds > 0);
    _lifeDurationView->SetCountdown(seconds);
    Disposable::Of(_lifeDurationView.Get()).AddTo(Disposables());
}

void AcceptMissionWindow::ShowMap()
{
    const MissionOffer& offer = InputParams();
    // The largest distance from the centre along each axis of the ground; Y holds the world's Z,
    // and height is ignored. With the centre at X 100, Z 50 and markers at 130, 40 and 80, 90 it
    // becomes 30, 40. A marker with points is measured by these and not by its own position.
    Vector2 reach;
    const auto include = [&](Vector3 place) {
        const Vector3 way = place - offer.MapCenter;
        reach = {std::max(reach.X, std::abs(way.X)), std::max(reach.Y, std::abs(way.Z))};
    };
    for (const SimpleMapMarker& marker : offer.Markers)
        if (marker.Points.empty())
            include(marker.Position);
        else
            std::ranges::for_each(marker.Points, include);
    _mapView->Init({offer.MapCenter, reach, offer.Markers}).AddTo(Disposables());
}

void AcceptMissionWindow::ShowPicture()
{
    const Ref<Sprite>* picture = _pictures.Find(MissionType());
    // The parent is switched, so whatever surrounds the picture goes with it when the kind has
    // none.
    UiRect::Of(*_picture).ParentRect()->GetSceneObject().SetActive(picture);
    IconBinding::Set(*_picture, picture ? *picture : nullptr);
}

void AcceptMissionWindow::Answer(bool isAccepted)
{
    if (std::exchange(_isAnswered, true))
        return;
    // The flag is already set, so a disposal during Close cannot send a "no" ahead of the real
    // answer.
    Close();
    _closeObserver.Execute(isAccepted);
}
}
