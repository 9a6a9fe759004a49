#pragma once

#include "CityGenerator/Blocks/CellSettings.h"
#include "Engine/Scene/Asset.h"

namespace Game::CityGenerator
{
/// How the blocks of a theme are laid out. Each field is explained at its like in `CellSettings`.
class ThemeSettings final : public Asset
{
    OBJECT_TYPE(ThemeSettings)

    void ApplyTo(CellSettings& settings) const;

    bool RandomizeSeed = true;
    bool AutoFillBuildings = true;
    bool HuddleBuildings = true;
    bool CreateSideWalks = true;
    float SidewalkHeight = 0.1618f;
    float SidewalkWidth = 5.4f;
    float LotWidth = 50;
    float LotDepth = 50;
    float LotInset = 0;
    float LightSpacing = 20;
    Ref<SceneObject> StreetLightTemplate;
    bool RandomizeClutterPlacement = false;
    float ClutterSpacing = 30;
    /// Without it the sidewalk around a square has only its lamps, and a bike gets in anywhere.
    bool HasClutterAroundSquares = true;

    float OffsetLight = 0;
    float OffsetClutter = 0;
    /// None for no curbstones.
    std::optional<BorderSettings> Border;
    float CurbRampWidth = 0;
    Ref<Material> Paving;
    Ref<Material> YardGround;
    float YardChance = 0;
    std::vector<Color> WallColors;
    std::vector<float> WidthScales;
    float HeightDeviance = 0;
    float YardSpacing = 16;
    std::vector<Color> PropColors;
    /// A template of the folder "ZeltResources/Fences".
    Ref<SceneObject> Fence;
};

/// The assets of a theme T lie in the folder "ZeltResources/ZeltThemeT".
class BlockTheme
{
public:
    explicit BlockTheme(std::string name) : _name(std::move(name)) {}

    /// Gives a block the templates that it does not bring itself.
    void GrabThemeObjects(CellSettings& settings) const;
    /// The file "TSettings"; none if the theme has none.
    Ref<ThemeSettings> GetThemeSettings() const;
    /// The folder "TObstacles".
    Objects GetThemeObstacles() const { return LoadAll("Obstacles"); }

private:
    std::string PathOf(const std::string& part) const { return "ZeltTheme" + _name + "/" + _name + part; }
    Objects LoadAll(const std::string& part) const;

    std::string _name;
};

/// All templates of a folder below "ZeltResources", by name.
Objects LoadTemplates(const std::string& folder);
}
