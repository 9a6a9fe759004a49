#include "Workshop/Script/SteeringRider.h"

#include "Client/ClientDependenciesAsset.h"
#include "Client/Missions/Offer/OfferMission.h"
#include "Client/Navigation/CornerClearanceModifier.h"
#include "Client/Player/Bike/Physics/BikePhysics.h"
#include "Client/Respawn/BikeCrashAutoResetter.h"
#include "Client/UI/BikeControls/BikeUiProvider.h"
#include "Client/UI/Windows/KeyFocus.h"
#include "Engine/Base/Time.h"
#include "Engine/Input/Input.h"
#include "Engine/Navigation/NavigationArea.h"
#include "Engine/Physics/Physics.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Scene/Scene.h"
#include "Engine/Tasks/Waits.h"

namespace Game
{
namespace
{
// Metres, seconds and degrees.

constexpr float ArrivalRadius = 1.5f;
constexpr float PassingRadius = 3;
/// A point that is meant to be stopped in stops a braking bike at its rim, up to this far from its middle.
constexpr float StopAreaRadius = 8;
/// So does a reward's window at the last gate, and who has crashed there comes back to the road some way off.
constexpr float WindowRadius = 30;
constexpr float StandingSpeed = 0.3f;

constexpr float SecondsBetweenSearches = 0.25f;
constexpr int MostCorners = 256;
/// How far off the mesh the bike and the goal may be.
constexpr float SearchRadius = 40;
/// From farther off than this it takes the shortest way onto the mesh, and off it to the goal: it knows no obstacles
/// there.
constexpr float OffTheMesh = 3;

/// It steers for the point that it would reach in that time, and at least that far ahead.
constexpr float LookAheadSeconds = 0.5f;
constexpr float LeastLookAhead = 3;
/// It lets go of the handlebar when the present turn would end on course in that time.
constexpr float TurnLagSeconds = 0.18f;
constexpr float CourseTolerance = 1.5f;

constexpr float Deceleration = 5;
/// In metres a second: the speed for a right angle. Sharper bends and turning round are no slower.
constexpr float TurningSpeed = 5;
/// The brake is touched only above this share of the allowed speed.
constexpr float BrakingShare = 1.1f;

/// Farther off course than this, and with the edge of the mesh ahead, it backs up for that long.
constexpr float BackingDegrees = 50;
constexpr float BackingSeconds = 1.5f;
/// It also backs up when the throttle has not moved it for that long.
constexpr float BlockedSeconds = 0.7f;
/// And for longer when it has ridden that long without coming nearer: it goes round a goal inside its turning circle.
constexpr float CirclingSeconds = 8;
constexpr float RunUpSeconds = 4.5f;

/// It looks for cars as far as it gets in that time, and at least that far.
constexpr float CarSightSeconds = 1.6f;
constexpr float LeastCarSight = 7;
/// To the right of the way, in the order in which it tries them.
constexpr float Swerves[] = {0, 1.5f, -1.5f, 3, -3, 4.5f, -4.5f};

/// A bike that has neither got that far nor turned that much towards its way in that time is stuck.
constexpr float ProgressMetres = 3;
constexpr float ProgressDegrees = 60;
constexpr float ProgressSeconds = 6;
constexpr float SecondsToLetGo = 0.1f;

/// From one direction to another, seen from above; positive to the right.
float TurnBetween(Vector3 from, Vector3 to)
{
    return Math::Degrees(std::atan2(from.Z * to.X - from.X * to.Z, from.X * to.X + from.Z * to.Z));
}

float SpeedForTurn(float degrees)
{
    return TurningSpeed * std::max(1.0f, 90 / std::max(std::abs(degrees), 1.0f));
}

float SpeedToSlowFrom(float endSpeed, float metres)
{
    return std::sqrt(endSpeed * endSpeed + 2 * Deceleration * std::max(metres, 0.0f));
}

float FlatDistance(Vector3 a, Vector3 b)
{
    return Distance(a.XZ(), b.XZ());
}

bool IsEdgeAhead(const BikePhysics& bike)
{
    constexpr float LeastRoom = 1.5f;
    constexpr float SecondsToStop = 0.35f;
    constexpr float Tolerance = 0.1f;
    const NavigationMesh* mesh = NavigationArea::CurrentMesh();
    if (!mesh)
        return false;
    const float room = LeastRoom + bike.HorizontalSpeedMetersPerSecond() * SecondsToStop;
    const Vector3 ahead = bike.Rigidbody().Position() + bike.Rigidbody().Rotation() * Vector3::Forward * room;
    const std::optional<Vector3> nearest = mesh->NearestPoint(ahead, LeastRoom);
    return !nearest || FlatDistance(*nearest, ahead) > Tolerance;
}

/// How far a bike gets from one place towards another before it would graze a car; none if all the way.
std::optional<float> MetresToCar(Vector3 from, Vector3 to)
{
    constexpr float Radius = 0.8f;
    const std::optional<CastHit> hit =
        Physics::CastSphere({from + Vector3::Up, (to - from).Normalized()}, Radius, Distance(from, to),
                            {.Layers = LayerMask::Of(Layers::Named("Traffic"))});
    return hit ? std::optional(hit->Distance) : std::nullopt;
}

/// A test track has no windows.
bool IsOfferOpen()
{
    const Ref<IWindowManager> windows = ClientDependenciesAsset::Instance().WindowManager;
    return windows && IsMissionOnOffer(*windows);
}

/// An offer is declined; any other window is for whoever plays.
bool IsHeldByWindow()
{
    return KeyFocus::IsTaken().Value() && !IsOfferOpen();
}
}

SteeringRider::~SteeringRider()
{
    Hold({});
}

bool SteeringRider::Ride(const BikePhysics& bike)
{
    const Vector3 position = bike.Rigidbody().Position();
    if (Time::Now() >= _nextSearchTime)
        FindWay(position);
    _way.front() = position;
    _way.back() = _params.Goal;

    const bool isStanding = bike.HorizontalSpeedMetersPerSecond() < StandingSpeed;
    const float unaidedRadius = _params.Stops ? ArrivalRadius : PassingRadius;
    const float radius = IsHeldByWindow() ? WindowRadius : bike.Input().FastBraking ? StopAreaRadius : unaidedRadius;
    if (MetresLeft() < radius && !bike.IsCrashed().Value())
    {
        // The brake is also the reverse gear.
        const bool hasArrived = !_params.Stops || isStanding || !bike.IsMovingForward();
        Hold({.Brake = !hasArrived});
        return hasArrived;
    }
    if (!_rescue.IsActive() && IsStuck(bike))
    {
        // Who had to stop in a ring, for a car perhaps, has got an offer there, and rides on only after an answer.
        if (IsOfferOpen())
            Input::Send::Tap(Key::Escape);
        else
            _rescue = AskForTheRoadside();
    }
    Hold(_rescue.IsActive() ? Buttons() : Follow(bike));
    return false;
}

// As the menu's entry does. A pedal would call it off, even by being let go.
Task<> SteeringRider::AskForTheRoadside()
{
    co_await Delay(SecondsToLetGo);
    Scene::FindAnywhere<BikeUiProvider>()->Resetter()->ResetBikeRoadSide();
    co_await Delay(BikeCrashAutoResetSettings().ResetBikeCooldownSec + SecondsToLetGo);
    _progressTime = -1;
}

float SteeringRider::MetresLeft() const
{
    float metres = 0;
    for (size_t i = 1; i < _way.size(); ++i)
        metres += FlatDistance(_way[i - 1], _way[i]);
    return metres;
}

void SteeringRider::FindWay(Vector3 from)
{
    _nextSearchTime = Time::Now() + SecondsBetweenSearches;
    _way = {from};
    if (const NavigationMesh* mesh = _params.FollowsMesh ? NavigationArea::CurrentMesh() : nullptr)
    {
        const std::optional<Vector3> start = mesh->NearestPoint(from, SearchRadius);
        const std::optional<Vector3> end = mesh->NearestPoint(_params.Goal, SearchRadius);
        if (!end)
            throw std::runtime_error("the navigation mesh does not come near that place");
        std::array<Vector3, MostCorners> corners;
        const int count = start ? mesh->FindPath(*start, *end, corners).CornerCount : 0;
        // Once it is as near to the goal as the mesh comes, it is on its last leg.
        const bool needsMesh =
            count > 0 && FlatDistance(from, _params.Goal) > FlatDistance(*end, _params.Goal) + LeastLookAhead;
        if (needsMesh && FlatDistance(from, *start) > OffTheMesh)
            _way.push_back(*start);
        for (int i = 1; needsMesh && i + 1 < count; ++i)
            _way.push_back(AwayFromCorner(*mesh, corners[i - 1], corners[i], corners[i + 1]));
        if (needsMesh && FlatDistance(*end, _params.Goal) > OffTheMesh)
            _way.push_back(*end);
    }
    _way.push_back(_params.Goal);
}

Vector3 SteeringRider::PointAhead(float metres) const
{
    for (size_t i = 1; i < _way.size(); ++i)
    {
        const float length = FlatDistance(_way[i - 1], _way[i]);
        if (metres < length)
            return Lerp(_way[i - 1], _way[i], metres / length);
        metres -= length;
    }
    return _way.back();
}

float SteeringRider::AllowedSpeed() const
{
    // One bend of the road is often several corners of the mesh, so bends are measured over a stretch.
    constexpr float Stretch = 8;
    constexpr float Step = 4;
    constexpr float FarthestBend = 200;
    const float metresLeft = MetresLeft();
    float speed = _params.Stops ? SpeedToSlowFrom(0, metresLeft - ArrivalRadius / 2) : Math::Infinity;
    for (float metres = Step; metres < std::min(metresLeft - Step, FarthestBend); metres += Step)
    {
        const Vector3 at = PointAhead(metres);
        const float turn =
            TurnBetween(at - PointAhead(std::max(metres - Stretch, 0.0f)), PointAhead(metres + Stretch) - at);
        speed = std::min(speed, SpeedToSlowFrom(SpeedForTurn(turn), metres - Stretch));
    }
    return speed;
}

float SteeringRider::AvoidCars(const BikePhysics& bike)
{
    const Vector3 position = bike.Rigidbody().Position();
    const float sight = std::max(LeastCarSight, bike.HorizontalSpeedMetersPerSecond() * CarSightSeconds);
    const Vector3 ahead = PointAhead(sight);
    const Vector3 right = Cross(Vector3::Up, ahead - position).Normalized();
    const NavigationMesh* mesh = NavigationArea::CurrentMesh();
    _swerve = {};
    for (const float metres : Swerves)
    {
        const Vector3 beside = ahead + right * metres;
        if (MetresToCar(position, beside) || (metres != 0 && mesh && !mesh->NearestPoint(beside, 1)))
            continue;
        _swerve = right * metres;
        break;
    }
    const std::optional<float> room =
        MetresToCar(position, position + bike.Rigidbody().Rotation() * Vector3::Forward * sight);
    return room ? SpeedToSlowFrom(TurningSpeed / 2, *room - LeastCarSight) : Math::Infinity;
}

SteeringRider::Buttons SteeringRider::Follow(const BikePhysics& bike)
{
    const RigidBody& body = bike.Rigidbody();
    const float speed = bike.HorizontalSpeedMetersPerSecond();
    const float allowedByCars = AvoidCars(bike);
    const float offCourse = OffCourse(bike);
    if (!_held.Throttle || speed > StandingSpeed)
        _lastRollingTime = Time::Now();
    if (Time::Now() - _lastRollingTime > BlockedSeconds)
        _freeingUntil = Time::Now() + BackingSeconds;
    if (IsCircling())
        _freeingUntil = Time::Now() + RunUpSeconds;
    if (Time::Now() < _freeingUntil)
        _backingUntil = _freeingUntil;
    else if (std::abs(offCourse) < BackingDegrees)
        _backingUntil = 0;
    else if (Time::Now() >= _backingUntil && speed < 2 * TurningSpeed && IsEdgeAhead(bike))
        _backingUntil = Time::Now() + BackingSeconds;
    if (Time::Now() < _backingUntil)
    {
        // Also away from what has blocked it, or it would run into that again.
        const bool turnsRight = (offCourse > 0) == bike.IsMovingForward();
        return {.Brake = true, .Left = !turnsRight, .Right = turnsRight};
    }

    const float stillToTurn = offCourse - Math::Degrees(body.AngularVelocity().Y) * TurnLagSeconds;
    const float allowed = std::min({AllowedSpeed(), SpeedForTurn(offCourse), allowedByCars});
    return {.Throttle = speed < allowed || !bike.IsMovingForward(),
            .Brake = speed > allowed * BrakingShare && bike.IsMovingForward(),
            .Left = -stillToTurn > CourseTolerance,
            .Right = stillToTurn > CourseTolerance};
}

float SteeringRider::OffCourse(const BikePhysics& bike) const
{
    const Vector3 aim = PointAhead(std::max(LeastLookAhead, bike.HorizontalSpeedMetersPerSecond() * LookAheadSeconds));
    return TurnBetween(bike.Rigidbody().Rotation() * Vector3::Forward, aim + _swerve - bike.Rigidbody().Position());
}

bool SteeringRider::IsStuck(const BikePhysics& bike)
{
    const float offCourse = std::abs(OffCourse(bike));
    const bool isStuck = _progressTime >= 0 && Time::Now() - _progressTime > ProgressSeconds;
    if (isStuck || _progressTime < 0 || FlatDistance(_way.front(), _progressPlace) > ProgressMetres ||
        offCourse < _progressOffCourse - ProgressDegrees)
    {
        _progressOffCourse = offCourse;
        _progressPlace = _way.front();
        _progressTime = Time::Now();
    }
    return isStuck;
}

bool SteeringRider::IsCircling()
{
    const float metresLeft = MetresLeft();
    _secondsNoNearer += Time::Delta();
    const bool isCircling = _secondsNoNearer > CirclingSeconds;
    if (isCircling || metresLeft < _leastMetresLeft - ProgressMetres ||
        FlatDistance(_params.Goal, _nearedGoal) > ProgressMetres)
    {
        _leastMetresLeft = metresLeft;
        _nearedGoal = _params.Goal;
        _secondsNoNearer = isCircling ? -RunUpSeconds : 0;
    }
    return isCircling;
}

void SteeringRider::Hold(const Buttons& buttons)
{
    constexpr std::pair<bool Buttons::*, std::string_view> Names[] = {
        {&Buttons::Throttle, "Up"}, {&Buttons::Brake, "Down"}, {&Buttons::Left, "Left"}, {&Buttons::Right, "Right"}};
    for (const auto& [button, name] : Names)
        if (std::exchange(_held.*button, buttons.*button) != buttons.*button)
            buttons.*button ? Input::Send::Press(name) : Input::Send::Release(name);
}
}
