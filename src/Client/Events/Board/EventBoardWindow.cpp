/*
 * Fills the board with a card for each available event, and rebuilds the list when the user's
 * events change. A card gets its event and the shared tracker: its track button calls the tracker,
 * and the code that the tracker publishes comes back to set the button's text and tween. A click
 * on the details goes through the list to the window, which opens the gathering place with the
 * context that it was given itself.
 */
#include "Client/Events/Board/EventBoardWindow.h"

#include "Client/Events/Board/EventInfoView.h"
#include "Client/Missions/MarkerPointTracker.h"
#include "Client/UI/Buttons/ButtonAnimation.h"
#include "Client/UI/Currency/MoneyViews.h"
#include "Client/UI/Localization/LocalizedText.h"
#include "Client/UI/Map/MapEventPointMark.h"
#include "Shared/User/Parts/UserEvents.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(EventBoardView, ListCell, FIELD(_info), FIELD(_detailsButton), FIELD(_trackButton), FIELD(_trackText),
              FIELD(_trackedTween), FIELD(_notTrackedTween));
DESCRIBE_TYPE(EventBoardWindow, Window, FIELD(_events), FIELD(_moneyViews), FIELD(_openSettingsButton),
              FIELD(_eventsAvailableTween), FIELD(_eventsUnavailableTween));

void EventBoardView::Init()
{
    const std::shared_ptr<EventModel> event = InputParams().Event;
    const Ref<MarkerPointTracker> tracker = InputParams().Tracker;
    _info->Init({event}).AddTo(Disposables());
    // An event without a place gives the tracker nowhere to lead, so its button is hidden.
    _trackButton->GetSceneObject().SetActive(HasPlace(*event));
    _trackButton->Clicked().Subscribe([event, tracker] { tracker->TryTrackActivity(*event); }).AddTo(Disposables());
    // One code is published for all cards, so each compares it with its own event; tracking
    // another event turns this card back.
    tracker->TrackedPointCode()
        .Subscribe([this, event](const MarkerPointTracker::Code& code) {
            const bool isTracked = code == event->ID();
            _trackText->SetKey(isTracked ? "events_board_untrack" : "events_board_track");
            // One that is only announced has nothing to lead to yet.
            const bool isOpen = event->State().Value() != EventStates::Announced;
            // The text follows the tracking alone. A tracked event that is still announced thus
            // reads "untrack" but plays the tween of one that is not tracked.
            RestartEither(isTracked && isOpen, _trackedTween, _notTrackedTween);
        })
        .AddTo(Disposables());
}

Observable<std::shared_ptr<EventModel>> EventBoardView::OnClicked()
{
    // The click itself carries no data, so the card's event is put in for the window.
    return _detailsButton->Clicked().Map([event = InputParams().Event] { return event; });
}

void EventBoardWindow::Init()
{
    _moneyViews->Init({{std::string(Client().Content->UiSettings->SoftMoneyCode)}}).AddTo(Disposables());
    OnClick(_openSettingsButton, InputParams().OpenSettings);
    const Observable<> changed = Client().User->Events().Updated().AsUnit().SampleAtEndOfFrame();
    // `StartWith` builds the list at once, without waiting for a first change.
    BetweenClicks(changed, GetSceneObject()).StartWith().Subscribe([this] { BuildList(); }).AddTo(Disposables());
    // The list is a plain member outside `Disposables()`, so it has to be ended by hand.
    AtDispose([this] { _events.Dispose(); });
    _events.Clicked()
        .Subscribe([this](const std::shared_ptr<EventModel>& event) {
            Client().WindowManager->Show<GatheringPlaceWindow>({event, InputParams()}).AddTo(Disposables());
        })
        .AddTo(Disposables());
}

void EventBoardWindow::BuildList()
{
    std::vector<EventBoardCard> cards;
    for (const std::shared_ptr<EventModel>& event : Client().User->Events().GetAvailableEvents())
        cards.push_back({event, InputParams().Surface.Tracker});
    // Has to come before the move below, after which `cards` can no longer be asked whether it is
    // empty.
    RestartEither(!cards.empty(), _eventsAvailableTween, _eventsUnavailableTween);
    _events.Init(std::move(cards));
}
}
