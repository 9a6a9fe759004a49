/*
 * Implements the effects shown over the riding scene. The flying text, the crash cover and the
 * veil each play an animation and dispose themselves when it ends, which the crash cover starts
 * only after the respawn. The name is driven from outside instead: its owner gives it a position
 * and a distance, while its own late frame fades it according to whether it is covered.
 */
#include "Client/UI/Effects/EffectViews.h"

#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Random.h"
#include "Engine/Base/Time.h"
#include "Engine/Canvas/Canvas.h"
#include "Engine/Canvas/Image.h"
#include "Engine/Canvas/Label.h"
#include "Runtime/Utils.h"

namespace Game
{
DESCRIBE_TYPE(EffectFlyingTextView, Component, FIELD(_textLabel), FIELD(_minAngle), FIELD(_maxAngle), FIELD(_duration),
              FIELD(_targetPositionY));
DESCRIBE_TYPE(EffectBikeCrashView, Component, FIELD(_tweenAnimationCrash), FIELD(_tweenAnimationReset));
DESCRIBE_TYPE(EffectVeilView, Component, FIELD(_veil), FIELD(_clearing));
DESCRIBE_TYPE(EffectNickNameView, Component, FIELD(_maxDistanceShowEffect), FIELD(_nickNameLabel), FIELD(_fade));

void EffectFlyingTextView::Show(int value)
{
    // A value of 12 gives "-12" with a smaller per cent sign behind it.
    constexpr std::string_view TextFormat = "-{0}<size=60%>%</size>";
    constexpr float Tolerance = 0.0001f;

    // A rise still under way would go on moving the label, and its end would dispose the view in
    // the middle of the new one.
    _rise.Dispose();
    SetHeight(0);
    GetTransform().SetLocalRotation(Quaternion::FromEuler(0, 0, Random::Shared().Range(_minAngle, _maxAngle)));
    _textLabel->SetText(Format(TextFormat, value));
    _rise = Utils::Fade(0, _targetPositionY, _duration, Tolerance)
                .Subscribe([this](float height) { SetHeight(height); }, [this] { Dispose(); })
                .AddTo(Disposables());
}

void EffectFlyingTextView::SetHeight(float height) const
{
    _textLabel->GetRect().SetAnchoredPosition({0, height});
}

void EffectBikeCrashView::OnSpawnEffect(Vector3)
{
    // A cover for the whole screen has no use for the point of the event, so it goes to its
    // anchor.
    UiRect::Of(*this).SetAnchoredPosition({});
}

void EffectBikeCrashView::Show(const Observable<>& respawned)
{
    RestartEither(true, _tweenAnimationCrash, _tweenAnimationReset);
    // Only the next respawn counts; later ones must not start the reset again.
    respawned.First().Subscribe([this] { OnPlayerRespawned(); }).AddTo(Disposables());
}

void EffectBikeCrashView::OnPlayerRespawned()
{
    RestartEither(false, _tweenAnimationCrash, _tweenAnimationReset);
    // Disposing waits for the reset animation, or the cover would vanish at once.
    _tweenAnimationReset->WhenStopped().Subscribe([this] { Dispose(); }).AddTo(Disposables());
}

void EffectVeilView::OnSpawnEffect(Vector3)
{
    UiRect::Of(*this).SetAnchoredPosition({});
}

void EffectVeilView::Show(Color color)
{
    _veil->SetColor(color);
    RestartAsObservable(_clearing).Subscribe([this] { Dispose(); }).AddTo(Disposables());
}

void EffectNickNameView::Init()
{
    // A pooled view may still carry the state of its last rider. From zero alpha the new name
    // fades in.
    _isCovered = false;
    _fade->SetAlpha(0);
}

void EffectNickNameView::Show(std::string_view nickName)
{
    _nickNameLabel->SetPlainText(nickName);
}

void EffectNickNameView::RefreshPositionAndScalePanel(Vector3 screenPosition, float distance)
{
    constexpr float SmallestReadableScale = 0.35f;
    // With a limit of 100, a distance of 60 gives a scale of 0.4 and the name is shown; 70 gives
    // 0.3 and it is hidden.
    const float scale = 1 - Math::InverseLerp(0, _maxDistanceShowEffect, distance);
    const bool isReadable = scale >= SmallestReadableScale;
    _nickNameLabel->SetEnabled(isReadable);
    if (!isReadable)
        return;
    GetTransform().SetPosition(screenPosition);
    GetTransform().SetLocalScale(Vector3::One * scale);
}

std::optional<Rect> EffectNickNameView::ScreenRect() const
{
    return _nickNameLabel->IsEnabled() ? std::optional(_nickNameLabel->GetRect().WorldRect()) : std::nullopt;
}

void EffectNickNameView::OnLateFrame()
{
    constexpr float FadeSeconds = 0.25f;
    // The step follows the frame time: a frame of 0.05 seconds moves alpha by 0.2, so a full fade
    // takes five such frames.
    _fade->SetAlpha(Math::MoveTowards(_fade->Alpha(), _isCovered ? 0 : 1, Time::Delta() / FadeSeconds));
}
}
