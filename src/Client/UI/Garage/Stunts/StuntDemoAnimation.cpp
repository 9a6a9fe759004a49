/*
 * Hangs the player's bike and rider on a stage of their own and poses them for a chosen stunt.
 * Show builds the stage and asks the spawner for a bike; once that bike arrives, TakeOff puts both
 * animators in the air in the stance. Play swaps in the stunt's clips and sets its button, and the
 * stance returns after the pose has been held. What belongs to one showing is kept in _showing, so
 * that Hide takes it down in one go.
 */
#include "Client/UI/Garage/Stunts/StuntDemoAnimation.h"

#include "Client/Player/Bike/Skin/AnimatorParameters.h"
#include "Client/Player/Bike/Skin/BikeAnimationController.h"
#include "Client/Player/Bike/Skin/PlayerBikeSkin.h"
#include "Client/Player/Character/PlayerCharacterSkin.h"
#include "Client/Player/Character/PlayerCharacterView.h"
#include "Client/Player/IStuntClipSource.h"
#include "Client/Player/PlayerFactories.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Reactive/Streams.h"
#include "Engine/Scene/Instantiate.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(StuntDemoAnimation, Component, FIELD(_stageTemplate));
DESCRIBE_TYPE(StuntDemoStage, Component, FIELD(BikeSpawnRoot), FIELD(Camera));

void StuntDemoAnimation::Init()
{
    // Made once, this serves each later Show; the filter skips the times when the spawner has no
    // bike.
    _spawner.Bike()
        .Filter([](Ref<PlayerBike> bike) { return bike != nullptr; })
        .Subscribe([this] { TakeOff(); })
        .AddTo(Disposables());
    AtDispose([this] { Hide(); });
}

void StuntDemoAnimation::Show(int bikeId)
{
    Hide();
    // A return to the stance still pending from the last showing would cut short a pose of this
    // one.
    _endOfPose.Clear();
    InputParams().HideHud().AddTo(_showing);
    const Ref<SceneObject> scenery = &Instantiate(*_stageTemplate, {.Parent = &GetSceneObject()});
    const StuntDemoStage& stage = *scenery->Find<StuntDemoStage>();
    _spawner.Init({InputParams().Factories, InputParams().Player, stage.BikeSpawnRoot, stage.Camera, true})
        .AddTo(_showing);
    // After the spawner, whose bike must be back in its pool by then.
    Disposable::FromAction([scenery] {
        // The stage is a child of this object and may already have gone with it.
        if (scenery)
            scenery->Destroy();
    }).AddTo(_showing);
    _spawner.Spawn(bikeId);
}

std::vector<Ref<BikeAnimationController>> StuntDemoAnimation::Animations() const
{
    const Ref<PlayerCharacterSkin> rider = _spawner.Rider() ? _spawner.Rider()->View().Skin().Value() : nullptr;
    if (!rider || !_spawner.Skin())
        return {};
    // The rider's controller stays last: Play looks for the pose triggers on the back one.
    return {&_spawner.Skin()->GetBikeAnimationController(), &rider->GetBikeAnimationController()};
}

void StuntDemoAnimation::TakeOff()
{
    for (const Ref<BikeAnimationController>& animation : Animations())
    {
        animation->SetAnimatorActive(true);
        animation->SetInAir(true);
    }
    SetStunt(AnimatorParameters::StuntStance);
}

void StuntDemoAnimation::SetStunt(int stuntId) const
{
    for (const Ref<BikeAnimationController>& animation : Animations())
        animation->SetStuntButton(stuntId);
}

Observable<> StuntDemoAnimation::Play(const std::string& stuntCode)
{
    const PlayerFactories& factories = *InputParams().Factories;
    const std::vector<Ref<BikeAnimationController>> animations = Animations();
    if (animations.empty() || !factories.World().Content->Stunts.Contains(stuntCode))
        return Streams::Return();

    const Ref<PlayerBike> bike = _spawner.Bike().Value();
    if (const auto clips = factories.StuntClipSource->GetStuntClips({{0, stuntCode}}, bike->Id()))
    {
        bike->OverrideClips(clips->Bike);
        _spawner.Rider()->OverrideClips(clips->Character);
        Stop(); // a pose that is still held makes way
        SetStunt(AnimatorParameters::FirstStuntButton);
        // Whichever trigger of the rider is entered first starts the hold of 0.8 s; First drops
        // the later ones.
        Observable<StateMoment> poseReached;
        for (const auto& pose : animations.back()->GetAnimator()->FindSignals<StuntDemoTrigger>())
            poseReached = poseReached.Merge(pose->Entered());
        _endOfPose =
            poseReached.First().Delay(LoopTime).Subscribe([this] { SetStunt(AnimatorParameters::StuntStance); });
    }
    // Counted from the call, not from the pose: one reached after 0.3 s ends at 1.1 s, within the
    // 1.5 s. Without clips the same time passes.
    return Streams::Timer(RunTime);
}

void StuntDemoAnimation::Stop() const
{
    SetStunt(AnimatorParameters::StuntStance);
    for (const Ref<BikeAnimationController>& animation : Animations())
        animation->InterruptStunt();
}
}
