#pragma once

#include "Client/ClientInitializableComponent.h"
#include "Client/UI/Windows/WindowLease.h"

namespace Game
{
class IPlayer;

struct BikeEmoticonsUiParams
{
    Ref<IPlayer> LocalPlayer;
};

/// The button that opens and closes the emoticon picker. It is seen while it is initialised.
class BikeEmoticonsUi final : public ClientInitializableComponent<BikeEmoticonsUiParams>
{
    GAME_COMPONENT(BikeEmoticonsUi, BikeEmoticonsUiParams)

private:
    void Init() override;
    void TogglePicker();

    Ref<Button> _emoticonsButton;

    WindowLease<> _emoticonsWindow;
};
}
