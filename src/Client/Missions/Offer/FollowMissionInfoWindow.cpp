/*
 * Fills a window about one pursuit from its parameters, once for each showing, and closes it by
 * either button. Accepting just closes, as the click itself is the signal that is passed on, while
 * the close button has to raise a rejection by hand.
 */
#include "Client/Missions/Offer/FollowMissionInfoWindow.h"

#include "Client/UI/Localization/AmountText.h"
#include "Client/UI/Map/SimpleMap.h"
#include "Client/UI/Timers/TimeSpanExtensions.h"

namespace Game
{
DESCRIBE_TYPE(FollowMissionInfoWindow, Window, FIELD(_mapView), FIELD(_acceptButton), FIELD(_durationLabel),
              FIELD(_baseRewardLabel), FIELD(_bonusRewardLabel), FIELD(_carefulTarget));

void FollowMissionInfoWindow::Init()
{
    AnalyticsWindow::Init();
    const Params& pursuit = InputParams();
    _mapView->Init({.Center = pursuit.Position, .Markers = {{SimpleMapMarkerKind::Follow, pursuit.Position}}})
        .AddTo(Disposables());
    _baseRewardLabel->SetText(AmountText(pursuit.BaseReward));
    Localize(_bonusRewardLabel, "quest_pursuit_bonuslimit", {pursuit.BonusReward});
    _durationLabel->SetText(TimeSpanExtensions::LocalizedShortTimeFormat(pursuit.DurationSeconds));
    _carefulTarget->SetActive(pursuit.IsCarefulTarget);
    OnClick(_acceptButton, [this] { Close(); });
}

void FollowMissionInfoWindow::OnCloseButtonClicked()
{
    // Sent before Close, so that it goes out while this showing still lasts.
    _rejected.Execute();
    Close();
}
}
