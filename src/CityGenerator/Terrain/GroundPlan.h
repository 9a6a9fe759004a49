#pragma once

#include "Engine/Base/RecordDesc.h"
#include "Engine/Base/Vector2.h"
#include "Runtime/Game.h"

namespace Engine
{
class SceneObject;
}

// Places are (x, z) in the world, and lengths are metres.
namespace Game::CityGenerator
{
/// A round hill, or with `To` a ridge. A negative height makes a hollow, a valley or a sea bed.
struct HillPlan
{
    RECORD(HillPlan)

    Vector2 At;
    std::optional<Vector2> To;
    float Height = 10;
    /// Where it has run out, and how far its top is level.
    float Radius = 80;
    float TopRadius = 0;
    /// Its top is at `Height`, whatever the rim and the hills before it make of the ground: for a river or a mole.
    bool Levels = false;
};

/// Ground that is made level and bare, for a yard or a stunt park beside the roads; with `To` a strip of it.
struct ClearingPlan
{
    RECORD(ClearingPlan)

    Vector2 At;
    std::optional<Vector2> To;
    float Radius = 30;
    /// Otherwise it is only bare.
    bool IsLevel = true;
};

/// A square of land.
struct GroundPlan
{
    RECORD(GroundPlan)

    /// Throws `std::invalid_argument` with what it expected.
    void OnLoaded() const;
    /// The height before any city is fitted into the ground.
    float HeightAt(Vector2 place) const;

    Vector2 Center;
    float Size = 640;
    /// Metres between two height samples.
    float Spacing = 2.5f;
    /// Metres of rise for each metre along x and z; the centre is at height 0.
    Vector2 Slope;
    std::vector<HillPlan> Hills;
    /// Hills that close the view all round, except where the land is under water.
    float RimHeight = 40;
    float RimWidth = 110;
    /// All that lies lower is under water.
    std::optional<float> WaterLevel;

    std::vector<ClearingPlan> Clearings;
    /// In the thickest of the woods.
    float TreesPerHectare = 70;
    /// Trees that are no further from a road have solid trunks; the others are only seen.
    float SolidTreesWithin = 0;
    /// How high above the water the sand reaches.
    float BeachHeight = 0.8f;
    int Seed = 0;
};

/// Makes the object "Ground" with the terrain, its trees and grass, the water and the closed top of the rim. Its look
/// is that of the template "ZeltResources/Terrain".
SceneObject& MakeGround(const GroundPlan& plan, SceneObject& parent);
}
