#pragma once

#include "Engine/Scene/Component.h"
#include "Runtime/Game.h"

namespace Game
{
enum class GenderType;

/// Marks a rider's figure in the garage room, which shows those of the player's gender.
class PlayerInGarageView final : public Component
{
    OBJECT_TYPE(PlayerInGarageView)

    Game::GenderType GenderType() const { return _genderType; }

private:
    Game::GenderType _genderType{};
};
}
