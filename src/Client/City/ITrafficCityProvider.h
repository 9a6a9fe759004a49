/*
 * Lends out a changeable map and read-only traffic data; nobody can delete through it.
 */
#pragma once

namespace Game
{
class CitySpacialMap;
struct TrafficCity;

class ITrafficCityProvider
{
public:
    virtual CitySpacialMap& SpacialMap() = 0;
    virtual const Game::TrafficCity& TrafficCity() const = 0;

protected:
    ~ITrafficCityProvider() = default;
};
}
