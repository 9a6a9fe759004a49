#pragma once

#include "Engine/Scene/Component.h"
#include "Runtime/Game.h"

namespace Game
{
enum class GenderType;

/// On a rider's skin: lets it stand idle while it is switched on. The garage room shows the one of the player's gender.
class PlayerInGarageView final : public Component
{
    OBJECT_TYPE(PlayerInGarageView)

    Game::GenderType GenderType() const { return _genderType; }

private:
    void OnStarted() override;

    Game::GenderType _genderType{};
};
}
