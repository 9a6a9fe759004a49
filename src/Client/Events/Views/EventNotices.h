#pragma once

#include "Client/ClientInitializableComponent.h"

namespace Engine
{
class Button;
class Image;
class Label;
}

namespace Game
{
class DataRelatedTimer;
class DistrictsConfig;
class EventModel;
class TweenAnimation;
class TweenMove;

/// The picture of the event's kind, as the riding display shows it.
[[nodiscard]] Disposable ShowNotificationIcon(Image& image, const EventModel& event);

/// For whoever looks for the place of an event that has none.
void TellThatItCountsAnywhere(const EventModel& event);

struct EventStartAttentionInHUDViewParams
{
    /// Called with the event that is told of. May be none.
    std::function<void(const EventModel&)> ShowMapWindowDelegate;
    Ref<Game::DistrictsConfig> DistrictsConfig;
};

/// Tells that an event is about to start, and counts down to it; also where, if one has to be there. A click leads to
/// the map.
class EventStartAttentionInHUDView final : public ClientInitializableComponent<EventStartAttentionInHUDViewParams>
{
    GAME_COMPONENT(EventStartAttentionInHUDView, EventStartAttentionInHUDViewParams)

    /// Tells of it in place of the one before, until the event starts or ends.
    void Show(const std::shared_ptr<EventModel>& currentEvent);
    void Hide();

private:
    void Init() override;
    std::string NameOf(const EventModel& event) const;
    void OnNotificationClick();

    Ref<TweenAnimation> _showWidgetTween;
    Ref<TweenAnimation> _hideWidgetTween;
    // These move the text alone.
    Ref<TweenAnimation> _showNotificationTween;
    Ref<TweenAnimation> _hideNotificationTween;
    Ref<Button> _showMapButton;
    Ref<Image> _icon;
    Ref<Label> _notificationText;
    Ref<DataRelatedTimer> _timer;

    std::shared_ptr<EventModel> _event;
    DisposableSlot _text;
    DisposableGroup _attentionDisposables;
};

/// A notice of a running event, "templates/events/Notice". It needs no `Init`. That of the start is
/// "templates/events/StartedNotice"; only there the picture can be changed and sent away.
class EventMissionNotificationView final : public Component
{
    OBJECT_TYPE(EventMissionNotificationView)

    /// With the timer it hides itself, counted from the latest call.
    void Play(bool timerHideEnabled);
    /// Plays with the picture of that event, and the timer.
    void PlayFor(const EventModel& event);
    /// Before the notice hides itself, the picture leaves it for `place`. Delivers when it is there.
    Observable<> MoveIconTo(Vector3 place);
    /// The picture stays in the notice after all.
    void KeepIcon() const;
    void Hide();

private:
    Ref<TweenAnimation> _tweenAnimationActive;
    Ref<TweenAnimation> _tweenAnimationDeactive;
    Ref<Image> _icon;
    Ref<TweenMove> _moveIconTween;
    /// Seconds.
    float _activeDuration = 4;

    DisposableSlot _iconLoad;
    DisposableSlot _hideTimer;
};
using EventMasteryMissionNotificationView = EventMissionNotificationView;
}
