#pragma once

#include "Engine/Base/EnumDesc.h"
#include "Engine/Base/Math.h"

#include <cstdint>
#include <functional>
#include <optional>

namespace Engine
{
enum class QualityLevel
{
    High,
    Medium,
    Low,
    Lowest,
};
DESCRIBE_ENUM(QualityLevel, High, Medium, Low, Lowest)

/// What a picture may cost. The default is the best.
struct PictureQuality
{
    static PictureQuality Of(QualityLevel level);

    /// For each pixel, to smooth edges.
    int Samples = 4;
    /// The scene is drawn this much smaller than the screen and then stretched; overlays stay sharp.
    float Scale = 1;
    /// Pixels a side; 0 for no shadows.
    int ShadowMapSize = 2048;
    bool HasSoftShadows = true;
    /// Metres at which shadows have faded at the latest.
    float ShadowDistance = Math::Infinity;
    /// Things show the detail that they otherwise have this many times as far away.
    float Coarseness = 1;
    /// Metres at which the view ends in fog at the latest.
    float ViewDistance = Math::Infinity;
};

/// How the game wants its pictures made and shown. Whoever draws them reads it anew for each.
struct PresentationSettings
{
    /// A window goes below it for as long as the machine does not keep up.
    QualityLevel Quality = QualityLevel::High;
    /// The most rows that the scene is drawn with; on a taller screen it is stretched.
    std::optional<int> SceneHeight;
    bool AllowsMultisampling = true;
    /// Metres at which the view ends in fog, if it does not end earlier.
    std::optional<float> ViewDistance;
    /// The most frames a second; none for the display's own rate.
    std::optional<int> TargetFrameRate;
    bool HasVerticalSync = true;
};

/// Figures of the last picture on the screen; all 0 while none is drawn.
struct FrameStatistics
{
    /// From one frame to the next.
    float FrameSeconds = 0;
    float GameSeconds = 0; ///< What of that went into the game.
    float DrawSeconds = 0; ///< What of that went into drawing.
    /// Includes those for the shadows.
    int DrawCalls = 0;
    int64_t Triangles = 0;
    QualityLevel Quality = QualityLevel::High;
};

/// Both go back to their defaults with `Loop::Reset`.
namespace Presentation
{
PresentationSettings& Settings();
/// Written by the host and the renderer.
FrameStatistics& Statistics();
/// Metres at which the view ends in fog at the latest, by the settings and by the quality that a window has come down
/// to.
float ViewDistance();
/// What the settings leave of a level on the present screen.
PictureQuality QualityAt(QualityLevel level);

/// Shows the game on the whole screen, in that many pixels or the nearest that the display has. Without a window the
/// picture just gets that size.
void FillScreen(int width, int height);
/// Called by the host's window; null for none.
void UseScreenFiller(std::function<void(int width, int height)> fill);
}
}
