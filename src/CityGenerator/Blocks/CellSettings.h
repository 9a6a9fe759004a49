#pragma once

#include "Engine/Base/Color.h"
#include "Engine/Base/RecordDesc.h"
#include "Runtime/Game.h"

namespace Engine
{
class Material;
class SceneObject;
}

namespace Game::CityGenerator
{
using Objects = std::vector<Ref<SceneObject>>;

/// The curbstones along a block's outline, in metres.
struct BorderSettings
{
    RECORD(BorderSettings)

    /// The height of the walls that hang from its top.
    float BorderHeight = 0;
    float BorderWidth = 0;
    /// How far its outer edge lies outside the outline.
    float HorizontalOffsetFromEdge = 0;
    float VerticalOffsetFromEdge = 0; ///< How far it lies above the sidewalk.
};

/// What a block is to be like. Lengths are metres.
struct CellSettings
{
    /// A place in the city's list of themes.
    int DistrictType = 0;
    int SeedValue = 0;
    bool RandomSeedOnRegenerate = true;
    /// A build only works out the outline and leaves all objects as they are.
    bool FreezeRegenerationObjects = false;

    bool CreateSideWalks = true;
    float SideWalkWidth = 5.4f;
    float SideWalkHeight = 0.1618f;
    bool IsCreateBorder = false;
    BorderSettings Border;
    /// How far into the road an unseen slope reaches that leads wheels up the curb; 0 for none.
    float CurbRampWidth = 0;
    /// A surface that covers all inside the sidewalk.
    bool CreateFootingCell = true;
    /// The footing is a square and not a lawn.
    bool IsPaved = false;
    /// Replaces the usual looks of a square.
    Ref<Material> Paving;
    Ref<Material> YardGround; ///< Replaces the lawn around houses.

    /// The theme's, if none is set.
    Ref<SceneObject> PathLight;
    float PathLightSpacing = 20;
    /// Metres from the road's edge; 0 becomes a fifth of the sidewalk.
    float OffsetLight = 0;
    bool EnableClutter = true;
    /// The theme's, if there are none.
    Objects ClutterObjects;
    float PathClutterSpacing = 30;
    /// Metres from the road's edge; 0 becomes two fifths of the sidewalk.
    float OffsetClutter = 0;
    /// Otherwise the templates take turns.
    bool RandomizeClutterPlacement = false;

    /// Pieces that touch no road are kept, so that they can become lots behind a hand-placed building.
    bool UseGreenSpace = true;
    float LotWidth = 50;
    float LotDepth = 50;
    /// Every lot is shrunk by it.
    float LotInset = 0;
    bool IsDrawLots = false;

    bool UseTemplateBuildings = true;
    /// Each has its origin in the middle of its floor and its front towards -z.
    Objects TemplateBuildings;
    /// Every build replaces `TemplateBuildings` by the theme's.
    bool AutoFillBuildings = true;
    /// Road sides are filled with buildings. Otherwise a lot gets one.
    bool HuddleBuildings = true;
    /// How often a building is followed by a yard, 0..1.
    float YardChance = 0;
    /// Tints for the visual on a building's root; neighbours get different ones.
    std::vector<Color> WallColors;
    /// Each template is also built this much wider or narrower.
    std::vector<float> WidthScales;
    /// The share by which a building may be higher or lower than its template.
    float HeightDeviance = 0;
    /// Buildings that are in the scene already. Lots that touch their colliders get no other buildings.
    Objects PredefinedBuildings;

    /// Stand behind the houses, about `YardSpacing` apart, where they are only seen. The theme's, if there are none.
    Objects YardObjects;
    float YardSpacing = 16;
    /// Tints for the visual on the root of clutter, obstacles and what stands in the yard.
    std::vector<Color> PropColors;

    bool IsCreateObstacles = true;
    /// What fills the gaps between houses. Each has a collider on its root, whose extent along x is its width.
    Objects Obstacles;
    /// A place in the sorted folder "ZeltResources/Fences".
    int FenceBlockTemplateIndex = 0;
};
}
