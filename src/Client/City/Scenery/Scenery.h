#pragma once

#include "Client/City/Scenery/Lettering.h"
#include "Client/City/Scenery/Wing.h"
#include "Engine/Geometry/ShapeMesh.h"
#include "Engine/Rendering/Visuals/MeshVisual.h"

namespace Game
{
/// A house, a tree or anything else that stands in the city, described once and built in three levels of detail, each
/// of which is one draw call with "materials/Scenery". As a plain mesh it is the coarsest. See docs/scenery.md.
class Scenery final : public Mesh
{
    OBJECT_TYPE(Scenery)

    void OnLoaded();

    const Mesh& Level(Nearness nearness) const;
    /// `viewHeight` is how many metres fill the picture's height where it stands.
    Nearness NearnessAt(float viewHeight) const;
    /// The box around all levels.
    const Bounds& Reach() const { return _reach; }

    std::vector<Wing> Wings;
    /// Drawn in every level.
    std::vector<Shape> Shapes;
    /// Drawn in the middle and the near level.
    std::vector<Shape> Details;
    std::vector<Lettering> Letters;
    /// Drawn in the near level only.
    std::vector<Shape> Trim;
    /// Drawn in the far level only, in place of details.
    std::vector<Shape> StandIns;

    /// Metres at which the middle level begins, for a view of 60 degrees.
    float MiddleFrom = 48;
    float FarFrom = 125; ///< The same for the far level.

private:
    MeshData Build(Nearness nearness) const;

    Mesh _near;
    Mesh _middle;
    Bounds _reach;
};

/// Shows the level of a `Scenery` that suits its distance. There are thousands, so one component does it all.
class SceneryVisual final : public MeshVisual
{
    OBJECT_TYPE(SceneryVisual)

private:
    void AddTo(DrawList& list) override;
    std::optional<Bounds> FixedBounds() override;

    /// Null if its mesh is of another kind.
    const Scenery* Shown() const;
};
}
