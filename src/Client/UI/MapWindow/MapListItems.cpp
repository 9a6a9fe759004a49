/*
 * Fills the rows of the activity list. The shared `Init` sets up the distance, the tracker button
 * and the tracking state, then calls `Show`, in which a mission or an event row fills its own
 * part. Subscriptions and nested parts go into the row's `Disposables`, so they end together with
 * its present content.
 */
#include "Client/UI/MapWindow/MapListItems.h"

#include "Client/Events/Board/EventInfoView.h"
#include "Client/Missions/MarkerPointTracker.h"
#include "Client/Missions/Offer/MissionWindowWidgetFactory.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/UI/Currency/MoneyView.h"
#include "Client/UI/Localization/LocalizationHelper.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/Map/MapEventPointMark.h"
#include "Client/UI/MapWindow/MapLegendView.h"
#include "Client/UI/Timers/Timer.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Canvas/Button.h"
#include "Engine/Canvas/Label.h"
#include "Shared/Events/EventModel.h"

namespace Game
{
DESCRIBE_DERIVED(MissionListItem, ListCell, FIELD(_distanceText), FIELD(_trackerButton), FIELD(_trackingEnabled),
                 FIELD(_trackingNotEnabled));
DESCRIBE_TYPE(MapMissionListItem, MissionListItem, FIELD(_sign), FIELD(_title), FIELD(_reward), FIELD(_life),
              FIELD(_timer), FIELD(_facts));
DESCRIBE_TYPE(MapEventItem, MissionListItem, FIELD(_info), FIELD(_detailsButton));

void MissionListItem::Init()
{
    const auto& [entry, surface] = InputParams();
    // Own copies for the handlers below, which keep the activity alive without reaching back into
    // the row's params.
    const std::shared_ptr<const IMapActivity> activity = entry.Activity;
    const Ref<MarkerPointTracker> tracker = surface.Tracker;
    // A mission always counts as having a place. An event without one shows neither distance nor
    // tracker button.
    const bool hasPlace = !entry.Event || HasPlace(*entry.Event);
    _distanceText->GetSceneObject().SetActive(hasPlace);
    _trackerButton->GetSceneObject().SetActive(hasPlace);
    // Measured once for each `Init`; the text does not follow the player as he moves.
    _distanceText->SetText(LocalizationSystem::LocalizationHelper()->GetDistanceMetersUIBetweenPoints(
        surface.Player->WorldPosition(), activity->Position()));

    _trackerButton->Clicked()
        .Subscribe([tracker, activity] { tracker->TryTrackActivity(*activity); })
        .AddTo(Disposables());
    tracker->TrackedPointCode()
        .Subscribe([this, activity](const std::optional<std::string>& code) {
            // An empty code equals no id, so while nothing is tracked the row shows the state for
            // not tracked.
            RestartEither(code == activity->ID(), _trackingEnabled, _trackingNotEnabled);
        })
        .AddTo(Disposables());
    Show(entry);
}

void MapMissionListItem::Show(const MapActivityEntry& entry)
{
    const MissionOffer& offer = entry.Offer;
    _sign->Init(entry.Sign).AddTo(Disposables());
    Client().LocalizationSystem->Localize(_title, entry.TitleCode).AddTo(Disposables());
    // Without a reward the view is hidden and not initialised, so whatever it held before does not
    // show.
    _reward->GetSceneObject().SetActive(offer.BaseReward.has_value());
    if (offer.BaseReward)
        _reward->Init(*offer.BaseReward).AddTo(Disposables());

    // A missing life and one of zero or less are treated alike: the object that holds the timer is
    // hidden.
    _life->SetActive(offer.LifeSeconds.value_or(0) > 0);
    _timer->SetCountdown(offer.LifeSeconds.value_or(0));
    Disposable::Of(_timer.Get()).AddTo(Disposables());
    for (const MissionWindowWidget& fact : offer.Widgets)
        _facts->Create(fact).AddTo(Disposables());
}

Observable<std::shared_ptr<EventModel>> MapEventItem::OnClicked()
{
    // The event is read when this is called, not at the click, so the row must have been
    // initialised before, and the stream keeps giving that same event.
    return _detailsButton->Clicked().Map([event = InputParams().Entry.Event] { return event; });
}

// The entry must hold an event, since it is dereferenced unchecked. The scroller names this row's
// template only for entries that have one.
void MapEventItem::Show(const MapActivityEntry& entry)
{
    _info->Init({entry.Event, false}).AddTo(Disposables());
    // A mastery is ridden wherever one is, so there is no gathering place to tell of.
    _detailsButton->GetSceneObject().SetActive(entry.Event->Kind() != EventKind::Mastery);
}
}
