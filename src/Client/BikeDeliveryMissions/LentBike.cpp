/*
 * Makes a bike count as the equipped one by overlaying the user's bike data with slots and nitro
 * worked out from the content tables. LendBike sets the three values and returns a handle that
 * clears them again.
 */
#include "Client/BikeDeliveryMissions/LentBike.h"

#include "Engine/Base/OrderedMap.h"
#include "Shared/User/Parts/NitroModel.h"
#include "Shared/User/Parts/UserBikes.h"
#include "WebContent/Content.h"
#include "WebContent/Records/BikeRecords.h"
#include "WebContent/Records/CustomisationRecords.h"

namespace Game
{
namespace
{
UserBikes::SlotList CreateEmulatedSlotsFromBikeId(const Content& content, int bikeId)
{
    OrderedMap<std::string, int> topLevels;
    // A slot not seen before starts at 0, so levels 1, 3 and 2 in the table leave 3.
    for (const WebContent::BikeSlotLevels& level : content.BikeSlotLevels)
        if (level.Bike == bikeId)
            topLevels[level.Slot] = std::max(topLevels[level.Slot], level.Level);

    UserBikes::SlotList slots;
    for (const auto& [code, level] : topLevels)
        slots.push_back(std::make_shared<UserBikes::BikeSlot>(bikeId, code, level));
    return slots;
}

/// Null for a bike without nitro.
std::shared_ptr<NitroModel> CreateEmulatedNitroFromBikeId(const Content& content, int bikeId)
{
    const WebContent::NitroProgressionSettings* top = nullptr;
    // On equal level numbers the later record wins.
    for (const WebContent::NitroProgressionSettings& level : content.NitroProgressionSettings)
        if (level.BikeId == bikeId && (!top || level.LevelNumber >= top->LevelNumber))
            top = &level;

    const WebContent::Bikes& bike = content.Bikes.At(bikeId);
    if (!bike.IsNitroActive || !top)
        return nullptr;
    // The tank holds the bike's base plus the top level's amount: 100 and 40 give 140.
    return std::make_shared<NitroModel>(content, bikeId, top->LevelNumber,
                                        bike.NitroMaxAmountBase + top->NitroMaxAmount);
}
}

Disposable LendBike(UserBikes& bikes, const Content& content, int bikeId)
{
    // The id comes last, because who follows it reads the other two.
    bikes.EmulatedSlots().SetValue(CreateEmulatedSlotsFromBikeId(content, bikeId));
    bikes.EmulatedNitro().SetValue(CreateEmulatedNitroFromBikeId(content, bikeId));
    bikes.SetLentBikeId(bikeId);
    // The reference is checked on disposal, as the user's bikes may be gone before the handle is.
    return Disposable::FromAction([bikes = Ref(&bikes)] {
        if (!bikes)
            return;
        bikes->EmulatedSlots().SetValue(std::nullopt);
        bikes->EmulatedNitro().SetValue(nullptr);
        // Last here too, so whoever follows the id finds slots and nitro already cleared.
        bikes->SetLentBikeId(std::nullopt);
    });
}
}
