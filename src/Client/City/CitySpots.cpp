/*
 * Finds poses in the city plan and puts objects on them. When an `OnSpot` is created, it looks for
 * the city above it, takes a named spot or else a point along a street, shifts it by the offset
 * and drops it to the ground with a ray. If no pose is found, it logs an error and leaves the
 * object where it was.
 */
#include "Client/City/CitySpots.h"

#include "Engine/Base/Format.h"
#include "Engine/Physics/Physics.h"
#include "Engine/Scene/SceneObject.h"
#include "Runtime/Log.h"

namespace Game
{
DESCRIBE(CityPose, FIELD(Position), FIELD(Heading));
DESCRIBE_TYPE(CitySpots, Component, FIELD(Spots), FIELD(Streets), FIELD(RespawnPoints));
DESCRIBE_TYPE(CityMapPicture, Component, FIELD(Area), FIELD(Chunks));
DESCRIBE_TYPE(OnSpot, Component, FIELD(_spot), FIELD(_street), FIELD(_along), FIELD(_offset), FIELD(_turn));

namespace
{
/// Metres above a place from which the ground is sought: first from under any bridge, then from above any hill.
constexpr std::array SearchHeights{3.0f, 300.0f};
}

Vector3 OnGround(Vector3 place)
{
    const CastFilter ground{.Layers = LayerMask::FromStored({"Terrain", "Road"})};
    // The low start has to be tried first: from 300 m, a place under a bridge would land on the
    // deck. The high one serves places that lie more than 3 m below the ground.
    for (const float height : SearchHeights)
        if (const auto hit = Physics::CastRay({place + Vector3::Up * height, Vector3::Down}, Math::Infinity, ground))
            return hit->Point;
    return place;
}

std::optional<CityPose> CitySpots::OnStreet(const std::string& street, float along) const
{
    const std::vector<Vector3>* line = Streets.Find(street);
    if (!line)
        return std::nullopt;
    // Adding the whole length turns a distance from the end into one from the start: -30 on a
    // street of 100 m becomes 70.
    if (along < 0)
        for (size_t i = 1; i < line->size(); ++i)
            along += Distance((*line)[i - 1], (*line)[i]);

    // Walks the segments and uses up `along`: with segments of 40 and 60 m, 70 ends 30 m into the
    // second. A value still negative here reached back past the start, so the loop is skipped and
    // there is no pose.
    for (size_t i = 1; i < line->size() && along >= 0; ++i)
    {
        const Vector3 step = (*line)[i] - (*line)[i - 1];
        // X comes first in `atan2` so that the angle counts from +z towards +x: a step along +x
        // gives 90.
        if (along <= step.Length())
            return CityPose{(*line)[i - 1] + step.Normalized() * along, Math::Degrees(std::atan2(step.X, step.Z))};
        along -= step.Length();
    }
    return std::nullopt;
}

void OnSpot::OnCreated()
{
    std::optional<CityPose> pose;
    if (const CitySpots* city = GetSceneObject().FindAbove<CitySpots>())
    {
        const CityPose* spot = city->Spots.Find(_spot);
        // A spot that is found wins; the street is tried only without one.
        pose = spot ? *spot : city->OnStreet(_street, _along);
    }
    if (!pose)
        return Log::Error(Format("The city above {0} has no {1}", GetSceneObject().Path(),
                                 _street.empty() ? Format("spot \"{0}\"", _spot)
                                                 : Format("street \"{0}\" of {1} m", _street, std::abs(_along))));

    // The height is left out here and added after the drop, so that it counts from the ground. The
    // offset follows the pose's heading alone; `_turn` rotates just the object.
    const Vector3 ground = OnGround(pose->Position + pose->Rotation() * _offset.WithY(0));
    GetTransform().SetPose(ground + Vector3::Up * _offset.Y, Quaternion::FromEuler(0, pose->Heading + _turn, 0));
}
}
