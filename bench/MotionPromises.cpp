/*
 * Times two kinds of motion through engine frames: 2,000 tweens against a plain loop that computes
 * the same path, and 100 figures that each blend two clips. Each benchmark builds its scene first
 * and then hands over to RunFramesAndReset, so the setup stays outside the timed loop. The
 * constants at the end register the benchmarks with their limits, a ratio of 2 and 1,000
 * microseconds.
 */
#include "Engine/Animation/Animator.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Records.h"
#include "Engine/Base/Time.h"
#include "Engine/Scene/SceneObject.h"
#include "Engine/Tween/Tweens.h"
#include "Promise.h"

using namespace Engine;

namespace
{
constexpr float FrameSeconds = 1.0f / 60;

void RunFramesAndReset(benchmark::State& state)
{
    for (auto _ : state)
        Loop::RunFrame(FrameSeconds);
    Loop::Reset();
}

constexpr int MoverCount = 2000;
constexpr Vector3 Goal{10, 20, 30};

float SecondsOf(int mover)
{
    return 1 + mover * 0.001f;
}

void MoveByTweens(benchmark::State& state)
{
    for (int mover = 0; mover < MoverCount; ++mover)
        Tweens::MoveLocal(SceneObject::Create("Mover").GetTransform(), Goal, SecondsOf(mover))
            .SetEase(Ease::InOutSine)
            .SetLoops(Tween::Endless, LoopType::Yoyo);
    RunFramesAndReset(state);
}

void MoveByHand(benchmark::State& state)
{
    struct Mover
    {
        Ref<Transform> Target;
        Vector3 From;
        Vector3 To;
        float Seconds;
        float Elapsed;
    };
    std::vector<Mover> movers;
    for (int mover = 0; mover < MoverCount; ++mover)
        movers.push_back({&SceneObject::Create("Mover").GetTransform(), {}, Goal, SecondsOf(mover)});

    const auto moveAll = [&movers] {
        const float delta = Time::Delta();
        for (Mover& mover : movers)
        {
            mover.Elapsed += delta;
            // One subtraction is enough while a frame is shorter than a round trip, which takes at
            // least 2 s. Keeping the remainder instead of going back to 0 keeps the period exact.
            if (mover.Elapsed >= 2 * mover.Seconds)
                mover.Elapsed -= 2 * mover.Seconds;
            // Elapsed / Seconds runs from 0 to 2, and this folds it into a way there and back: 0.5
            // gives 0.5, 1 gives 1, 1.5 gives 0.5 again. The cosine below eases it as a sine ease
            // does, so a t of 0.25 covers about 0.146 of the way.
            const float t = 1 - std::abs(mover.Elapsed / mover.Seconds - 1);
            mover.Target->SetLocalPosition(LerpUnclamped(mover.From, mover.To, (1 - std::cos(Math::Pi * t)) / 2));
        }
    };
    DisposableSlot moving;
    moving = Loop::Subscribe(Phase::Tweens, moveAll);
    RunFramesAndReset(state);
}

constexpr int FigureCount = 100;
constexpr int JointCount = 20;

/// A second with thirty keys of position and rotation on every joint.
AnimationClip::Params DenseClip(float amplitude)
{
    AnimationClip::Params clip{.Loop = true};
    for (int joint = 0; joint < JointCount; ++joint)
    {
        JointKeys::Keys keys;
        for (int key = 0; key <= 30; ++key)
            keys.push_back(
                {key / 30.0f, amplitude * std::sin(1.0f * key + joint), amplitude * std::cos(1.0f * key), 0});
        clip.Joints.push_back({.Joint = Format("Joint{0}", joint), .Position = keys, .Rotation = keys});
    }
    return clip;
}

/// Every figure mixes two clips, as it does during a cross-fade.
void AnimateFigures(benchmark::State& state)
{
    constexpr int JointsPerLimb = 4;
    AnimationClip walk(DenseClip(10));
    AnimationClip run(DenseClip(30));
    AnimatorController controller;
    Records::ReadInto(
        Json::Parse(R"({"Clips": {"Walk": null, "Run": null}, "Parameters": [{"Name": "Speed", "Default": 0.5}],
        "Layers": [{"States": [{"BlendBy": "Speed", "Blend": [{"Clip": "Walk"}, {"Clip": "Run", "At": 1}]}]}]})"),
        controller);

    for (int figure = 0; figure < FigureCount; ++figure)
    {
        SceneObject& root = SceneObject::Create("Figure");
        SceneObject* last = nullptr;
        // Joints 0, 4, 8, 12 and 16 hang from the root and the others from the joint before them,
        // which makes five chains of four. The names have to match those in DenseClip.
        for (int joint = 0; joint < JointCount; ++joint)
            last = &SceneObject::Create(Format("Joint{0}", joint), joint % JointsPerLimb == 0 ? &root : last);
        auto& animator = root.AddComponent<Animator>();
        animator.SetController(&controller);
        animator.OverrideClip("Walk", &walk);
        animator.OverrideClip("Run", &run);
        // Spreads the figures from 0 to 0.99 s into the one-second clips, so that they differ in
        // pose.
        animator.Advance(figure * 0.01f);
    }
    RunFramesAndReset(state);
}

const auto tweens = Bench::Promise::Ratio("Motion: 2,000 tweens / hand-written loop", MoveByTweens, MoveByHand, 2);
const auto figures = Bench::Promise::Microseconds("Motion: 100 figures of 20 joints", AnimateFigures, 1000);
}
