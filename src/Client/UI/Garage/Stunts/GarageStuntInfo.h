#pragma once

#include "Client/ClientInitializableComponent.h"

namespace Engine
{
class Image;
class Label;
}

namespace Game
{
class GarageStuntInfoItem;

struct GarageStuntInfoParams
{
    /// What it is compared with. A code that the game does not know compares it with itself.
    std::string EquippedCode;
    std::string SelectedCode;
};

/// A stunt's picture, name, kind and five figures. It is not seen for a stunt that the game does not know.
class GarageStuntInfo final : public ClientInitializableComponent<GarageStuntInfoParams>
{
    GAME_COMPONENT(GarageStuntInfo, GarageStuntInfoParams)

private:
    void Init() override;

    Ref<Image> _stuntIcon;
    Ref<Image> _categoryIcon;
    Ref<Label> _stuntTitle;
    Ref<Label> _categoryTitle;
    /// Points, time, extra points, multiplier and nitro.
    std::array<Ref<GarageStuntInfoItem>, 5> _infoItems;
};
}
