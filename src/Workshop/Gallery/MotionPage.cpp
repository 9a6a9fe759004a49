/*
 * Keeps several looping movements going at once to show the engine's animation, tweens and sound.
 * The figure's loop runs between a tween and its animator: WalkRound starts a turn, the end of the
 * turn sets "Seated", and leaving the state of the animator's first signal starts the next turn.
 * The handlebar and the coins run on endless tweens, and OnFrame carries values from the animator
 * and the slider to the grip and the sound.
 */
#include "Engine/Animation/Animator.h"
#include "Engine/Animation/TwoBoneIk.h"
#include "Engine/Audio/AudioSource.h"
#include "Engine/Canvas/Slider.h"
#include "Engine/Scene/Instantiate.h"
#include "Engine/Tween/Tweens.h"
#include "Runtime/Game.h"

namespace Game
{
/// A figure walks a round, sits down, holds a swinging handlebar and waves; coins fly; a slider revs an engine.
class MotionPage final : public Component
{
    OBJECT_TYPE(MotionPage)

private:
    static constexpr float RoundSeconds = 4;
    static constexpr int CoinCount = 12;
    static constexpr float CoinSeconds = 3;
    static constexpr float CoinPopSeconds = 0.3f;

    void OnStarted() override
    {
        // Throws if the animator has no signal. Without this subscription the figure would walk a
        // single round.
        _figure->FindSignals().at(0)->Left().Subscribe([this](StateMoment) { WalkRound(); }).AddTo(_subscriptions);
        WalkRound();
        // 32 degrees one way in 1.1 seconds and the same way back, so a full swing takes 2.2.
        Tweens::RotateLocal(*_handlebar, {0, 32, 0}, 1.1f, RotateMode::LocalAxisAdd)
            .SetEase(Ease::InOutSine)
            .SetLoops(Tween::Endless, LoopType::Yoyo);
        // Each coin starts further along its loop, which spreads them evenly: 3 seconds over 12
        // coins is 0.25 apart, so coin 5 starts at 1.25.
        for (int coin = 0; coin < CoinCount; ++coin)
            LaunchCoin().GoTo(CoinSeconds * coin / CoinCount, true);
    }

    void OnFrame() override
    {
        // The animation itself decides when the hand holds on, through its "Grip" value.
        _grip->SetWeight(_figure->GetFloat("Grip"));
        _engineTone->SetPitch(_throttle->Value());
    }

    void WalkRound()
    {
        _figure->SetBool("Seated", false);
        // A full turn relative to the present angle, so each round ends where it began.
        Tweens::RotateLocal(*_round, {0, -360, 0}, RoundSeconds, RotateMode::LocalAxisAdd)
            .SetEase(Ease::Linear)
            .OnCompleted([figure = _figure] { figure->SetBool("Seated", true); });
    }

    Tween LaunchCoin()
    {
        Transform& coin = Instantiate(*_coin, {.Parent = &GetSceneObject()}).GetTransform();
        // The first point is the start, and the path leads through the others; an empty list
        // throws here.
        coin.SetLocalPosition(_coinPath.at(0));
        const std::vector<Vector3> ahead(_coinPath.begin() + 1, _coinPath.end());
        // All parts share one span of 3 seconds. The coin grows in the first 0.3 and shrinks to
        // nothing from 2.7 on, which hides its jump back to the start when the loop repeats.
        return TweenSequence()
            .Append(Tweens::Path(Tweens::LocalPositionOf(coin), ahead, CoinSeconds, PathShape::Smooth)
                        .SetEase(Ease::Linear))
            .Insert(
                0, Tweens::RotateLocal(coin, {0, 720, 0}, CoinSeconds, RotateMode::FastBeyond360).SetEase(Ease::Linear))
            .Insert(0, Tweens::Scale(coin, Vector3::One, CoinPopSeconds).SetEase(Ease::OutBack))
            .Insert(CoinSeconds - CoinPopSeconds, Tweens::Scale(coin, Vector3::Zero, CoinPopSeconds))
            .SetLoops(Tween::Endless);
    }

    /// The figure hangs on this and walks as it turns.
    Ref<Transform> _round;
    Ref<Animator> _figure;
    Ref<TwoBoneIk> _grip;
    Ref<Transform> _handlebar;
    Ref<SceneObject> _coin;
    std::vector<Vector3> _coinPath;
    Ref<Slider> _throttle;
    Ref<AudioSource> _engineTone;
    DisposableGroup _subscriptions;
};

DESCRIBE_TYPE(MotionPage, Component, FIELD(_round), FIELD(_figure), FIELD(_grip), FIELD(_handlebar), FIELD(_coin),
              FIELD(_coinPath), FIELD(_throttle), FIELD(_engineTone));
}
