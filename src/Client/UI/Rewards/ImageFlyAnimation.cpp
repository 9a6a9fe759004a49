#include "Client/UI/Rewards/ImageFlyAnimation.h"

#include "Client/UI/Icons/IconBinding.h"
#include "Engine/Reactive/ReactiveCommand.h"
#include "Engine/Tween/Tweens.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(ImageFlyAnimation, Component, FIELD(_path), FIELD(_image), FIELD(_countLabel),
              FIELD(_coinsFlyEffectPreset), FIELD(_visibleText), FIELD(_notVisibleText));

void ImageFlyAnimation::Init()
{
    const Params& flight = InputParams();
    _data = _coinsFlyEffectPreset->GetDataEffect(flight.WindowCoinsFlyEffectType);
    _pathPoints.clear();
    for (const Ref<Transform>& point : _path)
        _pathPoints.push_back(point->Position());
    if (flight.EndPosition)
        _pathPoints.push_back(flight.EndPosition->Position());

    IconBinding::Show(*_image, Client().Content->Money, flight.MoneyCode).AddTo(Disposables());
    if (flight.IsVisibleText)
        _countLabel->SetText(flight.Label);
    RestartEither(flight.IsVisibleText, _visibleText, _notVisibleText);
    AtDispose([this] {
        _sequence.Clear();
        // Or the next showing would begin with the icon of a flight that was cut short.
        if (_image)
            _image->GetTransform().SetLocalScale(Vector3::Zero);
    });
}

Observable<> ImageFlyAnimation::Play()
{
    Transform& image = _image->GetTransform();
    _image->GetRect().SetSize(_data.StartSize);
    image.SetLocalScale(Vector3::Zero);
    image.SetLocalPosition(Vector3::FromXY(_data.StartPosition));

    const auto finished = std::make_shared<ReactiveCommand<>>();
    _sequence = TweenSequence()
                    .Append(Tweens::Scale(image, Vector3::One, _data.DurationScaleAppearances))
                    .AppendInterval(_data.DelayBeforeMovement)
                    .Append(Tweens::Path(Tweens::PositionOf(image), _pathPoints, _data.DurationMove))
                    .Insert(_data.DurationMove, Tweens::Scale(image, Vector3::Zero, _data.DurationScaleDisappearances))
                    .SetUnscaledTime() // its window is modal, and must not hold the player for as long as a pause
                    .OnCompleted([finished] {
                        finished->Execute();
                        finished->Dispose();
                    });
    return *finished;
}
}
