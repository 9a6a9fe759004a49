#pragma once

namespace Game
{
enum class CityPointKind
{
    Delivery,
    Mechanism,
    Follow,
    Stunt,
    JumpCheckArea,
    FastTrackStart,
    FastTrackCheckPoint,
    Garage,
    BikeDelivery, ///< its start and its finish
    Event,
};

/// A component beside a trigger, by which the `PlayerMissionPointsInteractor` knows what the bike has ridden into.
class ICityPoint
{
public:
    virtual CityPointKind Kind() const = 0;

protected:
    ~ICityPoint() = default;
};
}
