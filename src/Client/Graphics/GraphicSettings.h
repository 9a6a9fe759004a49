#pragma once

#include "Client/LocalStorage/GraphicRules.h"
#include "Engine/Base/VectorInt.h"
#include "Engine/Rendering/Presentation.h"
#include "Engine/Scene/Asset.h"

namespace Game
{
enum class ResolutionPresets
{
    HD720p,
    FullHD1080p,
    Native,
    HD640p,
};
DESCRIBE_ENUM(ResolutionPresets, HD720p, FullHD1080p, Native, HD640p)

/// What differs between the city and the garage.
struct SceneGraphicsSettings
{
    RECORD(SceneGraphicsSettings)

    /// Also does without multisampling on a screen so fine that nobody would see it.
    void Apply() const;

    QualityLevel Quality = QualityLevel::High;
    /// Metres; none leaves it to the camera and the fog.
    std::optional<float> ViewDistance;
};

/// One preset.
struct GraphicSettingsAssociator
{
    RECORD(GraphicSettingsAssociator)

    /// In pixels, in the shape of the present screen.
    Vector2Int Resolution() const;

    GraphicSettingsType GraphicType = GraphicSettingsType::Medium;
    SceneGraphicsSettings City;
    SceneGraphicsSettings Garage;
    ResolutionPresets ResolutionPreset = ResolutionPresets::Native;
    /// Sections of skid marks: for the own bike, and for all others together.
    int MaxLocalSkidmarks = 0;
    int MaxNetworkSkidmarks = 0;
    /// Whether tyres throw up the ground.
    bool EnableLocalGroundVFX = false;
    bool EnableNetworkGroundVFX = false;
};

class GraphicSettings final : public Asset
{
    OBJECT_TYPE(GraphicSettings)

    std::vector<GraphicSettingsAssociator> GraphicPresets;
};
}
