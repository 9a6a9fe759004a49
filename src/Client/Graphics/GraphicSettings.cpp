/*
 * Turns a graphics preset into values for rendering. One part writes the quality and view distance
 * of a scene into the shared presentation settings, the other works out a picture size from the
 * present screen.
 */
#include "Client/Graphics/GraphicSettings.h"

#include "Engine/Base/Math.h"
#include "Engine/Device/Device.h"
#include "Engine/Rendering/Screen.h"

namespace Game
{
DESCRIBE(SceneGraphicsSettings, FIELD(Quality), FIELD(ViewDistance));
DESCRIBE(GraphicSettingsAssociator, FIELD(GraphicType), FIELD(City), FIELD(Garage), FIELD(ResolutionPreset),
         FIELD(MaxLocalSkidmarks), FIELD(MaxNetworkSkidmarks), FIELD(EnableLocalGroundVFX),
         FIELD(EnableNetworkGroundVFX));
DESCRIBE_TYPE(GraphicSettings, Asset, FIELD(GraphicPresets));

void SceneGraphicsSettings::Apply() const
{
    // The limit itself still counts as coarse enough: 400 dots per inch allow multisampling, 401
    // do not.
    constexpr float FinestSmoothedDotsPerInch = 400;
    PresentationSettings& settings = Presentation::Settings();
    settings.Quality = Quality;
    settings.ViewDistance = ViewDistance;
    settings.AllowsMultisampling = Device::Display().DotsPerInch <= FinestSmoothedDotsPerInch;
}

Vector2Int GraphicSettingsAssociator::Resolution() const
{
    // The height is fixed and the width follows the screen, rounded down: an aspect of 2.17 at 720
    // rows gives 1562.4, so 1562 by 720.
    const auto withHeight = [](int height) { return Vector2Int{Math::FloorToInt(Screen::Aspect() * height), height}; };
    switch (ResolutionPreset)
    {
    case ResolutionPresets::HD640p: return withHeight(640);
    case ResolutionPresets::HD720p: return withHeight(720);
    case ResolutionPresets::FullHD1080p: return withHeight(1080);
    // Native ends here and takes the screen's own pixels.
    default: return {Screen::Width(), Screen::Height()};
    }
}
}
