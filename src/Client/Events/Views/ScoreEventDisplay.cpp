/*
 * Runs the display of a scored event, which first shows the player's points against a threshold
 * and later a list of riders. GainScore drives that change: it updates the threshold view, feeds
 * the list, and swaps the two once the limit is reached. SyncScore feeds only the list, even while
 * it is hidden, so it is up to date when it appears. The display has a full and a compact size,
 * and ShowSize plays whichever the flag asks for. On disposal, the points reached decide which
 * closing notice plays.
 */
#include "Client/Events/Views/ScoreEventDisplay.h"

#include "Client/Events/Views/EventNotices.h"
#include "Client/Events/Views/EventPositionsByScoresView.h"
#include "Client/UI/Localization/TextLabelExtensions.h"
#include "Client/UI/Timers/DataRelatedTimer.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Client/UI/Widgets/ProgressBars.h"
#include "Engine/Canvas/Image.h"
#include "Engine/Reactive/Streams.h"
#include "Engine/Tween/Tweens.h"
#include "Shared/Events/EventModel.h"
#include "Shared/User/User.h"

namespace Game
{
DESCRIBE_TYPE(TimerEventView, Component, FIELD(_timerLabel), FIELD(_fillTimerProgressBar));
DESCRIBE_TYPE(EventMinPointsThresholdView, Component, FIELD(_amountValueText), FIELD(_amountValueForFadeAnimationText),
              FIELD(_showTween), FIELD(_hideTween));
DESCRIBE_TYPE(ScoreEventDisplay, Component, FIELD(_icon), FIELD(_goalEventDescription), FIELD(_timerEventView),
              FIELD(_eventMinPointsThresholdView), FIELD(_eventPositionsByScoresView), FIELD(_notificationStartedView),
              FIELD(_notificationWaitingResultsView), FIELD(_notificationUnrankedView), FIELD(_showAllInfoEventTween),
              FIELD(_hideAllInfoEventTween), FIELD(_compactIcon), FIELD(_compactTimer), FIELD(_showCompactTween),
              FIELD(_hideCompactTween));

namespace
{
constexpr std::string_view PointsValueProgressFormat =
    "<size=36><color=#8A8D93>{0:N0}</color></size><size=36><color=#FFDD45> / {1:N0}</color></size>";
constexpr std::string_view PointsValueMaxRichedFormat =
    "<size=36><color=#FFDD45>{0:N0}</color><color=#FFDD45> / {1:N0}</color></size>";
}

void TimerEventView::Show(double secondsLeft, double duration) const
{
    // Whole seconds are cut off, so 9.8 shows as 9, and a negative rest shows as 0.
    const int seconds = std::max(0, static_cast<int>(secondsLeft));
    _timerLabel->SetText(std::to_string(seconds));
    // The bar uses the same whole seconds as the number, so both move together: 9 of 30 seconds
    // give 0.3. A duration of 0 gives an empty bar instead of a division by zero.
    _fillTimerProgressBar->SetPercent(duration > 0 ? static_cast<float>(seconds / duration) : 0);
}

void EventMinPointsThresholdView::Init()
{
    _currentPointsAmount = 0;
    // With a limit of 0 the threshold counts as reached from the start, and the text takes that
    // format at once.
    ShowAtOnce();
    AtDispose([this] { _fade.Clear(); });
    RestartEither(true, _showTween, _hideTween);
}

void EventMinPointsThresholdView::PlayAddPoints(int points, bool isFadeAnimation)
{
    // With a limit of 100, totals of 80 and then 120 are shown, but a later 150 is ignored and
    // "120 / 100" stays.
    if (LimitReached())
        return;
    // Set before any fade, because GainScore asks LimitReached right after this call and must not
    // wait for the tween.
    _currentPointsAmount = points;
    if (!isFadeAnimation)
        return ShowAtOnce();

    _amountValueForFadeAnimationText->SetText(FormattedPoints());
    const auto crossFade = [this](float share) {
        _amountValueText->SetAlpha(1 - share);
        _amountValueForFadeAnimationText->SetAlpha(share);
    };
    // At a share of 0.25 the old text has alpha 0.75 and the new one 0.25. At the end the new text
    // moves to the main label and the other is emptied, which is the state the next fade starts
    // from.
    _fade = Disposable(Tweens::Between(0, 1, AddedPointsFadeDuration, crossFade).OnCompleted([this] { ShowAtOnce(); }));
}

void EventMinPointsThresholdView::PlayHide() const
{
    RestartEither(false, _showTween, _hideTween);
}

std::string EventMinPointsThresholdView::FormattedPoints() const
{
    return Format(LimitReached() ? PointsValueMaxRichedFormat : PointsValueProgressFormat, _currentPointsAmount,
                  InputParams().MaxPoints);
}

void EventMinPointsThresholdView::ShowAtOnce()
{
    _amountValueText->SetText(FormattedPoints());
    _amountValueText->SetAlpha(1);
    _amountValueForFadeAnimationText->SetText("");
}

void ScoreEventDisplay::Init()
{
    const std::shared_ptr<const EventModel>& event = InputParams().Event;
    // Both the threshold and the list get this value, so the player enters the ranking with the
    // same total that reveals it.
    const int minScorePermit = event->Terms().MinScorePermit;
    // The end is told here because the points are gone right after.
    AtDispose([this, event] {
        // Only a display disposed in the event's last second or later tells of an end. One taken
        // down with 5 seconds left stays silent, as does a canceled event.
        if (event->TimeLeft() <= 1 && event->State().Value() != EventStates::Canceled)
            TellOfTheEnd();
    });
    ShowNotificationIcon(*_icon, *event).AddTo(Disposables());
    ShowNotificationIcon(*_compactIcon, *event).AddTo(Disposables());
    // The same display can be initialized again for another event, so the flag must not carry
    // over.
    _isBehindBest = false;
    ShowGoal();
    AtDispose([this] { _goal.Clear(); });
    // The time left serves as the duration too, so the bar starts practically full.
    _timerEventView->Show(event->TimeLeft(), event->TimeLeft());
    _compactTimer->Init({[event] { return event->TimeLeft(); }}).AddTo(Disposables());
    _eventMinPointsThresholdView->Init({minScorePermit}).AddTo(Disposables());
    _eventPositionsByScoresView->Init({Client().User->Username().Value(), minScorePermit}).AddTo(Disposables());
    _eventPositionsByScoresView->PlayHide();
    _notificationStartedView->PlayFor(*event);
    _isCompact = InputParams().IsCompact;
    // The full size has no icon to wait for, so its stream fires at once.
    const Observable<> due =
        _isCompact ? _notificationStartedView->MoveIconTo(_compactIcon->GetTransform().Position()) : Streams::Return();
    _sizeDue = due.Subscribe([this] { ShowSize(); });
    AtDispose([this] {
        // Cleared before the hide tweens, or an icon arriving late would bring the display back.
        _sizeDue.Clear();
        RestartEither(false, _showAllInfoEventTween, _hideAllInfoEventTween);
        RestartEither(false, _showCompactTween, _hideCompactTween);
    });
}

void ScoreEventDisplay::ShowGoal()
{
    _goal = TextLabelExtensions::Localize(_goalEventDescription, Client().Content,
                                          InputParams().Event->GoalDescriptionPhrase(), InputParams().GoalValues);
}

void ScoreEventDisplay::ShowRun(int points, int best)
{
    // A run of 30 against a best of 80 replaces the goal. At 80 the goal returns, since an equal
    // score is no longer behind, and further calls leave the text alone.
    if (points < best)
        _goal = TextLabelExtensions::Localize(_goalEventDescription, Client().Content, "events_hud_new_run",
                                              {points, best});
    else if (_isBehindBest)
        ShowGoal();
    // Written last, because the branch above needs to know how the previous call ended.
    _isBehindBest = points < best;
}

/// Too few points bring no result, which would leave who tried without a word.
void ScoreEventDisplay::TellOfTheEnd() const
{
    // With a limit of 100, a total of 100 announces the results, 40 says the player is unranked,
    // and 0 shows nothing.
    if (_eventMinPointsThresholdView->LimitReached())
        _notificationWaitingResultsView->Play(true);
    else if (_eventMinPointsThresholdView->HasPoints())
        _notificationUnrankedView->Play(true);
}

void ScoreEventDisplay::SetCompact(bool isCompact)
{
    // The exchange stores the new size and yields the old one, so asking for the present size
    // restarts no tween.
    if (std::exchange(_isCompact, isCompact) == isCompact)
        return;
    ShowSize();
    _notificationStartedView->KeepIcon();
}

void ScoreEventDisplay::ShowSize()
{
    // A size set by hand also cancels the one still waiting for the icon, which would otherwise
    // play the tweens a second time.
    _sizeDue.Clear();
    RestartEither(!_isCompact, _showAllInfoEventTween, _hideAllInfoEventTween);
    RestartEither(_isCompact, _showCompactTween, _hideCompactTween);
}

void ScoreEventDisplay::SyncScore(const std::string& username, int totalPoints) const
{
    _eventPositionsByScoresView->SyncScores(username, totalPoints, InputParams().IsFadeAnimation);
}

void ScoreEventDisplay::GainScore(const std::string& username, int totalPoints) const
{
    _eventMinPointsThresholdView->PlayAddPoints(totalPoints, InputParams().IsFadeAnimation);
    SyncScore(username, totalPoints);
    // The visibility check makes the swap happen once, while later gains still reach the list
    // above.
    if (!_eventMinPointsThresholdView->LimitReached() || _eventPositionsByScoresView->IsVisible())
        return;
    _eventMinPointsThresholdView->PlayHide();
    _eventPositionsByScoresView->PlayShow();
}
}
