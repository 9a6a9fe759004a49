/*
 * Declares the lookup of shipped files and holds the animator's parameter names as hashes worked
 * out at compile time. The hash depends on the quoted text alone, so that text has to follow the
 * animator when a parameter is renamed there, while a constant can be renamed freely.
 */
#pragma once

#include "Engine/Base/NameHash.h"
#include "Runtime/Game.h"

#include <string>

namespace Game::Consts
{
/// The full path of a file that ships with the game.
std::string GetShippedContentPath(const std::string& relativePath);

// Animator parameters of riders, pedestrians and the garage.
constexpr int HashRareIdle = NameHash("RareIdle");
constexpr int HashIsIdle = NameHash("IsIdle");
constexpr int HashHorizontal = NameHash("Horizontal");
constexpr int HashVertical = NameHash("Vertical");
constexpr int HashIsMoving = NameHash("IsMoving");
constexpr int HashSpeed = NameHash("Speed");
// The constant and its text differ here: what is hashed is "GetOnBike", just as HashOffBike below
// hashes "GetOffBike".
constexpr int HashOnBike = NameHash("GetOnBike");
constexpr int HashStartStunt = NameHash("StartStunt");
constexpr int HashDropStunt = NameHash("DropStunt");
constexpr int HashOffBike = NameHash("GetOffBike");
constexpr int HashStuntButton = NameHash("StuntID");
constexpr int HashInAir = NameHash("InAir");
constexpr int HashLeftFootCurve = NameHash("IKWeightFootL");
constexpr int HashRightFootCurve = NameHash("IKWeightFootR");
constexpr int HashLeftHandCurve = NameHash("IKWeightHandL");
constexpr int HashRightHandCurve = NameHash("IKWeightHandR");
constexpr int HashPelvisCurve = NameHash("IKWeightPelvis");
constexpr int HashLean = NameHash("Lean");
// A hash like the others despite the missing prefix; the slash is part of the hashed text.
constexpr int StoppyWheelly = NameHash("Stoppy/Wheelly");
constexpr int HashGearSwitch = NameHash("GearSwitch");
constexpr int HashBikeUnlockEndSwitch = NameHash("End");
constexpr int HashPurchaseBike = NameHash("Purchase");
}
