#pragma once

#include "Client/City/CitySpots.h"
#include "Engine/Rendering/Texture.h"
#include "Runtime/Game.h"

namespace Engine
{
class SceneObject;
}

// Pictures of a finished city below an active root, for whoever works on its plan. They are drawn as
// `Presentation::Settings()` say.
namespace Game::CityGenerator
{
/// A square from above, with lanes (blue, a dot at the end), ways across intersections (orange), links across
/// connectors (violet), sidewalk waypoints (white), places (pink) and lights in the colour of their first second.
/// Without an area it shows all lanes.
std::unique_ptr<Texture> PictureFromAbove(SceneObject& root, std::optional<Rect> area = std::nullopt);

/// Drawn from `height` metres over the ground at a place, looking along a heading in degrees.
std::unique_ptr<Texture> PictureFromSaddle(Vector2 place, float heading, float height);

/// Poses on the lanes, each as far as can be from those before it.
std::vector<CityPose> SpreadViews(const SceneObject& root, int count);

/// Pictures at half their size, in rows of four from the top.
std::unique_ptr<Texture> ContactSheet(std::span<const std::unique_ptr<Texture>> pictures);
}
