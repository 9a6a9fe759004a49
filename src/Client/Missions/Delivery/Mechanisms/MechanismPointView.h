#pragma once

#include "Client/Missions/PointInCity.h"
#include "Engine/Reactive/ReactiveCommand.h"

namespace Game
{
class BikeColliderDetector;

enum class MechanismPointType
{
    Heating,
    Interest,
};

struct MechanismPointViewParams
{
    MechanismPointType Type = MechanismPointType::Heating;
};

/// A place of the city where a side task may put a point to ride through. It is seen only while it is one, and can be
/// taken once in each use.
class MechanismPointView final : public PointInCity<MechanismPointViewParams>
{
    GAME_COMPONENT(MechanismPointView, MechanismPointViewParams)

    CityPointKind Kind() const override { return CityPointKind::Mechanism; }
    MechanismPointType Type() const { return InputParams().Type; }
    /// Whether it can be taken.
    const ReadOnlyProperty<bool>& State() const { return _state; }
    /// The player's bike has taken it.
    Observable<> Activated() const { return _activated; }

private:
    void OnCreated() override;
    void Init() override;
    void Take();
    void UpdateCylinder() override;
    void UpdateIcon() override;

    Ref<TweenAnimation> _takenEffect;
    Ref<BikeColliderDetector> _bikeColliderDetector;

    ReactiveProperty<bool> _state;
    ReactiveCommand<> _activated;
};
}
