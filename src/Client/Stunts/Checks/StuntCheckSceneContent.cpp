/*
 * Follows whether the bike is inside a stunt check's outline, and keeps the sign and animations in
 * step with the model. Track feeds _isBikeInside, from which the enter and exit streams come; a
 * model change runs Refresh, which shows the next reward or, once the check is completed, shuts
 * the zone down.
 */
#include "Client/Stunts/Checks/StuntCheckSceneContent.h"

#include "Client/Stunts/Checks/RewardSign.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Client/Zones/ZoneOutline.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Reactive/Streams.h"

namespace Game
{
DESCRIBE_TYPE(StuntCheckSceneContent, Component, FIELD(_code), FIELD(_outline), FIELD(_sign), FIELD(_updateInterval),
              FIELD(_onShownTween), FIELD(_onHiddenTween));

void StuntCheckSceneContent::Init()
{
    AtDispose([this] { _tracking.Clear(); });
    if (!Model()->IsCompleted())
        _sign->Init(InputParams().CameraTransform).AddTo(Disposables());
    Track(_updateInterval);
    Model()->Changed().Subscribe([this] { Refresh(); }).AddTo(Disposables());
}

void StuntCheckSceneContent::SetSeen(bool isSeen)
{
    GetSceneObject().SetActive(isSeen);
    // An animation of the time in between has not run.
    if (isSeen && Model())
        ShowState();
}

void StuntCheckSceneContent::ShowState()
{
    RestartEither(!Model()->IsCompleted(), _onShownTween, _onHiddenTween);
}

void StuntCheckSceneContent::Refresh()
{
    ShowState();
    if (!Model()->IsCompleted())
        return _sign->Show(Model()->TargetReward());

    // Tracking stops first, so that it cannot set the bike inside again. Clearing the flag then
    // reports an exit if the bike was inside, before Expired fires.
    _tracking.Clear();
    _sign->Dispose();
    _isBikeInside.SetValue(false);
    _expired.Execute();
}

void StuntCheckSceneContent::Track(float updateInterval)
{
    _tracking.Clear();
    if (!Model() || Model()->IsCompleted())
        return;
    const std::span<const Vector3> points = _outline->Points();
    // The timer below reads the state after two intervals: with the default of 1, after 2 seconds.
    _polygonTracker.Init({{points.begin(), points.end()}, InputParams().Player, updateInterval}).AddTo(_tracking);
    // A tracker begins with the bike outside, and would never report the exit of one that was inside before.
    Streams::Merge(_polygonTracker.OnBikeEnter(), _polygonTracker.OnBikeExit(), Streams::Timer(2 * updateInterval))
        .Subscribe([this] { _isBikeInside.SetValue(_polygonTracker.IsInside()); })
        .AddTo(_tracking);
}
}
