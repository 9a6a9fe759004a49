/*
 * Fills and animates one notice, with variants that add a countdown or a background. The extras
 * rely on the base view's Disposables(), so they are started after Init and end together with the
 * notice.
 */
#include "Client/UI/Notices/NotificationView.h"

#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/Timers/Timer.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Canvas/Label.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Runtime/Extensions/SceneObjectExtensions.h"

namespace Game
{
DESCRIBE_TYPE(NotificationView, Component, FIELD(_message), FIELD(_showAnim));
DESCRIBE_TYPE(NotificationWithTimeView, NotificationView, FIELD(_timer));
DESCRIBE_TYPE(NotificationWithBackground, NotificationView, FIELD(_background), FIELD(_visibleBackgroundTween));

Observable<> NotificationView::NotificationComplete()
{
    constexpr float ShownSeconds = 3;
    // Every call makes a timer of its own; the view does not hide itself, and the subscriber has
    // to close the notice.
    return Streams::Timer(ShownSeconds);
}

void NotificationView::Init()
{
    ActivateUntilDisposed(GetSceneObject()).AddTo(Disposables());
    Client().LocalizationSystem->Localize(_message, InputParams().Message, InputParams().Values).AddTo(Disposables());
    RestartSafe(_showAnim);
}

void NotificationWithTimeView::InitializeTimer(double seconds)
{
    // Sets only the figures of the countdown. How long the notice stands is decided by
    // NotificationComplete.
    _timer->SetCountdown(seconds);
    Disposable::Of(_timer.Get()).AddTo(Disposables());
}

void NotificationWithBackground::PlayShowBackgroundTween()
{
    // The background is a separate object, so it needs its own activation and is switched off when
    // the notice is disposed.
    ActivateUntilDisposed(*_background).AddTo(Disposables());
    RestartSafe(_visibleBackgroundTween);
}
}
