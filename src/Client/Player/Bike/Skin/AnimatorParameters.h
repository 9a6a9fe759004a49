#pragma once

#include "Engine/Animation/Animator.h"
#include "Runtime/Build/Consts.h"

/// What the game tells the animators of bikes and riders. A controller lists only those that it uses.
namespace Game::AnimatorParameters
{
/// On the bike: throttle above 0, brake below. On foot: the share of the walking speed forwards.
constexpr AnimatorKey Vertical = Consts::HashVertical;
/// On the bike: the steering, -1..1. On foot: the share of the walking speed to the right.
constexpr AnimatorKey Horizontal = Consts::HashHorizontal;
/// In km/h, negative backwards.
constexpr AnimatorKey Speed = Consts::HashSpeed;
/// -1..1, and in degrees.
constexpr AnimatorKey Lean = Consts::HashLean;
constexpr AnimatorKey LeanAngle = "LeanAngle";
/// What the rider asks for: below 0 a wheelie, above 0 a stoppie. And what the bike does, in degrees.
constexpr AnimatorKey StoppieWheelie = Consts::StoppyWheelly;
constexpr AnimatorKey WheelLift = "WheelLift";
constexpr AnimatorKey InAir = Consts::HashInAir;
/// 0 none, 1 the stance of a scored flight, 2 and on the stunts on the buttons.
constexpr AnimatorKey StuntID = Consts::HashStuntButton;
constexpr int StuntStance = 1;
constexpr int FirstStuntButton = 2;
constexpr AnimatorKey OnFoot = "OnFoot";
constexpr AnimatorKey IsIdle = Consts::HashIsIdle;

// Triggers.
constexpr AnimatorKey GetOnBike = Consts::HashOnBike;
constexpr AnimatorKey RareIdle = Consts::HashRareIdle;
constexpr AnimatorKey GearSwitch = Consts::HashGearSwitch;
constexpr AnimatorKey DropStunt = Consts::HashDropStunt;
}
