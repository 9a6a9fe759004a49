/*
 * Turns a theme's settings and folders of templates into what a block is built from. ApplyTo
 * overwrites the block's settings and GrabThemeObjects then fills in templates, so they have to
 * run in that order: the second reads AutoFillBuildings and PathLight, which the first sets. Paths
 * are put together from the theme's name, and fences come from one folder that the themes share.
 */
#include "CityGenerator/Blocks/BlockTheme.h"

#include "CityGenerator/Geometry/Surfaces.h"
#include "Client/City/GeneratorSupport.h"
#include "Engine/Scene/Catalogue.h"

namespace Game::CityGenerator
{
DESCRIBE_TYPE(ThemeSettings, Asset, FIELD(RandomizeSeed), FIELD(AutoFillBuildings), FIELD(HuddleBuildings),
              FIELD(CreateSideWalks), FIELD(SidewalkHeight), FIELD(SidewalkWidth), FIELD(LotWidth), FIELD(LotDepth),
              FIELD(LotInset), FIELD(LightSpacing), FIELD(StreetLightTemplate), FIELD(RandomizeClutterPlacement),
              FIELD(ClutterSpacing), FIELD(HasClutterAroundSquares), FIELD(OffsetLight), FIELD(OffsetClutter),
              FIELD(Border), FIELD(CurbRampWidth), FIELD(Paving), FIELD(YardGround), FIELD(YardChance),
              FIELD(WallColors), FIELD(WidthScales), FIELD(HeightDeviance), FIELD(YardSpacing), FIELD(PropColors),
              FIELD(Fence));

// HasClutterAroundSquares has no like in CellSettings and is not passed on here.
void ThemeSettings::ApplyTo(CellSettings& settings) const
{
    settings.RandomSeedOnRegenerate = RandomizeSeed;
    settings.AutoFillBuildings = AutoFillBuildings;
    settings.HuddleBuildings = HuddleBuildings;
    settings.CreateSideWalks = CreateSideWalks;
    settings.SideWalkHeight = SidewalkHeight;
    settings.SideWalkWidth = SidewalkWidth;
    settings.LotWidth = LotWidth;
    settings.LotDepth = LotDepth;
    settings.LotInset = LotInset;
    settings.PathLightSpacing = LightSpacing;
    settings.PathLight = StreetLightTemplate;
    settings.RandomizeClutterPlacement = RandomizeClutterPlacement;
    settings.PathClutterSpacing = ClutterSpacing;
    settings.OffsetLight = OffsetLight;
    settings.OffsetClutter = OffsetClutter;
    // The optional is split into a flag and a value, so a theme without a border also resets
    // measures left from before.
    settings.IsCreateBorder = Border.has_value();
    settings.Border = Border.value_or(BorderSettings());
    settings.CurbRampWidth = CurbRampWidth;
    settings.Paving = Paving;
    settings.YardGround = YardGround;
    settings.YardChance = YardChance;
    settings.WallColors = WallColors;
    settings.WidthScales = WidthScales;
    settings.HeightDeviance = HeightDeviance;
    settings.YardSpacing = YardSpacing;
    settings.PropColors = PropColors;
    // The index is the fence's place in the loaded list. No fence gives 0, the first template; one
    // from outside the folder gives the list's size, for which LoadFenceByIndex returns null.
    const Objects fences = LoadTemplates("Fences");
    settings.FenceBlockTemplateIndex = Fence ? static_cast<int>(std::ranges::find(fences, Fence) - fences.begin()) : 0;
}

void BlockTheme::GrabThemeObjects(CellSettings& settings) const
{
    // Buildings are replaced even if the block has some, while the lists below are loaded only
    // when empty.
    if (settings.AutoFillBuildings)
        settings.TemplateBuildings = LoadAll("Buildings");
    if (settings.ClutterObjects.empty())
        settings.ClutterObjects = LoadAll("Clutter");
    if (settings.YardObjects.empty())
        settings.YardObjects = LoadAll("Yard");
    if (!settings.PathLight)
        settings.PathLight = LoadTemplate(PathOf("StreetLight/StreetLight"));
    // Reached when neither the block nor the theme's own folder has a lamp; this one belongs to no
    // theme.
    if (!settings.PathLight)
        settings.PathLight = LoadTemplate("StreetLight");
}

Ref<ThemeSettings> BlockTheme::GetThemeSettings() const
{
    // For a theme named "Old" this is "ZeltResources/ZeltThemeOld/OldSettings".
    const std::string address = "ZeltResources/" + PathOf("Settings");
    return Catalogue::Contains(address) ? Catalogue::Get<ThemeSettings>(address) : nullptr;
}

Objects BlockTheme::LoadAll(const std::string& part) const
{
    return LoadTemplates(PathOf(part));
}

Objects LoadTemplates(const std::string& folder)
{
    return Zelt::Resources::LoadAll<SceneObject>(folder);
}
}
