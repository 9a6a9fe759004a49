#pragma once

#include "CityGenerator/Geometry/Primitives.h"
#include "Engine/Base/Bounds.h"
#include "Engine/Base/Matrix4.h"

namespace Engine
{
class Mesh;
class SceneObject;
class Terrain;
struct TreeInstance;
}

namespace Game::CityGenerator
{
/// The room that something fills, in the world: that inside its shapes, even if one has no floor. A house also fills
/// what is between its walls and under its roof.
class Solid
{
public:
    Solid(const Mesh& mesh, const Matrix4& toWorld);
    /// Takes three corners for each triangle.
    explicit Solid(Points triangles);
    /// One for each piece of scenery on an object and below it; of an object without any, one for each collider.
    static std::vector<Solid> AllOf(const SceneObject& object);

    /// A place where one of the two stands well inside the other; none if they only touch. What a thing sinks into the
    /// ground that it stands on does not count.
    std::optional<Vector3> MeetingWith(const Solid& other) const;
    const Bounds& Box() const { return _box; }

private:
    struct Room
    {
        Matrix4 FromWorld;
        Vector3 HalfSize;
        /// Above the eaves, in the middle.
        float RoofHeight = 0;
    };

    bool Contains(Vector3 place) const;
    std::optional<Vector3> DeepPointOf(const Solid& other) const;

    Points _triangles;
    std::vector<Room> _rooms;
    /// Where it would be seen to stand in something else.
    Points _probes;
    Bounds _box;
};

/// The room that a tree of the land fills.
Solid SolidOf(const Terrain& terrain, const TreeInstance& tree);
/// Whether any of the first stands in any of the others, or the other way round.
bool DoMeet(std::span<const Solid> some, std::span<const Solid> others);
}
