/*
 * Shows two kinds of notice: one in the riding display that an event is coming, and short ones
 * during an event. The first ties its countdown, icon and subscriptions to
 * `_attentionDisposables`, which `Show` and `Hide` clear, so nothing of an earlier event acts on a
 * later one. The second plays a pair of animations and may hide itself by a timer kept in
 * `_hideTimer`.
 */
#include "Client/Events/Views/EventNotices.h"

#include "Client/Districts/DistrictTexts.h"
#include "Client/UI/Icons/IconBinding.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/Localization/TextLabelExtensions.h"
#include "Client/UI/Notices/NotificationWindow.h"
#include "Client/UI/Timers/DataRelatedTimer.h"
#include "Client/UI/TweenKit/Kinds/TweenMove.h"
#include "Client/UI/Windows/IWindowManager.h"
#include "Engine/Canvas/Button.h"
#include "Engine/Canvas/Image.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Reactive/Streams.h"
#include "Shared/Events/EventModel.h"
#include "WebContent/Records/EventRecords.h"

namespace Game
{
DESCRIBE_TYPE(EventStartAttentionInHUDView, Component, FIELD(_showWidgetTween), FIELD(_hideWidgetTween),
              FIELD(_showNotificationTween), FIELD(_hideNotificationTween), FIELD(_showMapButton), FIELD(_icon),
              FIELD(_notificationText), FIELD(_timer));
DESCRIBE_TYPE(EventMissionNotificationView, Component, FIELD(_tweenAnimationActive), FIELD(_tweenAnimationDeactive),
              FIELD(_icon), FIELD(_moveIconTween), FIELD(_activeDuration));

Disposable ShowNotificationIcon(Image& image, const EventModel& event)
{
    return IconBinding::ShowOf(image, std::string(event.EventType().Preset), &EventPreset::IconNotification);
}

void TellThatItCountsAnywhere(const EventModel& event)
{
    // The title goes in as a phrase, not as finished text, so it is localized together with the
    // hint.
    GetNotificationWindow()->InfoNotifier("events_anywhere_hint", {PhraseValue::Phrase(event.EventType().TitlePhrase)});
}

void EventStartAttentionInHUDView::Init()
{
    Hide();
    AtDispose([this] {
        _attentionDisposables.Clear();
        _text.Clear();
    });
    _showMapButton->Clicked().Subscribe([this] { OnNotificationClick(); }).AddTo(Disposables());
}

void EventStartAttentionInHUDView::Show(const std::shared_ptr<EventModel>& currentEvent)
{
    // Must come first: otherwise the start or end of the earlier event would still call `Hide` and
    // take away the new notice.
    _attentionDisposables.Clear();
    _event = currentEvent;
    RestartEither(true, _showNotificationTween, _hideNotificationTween);
    RestartEither(true, _showWidgetTween, _hideWidgetTween);
    ShowNotificationIcon(*_icon, *currentEvent).AddTo(_attentionDisposables);
    _timer->Init({[currentEvent] { return currentEvent->TimeLeft(); }}).AddTo(_attentionDisposables);

    const auto withName = [this, currentEvent](const std::string& status) {
        return Format("{0} {1}", status, NameOf(*currentEvent));
    };
    // Who comes into the city after the notice hears of the event before it has a place.
    const auto showText = [this, withName] {
        // Assigned to a slot, so a rebuilt text takes the place of the earlier one instead of
        // competing with it for the label.
        _text =
            TextLabelExtensions::LocalizeThrough(_notificationText, Client().Content, "events_hud_notific", withName);
    };
    // The text has to be built anew once the event gets a place, because `NameOf` reads the
    // position. What is watched is just whether there is a place, not which one.
    Streams::Watch([currentEvent] { return currentEvent->Position() == EventModel::NoPosition; })
        .Subscribe(showText)
        .AddTo(_attentionDisposables);
    Streams::Merge(currentEvent->Started(), currentEvent->Disposed())
        .Subscribe([this] { Hide(); })
        .AddTo(_attentionDisposables);
}

std::string EventStartAttentionInHUDView::NameOf(const EventModel& event) const
{
    const LocalizationSystem& phrases = *Client().LocalizationSystem;
    const std::string title = phrases.TextOf(event.EventType().TitlePhrase);
    // Those that leave the player to other things enlist everyone, wherever they are.
    const std::string place = event.AllowOtherActivities()
                                  ? "events_anywhere"
                                  : DistrictPhraseAt(event.Position(), InputParams().DistrictsConfig, *Client().User);
    // With the title "Sprint" and the district "Harbour" this gives "Sprint · Harbour"; without a
    // place phrase the title stands alone, with no separator.
    return place.empty() ? title : Format("{0} · {1}", title, phrases.TextOf(place));
}

void EventStartAttentionInHUDView::Hide()
{
    // Also drops a pending return of the text after the map, which would otherwise play on a
    // hidden widget. `_event` is kept.
    _attentionDisposables.Clear();
    RestartEither(false, _showWidgetTween, _hideWidgetTween);
}

void EventStartAttentionInHUDView::OnNotificationClick()
{
    // The text is put away and the map requested before the wait below begins, so that the wait
    // concerns the time after the map. It fires once, when no full-screen window is on top, and is
    // dropped if the notice is hidden or replaced first.
    RestartEither(false, _showNotificationTween, _hideNotificationTween);
    if (InputParams().ShowMapWindowDelegate && _event)
        InputParams().ShowMapWindowDelegate(*_event);
    // After the map the text is back, as a countdown alone says nothing.
    Client()
        .WindowManager->TopFullScreenWindow()
        .First([](const Ref<Window>& top) { return !top; })
        .Subscribe([this] { RestartEither(true, _showNotificationTween, _hideNotificationTween); })
        .AddTo(_attentionDisposables);
}

void EventMissionNotificationView::Play(bool timerHideEnabled)
{
    // An earlier timer must not cut this showing short. With a duration of 4 seconds, timed calls
    // at 0 and 3 hide the notice at 7, not at 4; a call without the timer stays until `Hide`.
    _hideTimer.Clear();
    RestartEither(true, _tweenAnimationActive, _tweenAnimationDeactive);
    if (timerHideEnabled)
        _hideTimer = Streams::Timer(_activeDuration).Subscribe([this] { Hide(); });
}

void EventMissionNotificationView::PlayFor(const EventModel& event)
{
    _iconLoad = ShowNotificationIcon(*_icon, event);
    // The picture may still be on its way from an earlier `MoveIconTo`. The move is stopped before
    // the position is reset, or it would go on overwriting it.
    _moveIconTween->Kill();
    _icon->GetRect().SetAnchoredPosition({});
    Play(true);
}

Observable<> EventMissionNotificationView::MoveIconTo(Vector3 place)
{
    // The target differs from call to call, so it is set before the restart.
    _moveIconTween->SetEndValue(place);
    return RestartAsObservable(_moveIconTween);
}

void EventMissionNotificationView::KeepIcon() const
{
    _moveIconTween->Rewind();
}

void EventMissionNotificationView::Hide()
{
    // When hidden by hand, the timer must not play the hiding animation a second time later.
    _hideTimer.Clear();
    RestartEither(false, _tweenAnimationActive, _tweenAnimationDeactive);
}
}
