#pragma once

#include "Client/ClientInitializableComponent.h"
#include "Client/UI/Localization/PhraseValue.h"

namespace Engine
{
class Label;
}

namespace Game
{
class Timer;
class TweenAnimation;

struct NotificationViewParams
{
    /// A phrase key, or a finished text.
    std::string Message;
    PhraseValues Values;
};

/// The look of one kind of notice. It is seen while it is initialised.
class NotificationView : public ClientInitializableComponent<NotificationViewParams>
{
    GAME_COMPONENT(NotificationView, NotificationViewParams)

    /// Fires when a notice has stood long enough, counted from the subscription.
    static Observable<> NotificationComplete();

private:
    void Init() override;

    Ref<Label> _message;
    Ref<TweenAnimation> _showAnim;
};

class NotificationWithTimeView final : public NotificationView
{
    OBJECT_TYPE(NotificationWithTimeView)

    void InitializeTimer(double seconds);

private:
    Ref<Timer> _timer;
};

class NotificationWithBackground final : public NotificationView
{
    OBJECT_TYPE(NotificationWithBackground)

    /// The background goes with the notice.
    void PlayShowBackgroundTween();

private:
    Ref<SceneObject> _background;
    Ref<TweenAnimation> _visibleBackgroundTween;
};
}
