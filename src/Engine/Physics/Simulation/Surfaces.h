#pragma once

namespace Engine::Simulation
{
/// Makes the library ask the colliders about each pair of parts and each new contact point: whether their layers meet,
/// how their materials mix, and whether an edge of a triangle is only a seam.
void InstallSurfaceRules();
}
