#pragma once

#include "Engine/Base/Vector3.h"

#include <span>
#include <string>
#include <vector>

namespace LocalRealm
{
/// How fast a round is ridden. Metres and seconds.
struct RidingStyle
{
    float CruiseSpeed = 17;
    float Acceleration = 4;
    float CorneringAcceleration = 5.5f;
};

/// A closed line for scripted riders, with its corners rounded off, and the pace at which it is ridden. The pace
/// depends on the place alone, so riders on one round never run into each other.
class Round
{
public:
    struct Place
    {
        Engine::Vector3 Position;
        /// A vector of length 1.
        Engine::Vector3 Heading;
        /// Radians a metre, positive to the right.
        float Curvature = 0;
        /// Metres a second.
        float Speed = 0;
    };

    /// The last corner leads back to the first.
    explicit Round(std::span<const Engine::Vector3> corners, const RidingStyle& style = {});

    /// The rounds that were made with a world's city. Throws `std::runtime_error` if it has none.
    static std::vector<Round> OfWorld(const std::string& world);

    float Length() const { return _length; }
    /// Any number of metres from the start.
    Place At(float distance) const;
    /// Metres from the start to the place nearest to that position.
    float DistanceTo(Engine::Vector3 position) const;

private:
    void SetSpeeds(const RidingStyle& style);

    float _length = 0;
    /// At even distances.
    std::vector<Place> _places;
};
}
