#pragma once

#include "Engine/Base/Vector2.h"
#include "Workshop/Script/ObjectName.h"

/// What a player could see and press right now.
namespace Game::Sight
{
/// A part of the screen is shown while something of it is drawn there, covered or not; a window once it has opened.
/// An object of the world is shown while it is active, wherever the camera looks.
bool IsShown(const ObjectName& name);
/// Not shown, and no window of that name is opening or closing either.
bool IsGone(const ObjectName& name);

struct Reach
{
    /// In screen pixels.
    Vector2 Point;
    /// Why a press cannot get there; empty if it can.
    std::string Obstacle;
};

/// Where a press reaches the first object of that name that one can reach, by the pointer's own hit test.
Reach FindReach(const ObjectName& name);

struct Pressable
{
    /// Includes its parent's: "Panel/Buy".
    std::string Name;
    /// In screen pixels.
    Vector2 Point;
};

/// All that a press reaches now, from back to front.
std::vector<Pressable> FindPressables();

/// Indented lines with the windows, controls and texts.
std::string DescribeScreen();
}
