#include "Client/ClientComponent.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Canvas/Button.h"
#include "Engine/Reactive/ClockStreams.h"

namespace Game
{
/// A tile of the gallery's page "Animations": it plays to and fro, and from the start when it is clicked.
class GalleryStep final : public ClientComponent
{
    OBJECT_TYPE(GalleryStep)

private:
    static constexpr float TurnSeconds = 1.4f;

    void OnStarted() override
    {
        GetSceneObject().Find<Button>()->Clicked().Subscribe([this] { _animation->Restart(); }).AddTo(Disposables());
        if (_playsByItself)
            Streams::Interval(TurnSeconds).StartWith().Subscribe([this] { Turn(); }).AddTo(Disposables());
    }

    void Turn()
    {
        _isForward = !_isForward;
        _isForward ? _animation->PlayForward() : _animation->PlayBackwards();
    }

    Ref<TweenAnimation> _animation;
    bool _playsByItself = true;
    bool _isForward = false;
};

DESCRIBE_TYPE(GalleryStep, Component, FIELD(_animation), FIELD(_playsByItself));
}
