#pragma once

#include "Engine/Geometry/Mesh.h"
#include "Runtime/Game.h"

namespace Game::CityGenerator
{
/// The same surface with fewer triangles, nowhere further than `tolerance` metres from where it was. Corners where it
/// ends stay, so that it still meets its neighbours. Colours stay apart. It has no places in a texture.
MeshData Simplified(const MeshData& mesh, float tolerance);
}
