#include "Client/UI/Chat/ChatItemView.h"

#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Canvas/Label.h"
#include "Engine/Reactive/ClockStreams.h"

namespace Game
{
DESCRIBE_TYPE(ChatItemView, Component, FIELD(_label), FIELD(_appearTween), FIELD(_fadeTween));

void ChatItemView::Init()
{
    _label->SetText(InputParams().Text);
    Streams::Timer(InputParams().VisibleDuration).Subscribe([this] { Fade(); }).AddTo(Disposables());
}

float ChatItemView::CellSize() const
{
    return UiRect::Of(*this).ExtraSize().Y;
}

void ChatItemView::Appear()
{
    RestartEither(true, _appearTween, _fadeTween);
}

void ChatItemView::Fade()
{
    RestartAsObservable(_fadeTween).Subscribe([this] { _faded.Execute(); }).AddTo(Disposables());
}
}
