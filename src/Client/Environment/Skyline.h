#pragma once

#include "Engine/Rendering/Visuals/MeshVisual.h"
#include "Runtime/Game.h"

namespace Game
{
/// Mountains and towns that lie kilometres beyond the end of the view, and show wherever nothing else does. The mesh
/// has their true size and place, and is drawn with "materials/Skyline".
class Skyline final : public MeshVisual
{
    OBJECT_TYPE(Skyline)

private:
    void AddTo(DrawList& list) override;
};
}
