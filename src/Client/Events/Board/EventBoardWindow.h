/*
 * Declares the window that lists events and the view of one card. The window makes an
 * `EventBoardCard` of each event, the scroller hands it to a view, and the view gives its event
 * back when clicked.
 */
#pragma once

#include "Client/Events/Board/GatheringPlaceWindow.h"
#include "Client/UI/Lists/GenericScroller.h"

namespace Game
{
class LocalizedText;

// What a card is built from; the view reads it as its `InputParams()`.
struct EventBoardCard
{
    std::shared_ptr<EventModel> Event;
    Ref<MarkerPointTracker> Tracker;
};

/// An event on the board. A click asks for its details.
class EventBoardView final : public GenericScrollerView<EventBoardCard, std::shared_ptr<EventModel>>
{
    OBJECT_TYPE(EventBoardView)

    Observable<std::shared_ptr<EventModel>> OnClicked() override;

private:
    void Init() override;

    Ref<EventInfoView> _info;
    Ref<Button> _detailsButton;
    Ref<Button> _trackButton;
    Ref<LocalizedText> _trackText;
    Ref<TweenAnimation> _trackedTween;
    Ref<TweenAnimation> _notTrackedTween;
};

/// Lists the events that can still be joined, the next first.
class EventBoardWindow final : public TypedWindow<EventBoardWindow, EventWindowContext>
{
    OBJECT_TYPE(EventBoardWindow)

    WindowTypes WindowType() const override { return WindowTypes::GarageWindow; }

private:
    void Init() override;
    void BuildList();

    GenericScroller<EventBoardView> _events;
    Ref<MoneyViews> _moneyViews;
    Ref<Button> _openSettingsButton;
    // One of these two is restarted at each rebuild of the list, by whether it has any cards.
    Ref<TweenAnimation> _eventsAvailableTween;
    Ref<TweenAnimation> _eventsUnavailableTween;
};
}
