#include "Engine/Rendering/Presentation.h"

#include "Engine/Base/Loop.h"
#include "Engine/Rendering/Screen.h"

namespace Engine
{
namespace
{
/// By level. Without a graphics card a triangle takes as long in a small picture as in a large one, so the lower levels
/// also see less far and in less detail.
constexpr PictureQuality Qualities[] = {
    {},
    {.Samples = 1, .ShadowMapSize = 1536, .HasSoftShadows = false},
    {.Samples = 1,
     .Scale = 0.75f,
     .ShadowMapSize = 1024,
     .HasSoftShadows = false,
     .ShadowDistance = 45,
     .Coarseness = 1.75f,
     .ViewDistance = 200},
    {.Samples = 1,
     .Scale = 0.5f,
     .ShadowMapSize = 1024,
     .HasSoftShadows = false,
     .ShadowDistance = 45,
     .Coarseness = 2,
     .ViewDistance = 200},
};

constinit PresentationSettings settings;
constinit FrameStatistics statistics;
std::function<void(int width, int height)> screenFiller;

const LoopHook reset(Phase::EndSystems, [] {
    settings = {};
    statistics = {};
});
}

PictureQuality PictureQuality::Of(QualityLevel level)
{
    return Qualities[static_cast<int>(level)];
}

PresentationSettings& Presentation::Settings()
{
    return settings;
}

FrameStatistics& Presentation::Statistics()
{
    return statistics;
}

float Presentation::ViewDistance()
{
    return std::min(settings.ViewDistance.value_or(Math::Infinity),
                    PictureQuality::Of(statistics.Quality).ViewDistance);
}

PictureQuality Presentation::QualityAt(QualityLevel level)
{
    PictureQuality quality = PictureQuality::Of(level);
    if (settings.SceneHeight && *settings.SceneHeight > 0)
        quality.Scale *= std::min(1.0f, *settings.SceneHeight / Screen::Size().Y);
    if (!settings.AllowsMultisampling)
        quality.Samples = 1;
    return quality;
}

void Presentation::FillScreen(int width, int height)
{
    screenFiller ? screenFiller(width, height) : Screen::SetSize(width, height);
}

void Presentation::UseScreenFiller(std::function<void(int width, int height)> fill)
{
    screenFiller = std::move(fill);
}
}
