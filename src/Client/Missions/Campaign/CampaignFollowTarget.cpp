/*
 * Moves a car along a fixed line of points, frame by frame, and lets it wait for what stands
 * ahead. The two halves meet in three game times: OnSomethingAhead sets them on trigger contacts,
 * and Drive reads _blockedUntil to decide whether the car may move. Drive gets the new position
 * from Advance, which also moves _nextPoint on. Init must run before either, as it resets this
 * state and makes the subscriptions.
 */
#include "Client/Missions/Campaign/CampaignFollowTarget.h"

#include "Client/Traffic/CarSkin.h"
#include "Client/Traffic/CarView.h"
#include "Client/Traffic/TrafficCarBehaviour.h"
#include "Client/Traffic/TriggerEventDetector.h"
#include "Engine/Base/Time.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Reactive/ClockStreams.h"

namespace Game
{
DESCRIBE_TYPE(CampaignFollowCarTarget, Component, FIELD(_view), FIELD(_rigidbody), FIELD(_aheadTrigger),
              FIELD(_followTargetFx), FIELD(_timeToStartMove));

namespace
{
/// The cars' origins run that far above the road.
constexpr Vector3 OriginHeight{0, 0.5f, 0};
/// The share of a turn that the car makes in a second.
constexpr float TurnRate = 8;

// Seconds. The traffic gives way to this car and this car to the traffic, so on an intersection both could stand for
// ever. Once its patience is over, it drives on regardless for a while.
constexpr double Patience = 4;
constexpr double Impatience = 3;
}

void CampaignFollowCarTarget::Init()
{
    const Params& given = InputParams();
    // The car is placed on point 0, so the first point to head for is 1.
    _nextPoint = 1;
    _currentSpeed = 0;
    _blockedSince = _blockedUntil = _impatientUntil = 0;
    // Drive sets the pose itself, so neither forces nor gravity may move the body.
    _rigidbody->SetKinematic(true);
    _rigidbody->SetUsesGravity(false);
    // The route needs at least two points; with fewer, at() throws std::out_of_range.
    GetTransform().SetPose(given.Route.at(0) + OriginHeight,
                           Quaternion::LookRotation((given.Route.at(1) - given.Route.at(0)).WithY(0)));

    _view->Init({given.TemplatePool, given.CarSkinId, given.CarSpawnSettings}).AddTo(Disposables());
    _view->ShowVisual();
    // The nose depends on the skin, so this follows the view's Init, which is given the skin's id.
    _aheadTrigger->GetTransform().SetLocalPosition(Vector3::Forward * _view->Skin()->Nose());
    _aheadTrigger->GetSceneObject().SetActive(true);
    _aheadTrigger->TriggerStay()
        .Subscribe([this](Ref<Collider> other) { OnSomethingAhead(*other); })
        .AddTo(Disposables());
    _followTargetFx->Init(given.FxParams).AddTo(Disposables());
    Streams::EveryFrame().Subscribe([this] { Drive(); }).AddTo(Disposables());
}

void CampaignFollowCarTarget::OnSomethingAhead(const Collider& other)
{
    const double now = Time::Now();
    if (other.IsTrigger() || other.Body() == _rigidbody.Get() || now < _impatientUntil)
        return;
    // A new wait begins only if the last block has run out. Contacts that keep renewing the block
    // count as one wait.
    if (now >= _blockedUntil)
        _blockedSince = now;
    // With _timeToStartMove at 1, steady contact from second 10 keeps pushing _blockedUntil to a
    // second ahead. At 14 the wait has lasted 4 seconds, so the block is lifted and contacts are
    // ignored until 17. A contact after that starts a new wait.
    const bool hasPatience = now - _blockedSince < Patience;
    _blockedUntil = hasPatience ? now + _timeToStartMove : now;
    _impatientUntil = hasPatience ? now : now + Impatience;
}

void CampaignFollowCarTarget::Drive()
{
    const bool mayDrive = Time::Now() >= _blockedUntil;
    _currentSpeed = TrafficCarBehaviour(InputParams().CarPreset, {}).SpeedAfter(Time::Delta(), _currentSpeed, mayDrive);
    const Vector3 before = GetTransform().Position();
    const Vector3 position = Advance(_currentSpeed * Time::Delta());
    const Vector3 way = (position - before).WithY(0);
    // A car that stands still or has reached the end has no direction to turn to.
    if (way == Vector3::Zero)
        return;
    // A frame of 0.02 s closes 0.16 of the remaining angle. The clamp matters for frames longer
    // than 0.125 s, which would otherwise turn the car too far.
    GetTransform().SetPose(position, Lerp(GetTransform().Rotation(), Quaternion::LookRotation(way),
                                          Math::Clamp01(TurnRate * Time::Delta())));
    _view->UpdatePositionAndRotation();
}

Vector3 CampaignFollowCarTarget::Advance(float metres)
{
    const std::vector<Vector3>& route = InputParams().Route;
    Vector3 position = GetTransform().Position();
    while (_nextPoint < route.size())
    {
        const Vector3 next = route[_nextPoint] + OriginHeight;
        const float distance = Distance(position, next);
        // With 5 metres to go, a point 2 metres off is passed and the remaining 3 lead 3/10 into a
        // next leg of 10. A repeated point has distance 0 and is passed too, so the division never
        // meets it.
        if (distance > metres)
            return position + (next - position) * (metres / distance);
        metres -= distance;
        position = next;
        ++_nextPoint;
    }
    return position;
}
}
