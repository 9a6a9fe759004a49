#pragma once

#include "Engine/Base/OrderedMap.h"
#include "Engine/Base/Rect.h"
#include "Engine/Scene/Transform.h"
#include "Runtime/Game.h"

namespace Engine
{
class Texture;
}

namespace Game
{
struct CityPose
{
    RECORD(CityPose)

    Quaternion Rotation() const { return Quaternion::FromEuler(0, Heading, 0); }

    Vector3 Position;
    /// Degrees clockwise from north.
    float Heading = 0;
};

/// The ground or the road below a place, or else above it; the place itself where there is neither.
Vector3 OnGround(Vector3 place);

/// Where things are in a generated city, on its root object.
class CitySpots final : public Component
{
    OBJECT_TYPE(CitySpots)

    /// A pose on a street's centre line, so many metres from its start, or from its end if negative; facing its end.
    std::optional<CityPose> OnStreet(const std::string& street, float along) const;

    /// Keyed by their names in the plan.
    OrderedMap<std::string, CityPose> Spots;
    /// The centre lines of the roads that have a name, between their intersections.
    OrderedMap<std::string, std::vector<Vector3>> Streets;
    /// On the outer lanes, facing the way that traffic goes.
    std::vector<CityPose> RespawnPoints;
};

/// The city as a printed map, on its root object.
class CityMapPicture final : public Component
{
    OBJECT_TYPE(CityMapPicture)

    static constexpr int ChunksInRow = 4;
    static constexpr int ChunkPixels = 512;

    /// What it shows, in the world's x and z.
    Rect Area;
    /// The addresses of its textures, row by row from the south-west.
    std::vector<std::string> Chunks;
};

/// Sets its object on a spot or a street of the city above it when it is created, and drops it to the ground. So a
/// place moves with the plan, and needs no height. Make it the object's first component.
class OnSpot final : public Component
{
    OBJECT_TYPE(OnSpot)

private:
    void OnCreated() override;

    /// One of the two.
    std::string _spot;
    std::string _street;
    /// See `CitySpots::OnStreet`.
    float _along = 0;
    /// Metres to the right, above the ground, and ahead.
    Vector3 _offset;
    /// Degrees clockwise from the way that the spot or the street faces.
    float _turn = 0;
};
}
