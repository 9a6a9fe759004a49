/*
 * Declares the steps that set up missions in a world; CreateMissionGround comes before the
 * player's factories, SetUpMissionTracker after the local player but before InitMissions, and
 * InitDeliveryStop after the nitro system is made.
 */
#pragma once

#include "Client/World/Steps/WorldStep.h"

namespace Game::Steps
{
void CreateMissionGround(WorldServices& world);
void SetUpMissionTracker(WorldServices& world);
void InitMissions(WorldServices& world);
void InitMissionSystems(WorldServices& world);
void InitStopAreas(WorldServices& world);
void InitCargoSystem(WorldServices& world);
void InitMechanismController(WorldServices& world);
void InitMissionAnalytics(WorldServices& world);
void InitCargoDamageText(WorldServices& world);
void InitDeliverySound(WorldServices& world);
void InitMissionTracker(WorldServices& world);
void InitDeliveryStop(WorldServices& world);
void RestoreMissionsOnRideOut(WorldServices& world);
}
