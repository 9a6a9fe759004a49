#pragma once

// The city around the rider, and how it is drawn.

#include "Client/World/Steps/WorldStep.h"

namespace Game::Steps
{
void FindCity(WorldServices& world);
void FindEnvironment(WorldServices& world);
void SetUpTrafficState(WorldServices& world);
void InitTrafficLights(WorldServices& world);
/// Terrain that a scene has at its root lies level with the streets on it, and would flicker through them. The
/// generator leaves that gap itself, and puts its ground below another object.
void FixTerrainPosition(WorldServices& world);
void InitDistricts(WorldServices& world);
void InitGraphics(WorldServices& world);
void InitBillboards(WorldServices& world);
/// Once the environment is there, the sectors begin to stream.
void InitEnvironment(WorldServices& world);
}
