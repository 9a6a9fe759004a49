#pragma once

#include "Client/ClientInitializableComponent.h"
#include "Client/UI/Garage/BikeSpecLines.h"

namespace Game
{
class GarageStuntInfoItem;

/// A line for each characteristic, with its present value and what would change. A skill that the game data lacks has
/// no line.
class ListCharacteristicsView final : public ClientInitializableComponent<std::vector<BikeSpecLine>>
{
    GAME_COMPONENT(ListCharacteristicsView, std::vector<BikeSpecLine>)

    const std::vector<Ref<GarageStuntInfoItem>>& SkillViews() const { return _skillViews; }

private:
    void Init() override;

    Ref<GarageStuntInfoItem> _skillViewTemplate;

    std::vector<Ref<GarageStuntInfoItem>> _skillViews;
};

using BikeSlotUpgradeSpecsView = ListCharacteristicsView;
}
