/*
 * Starts the fast brake once the bike is in a stop area, is braking and goes faster than 20 km/h.
 * Area and braking can come in either order, so a change of either one triggers the check. When
 * the brake is done the area is forgotten, and braking again has no effect until another area is
 * reported.
 */
#include "Client/Player/Bike/BikeFastBrakeController.h"

#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Bike/PlayerBike.h"

namespace Game
{
namespace
{
/// In km/h; up to it the ordinary brake will do.
constexpr float FastBrakeSpeed = 20;
}

BikeFastBrakeController::BikeFastBrakeController(const Observable<StopAreaType>& areas,
                                                 std::function<Task<>()> fastBrake, Ref<IPlayer> player)
    : _fastBrake(std::move(fastBrake)), _player(player)
{
    areas
        .Subscribe([this](StopAreaType area) {
            _stopArea = area;
            TryFastBraking();
        })
        .AddTo(_disposables);
    FollowBike(*player, &BikePhysics::IsBraking).Subscribe([this] { TryFastBraking(); }).AddTo(_disposables);
}

void BikeFastBrakeController::TryFastBraking()
{
    const Ref<PlayerBike> bike = _player->Bike().Value();
    if (_stopArea == StopAreaType::None || !bike)
        return;
    const BikePhysics& physics = bike->Physics();
    // FastBraking is set while the bike is locked, which keeps a further change from starting a
    // second brake during the first.
    if (physics.IsBraking().Value() && !physics.Input().FastBraking &&
        physics.SpeedKilometersPerHour() > FastBrakeSpeed)
        FastBrake().AddTo(_disposables);
}

Task<> BikeFastBrakeController::FastBrake()
{
    co_await _fastBrake();
    _stopArea = StopAreaType::None;
}
}
