/*
 * Lists, for each garage record, the members that its JSON form has. A nested record is described
 * under its owner's name, and the owner's own list names only the outer member, as `slots` does
 * for `Slot`.
 */
#include "Shared/User/Sections/Garage.h"

namespace Game
{
DESCRIBE(BikesDiff::Slot, FIELD(bikeId), FIELD(slotCode), FIELD(level));
DESCRIBE(BikesDiff, FIELD(equippedBikeId), FIELD(availableBikes), FIELD(slots));
DESCRIBE(GaragesDiff, FIELD(availableGarages));
DESCRIBE(NitroDiff::Amount, FIELD(bikeId), FIELD(amount), FIELD(levelNumber));
DESCRIBE(NitroDiff, FIELD(nitroAmounts));
DESCRIBE(NitroCustomizationDTO::Used, FIELD(bikeId), FIELD(fireColor), FIELD(traceShape), FIELD(traceColor));
DESCRIBE(NitroCustomizationDTO, FIELD(usedNitro), FIELD(availableNitro));
DESCRIBE(CustomizationDiff::SlotsColors, FIELD(slot1), FIELD(slot2), FIELD(slot3));
DESCRIBE(CustomizationDiff::Bike, FIELD(id), FIELD(colors), FIELD(slotsColors), FIELD(flagId), FIELD(flagDisabled));
DESCRIBE(CustomizationDiff, FIELD(bikes), FIELD(flags), FIELD(nitro));
}
