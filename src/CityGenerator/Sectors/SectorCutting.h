#pragma once

#include "Runtime/Game.h"

#include <string>

namespace Engine
{
class AssetWriter;
class SceneObject;
}

namespace Game::CityGenerator
{
/// Moves what is only seen from near into sectors of 200 m below `city`. Houses leave their colliders behind; lamps and
/// clutter take theirs along. Surfaces that the generator made and nothing touches, such as cables and fences, are
/// joined by material and go to the writer as streamed meshes of the world. Markings and the looks of solid surfaces
/// are joined too, to save draw calls, but are always there.
///
/// It is the last stage before the city is written: roads and blocks cannot be built again afterwards.
void CutIntoSectors(SceneObject& city, const std::string& world, AssetWriter& writer);
}
