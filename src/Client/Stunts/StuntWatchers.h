#pragma once

// Four watchers turn the motion of the own bike into the facts that a jump is scored by. Each follows the player from
// bike to bike, until it is disposed. Angles are degrees.

#include "Client/Stunts/StuntResults.h"
#include "Engine/Base/Quaternion.h"
#include "Engine/Reactive/ReactiveCommand.h"
#include "Engine/Reactive/ReactiveProperty.h"
#include "Runtime/Game.h"

namespace Game
{
class BikeWheelPhysics;
class Content;
class PlayerCore;
class UserStunts;

/// A sum of turns, with the lowest and highest value that it has had.
struct AngleSweep
{
    void Add(float turn);
    float Range() const { return Highest - Lowest; }

    float Sum = 0;
    float Lowest = 0;
    float Highest = 0;
};

/// Tells how far a bike has turned about its own axes since it was last asked.
class TurnMeter
{
public:
    struct Turn
    {
        float Pitch = 0;
        float Yaw = 0;
    };

    void Start(Quaternion rotation) { _previousDirection = rotation * Vector3::Forward; }
    Turn Step(Quaternion rotation);

private:
    Vector3 _previousDirection;
};

/// Decides, when the last wheel leaves the ground, whether the flight will be long enough for every equipped stunt.
class StuntConditionWatcher final : public Object
{
public:
    /// Seconds that a flight must last longer than a stunt.
    static constexpr float TimeToSpare = 0.5f;

    StuntConditionWatcher(const UserStunts& userStunts, const Content& content, const PlayerCore& player);
    void Dispose() { _watching.Clear(); }

    /// True from the take-off of such a flight until a wheel touches down, or the bike crashes or is changed.
    const ReadOnlyProperty<bool>& StuntsAvailable() const { return _stuntsAvailable; }

private:
    bool IsLongFlight() const;

    const UserStunts& _userStunts;
    const Content& _content;
    const PlayerCore& _player;
    ReactiveProperty<bool> _stuntsAvailable;
    DisposableSlot _watching;
};

/// Adds up pitch and yaw between `ResetWatch` and `StopWatch`.
class StuntRotationWatcher final : public Object
{
public:
    explicit StuntRotationWatcher(const PlayerCore& player) : _player(player) {}
    void Dispose() { _frames.Clear(); }

    void ResetWatch();
    void StopWatch();

    /// A sideways swing of more than a right angle.
    Observable<> HorizontalStunt() const { return _horizontalStunt; }
    /// A full loop.
    Observable<> VerticalStunt() const { return _verticalStunt; }
    /// The signed pitch of each loop, before `VerticalStunt`; and at `StopWatch` what is left over.
    Observable<float> CurrentVerticalRotationEnded() const { return _currentVerticalRotationEnded; }
    /// The pitch since the last full loop; it stays until the next `ResetWatch`.
    float VerticalRange() const { return std::abs(_verticalRotation); }

private:
    void Update();

    const PlayerCore& _player;
    TurnMeter _meter;
    float _verticalRotation = 0;
    AngleSweep _horizontalRotation;
    ReactiveCommand<> _horizontalStunt;
    ReactiveCommand<> _verticalStunt;
    ReactiveCommand<float> _currentVerticalRotationEnded;
    DisposableSlot _frames;
};

/// Watches every flight for a pitch that makes its landing worth rating.
class StuntFlipWatcher final : public Object
{
public:
    StuntFlipWatcher(const PlayerCore& player, int minRotation);
    void Dispose();

    /// True at most once in a flight; false at any crash.
    Observable<bool> FlipDetected() const { return _flipDetected; }

private:
    void StartWatch();
    void Update();

    const PlayerCore& _player;
    int _minRotation;
    TurnMeter _meter;
    AngleSweep _pitch;
    ReactiveCommand<bool> _flipDetected;
    DisposableSlot _frames;
    DisposableGroup _disposables;
};

/// Rates the first touch of a wheel after a flip, by the angle between bike and ground.
class StuntLandingWatcher final : public Object
{
public:
    StuntLandingWatcher(const StuntFlipWatcher& flips, const PlayerCore& player, float idealAngle, float goodAngle);
    void Dispose();

    /// It comes before the bike counts as grounded.
    Observable<LandingResult> Landing() const { return _landing; }

private:
    void AwaitContact();
    void Rate(const BikeWheelPhysics& wheel);

    const PlayerCore& _player;
    float _idealAngle;
    float _goodAngle;
    ReactiveCommand<LandingResult> _landing;
    DisposableGroup _contacts;
    DisposableSlot _flips;
};
}
