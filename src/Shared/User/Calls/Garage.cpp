/*
 * Describes the bike, garage, nitro and look records field by field for JSON. `FIELD` uses the
 * member's own name, so renaming a member also renames it in the messages.
 */
#include "Shared/User/Calls/Garage.h"

namespace Game
{
DESCRIBE(BuyBikeRpcParameters, FIELD(bikeId), FIELD(force));
DESCRIBE(EquipBikeRpcParameters, FIELD(bikeId));
DESCRIBE(UpgradeBikeSlotRpcParameters, FIELD(bikeId), FIELD(slotCode));
DESCRIBE(BuyGarageRpcParameters, FIELD(garageCode), FIELD(garagePriceSetId));
DESCRIBE(SetNitroRpcParameters, FIELD(bikeId), FIELD(nitroAmount));
DESCRIBE(UpgradeNitroRpcParameters, FIELD(bikeId));
DESCRIBE(BuyBikeCustomizationColorRpcParameters, FIELD(bikeId), FIELD(colorId));
DESCRIBE(SetBikeCustomizationColorRpcParameters, FIELD(bikeId), FIELD(colorId), FIELD(slot));
DESCRIBE(BuyBikeCustomizationFlagRpcParameters, FIELD(flagId));
DESCRIBE(SetBikeCustomizationFlagRpcParameters, FIELD(bikeId), FIELD(flagId));
// Lists no `flagId`, and that absence is how a `custom_flag_set` message asks for the flag to be
// removed.
DESCRIBE(DisableBikeCustomizationFlagRpcParameters, FIELD(bikeId));
DESCRIBE(BuyNitroCustomizationRpcParameters, FIELD(nitroCustomId));
DESCRIBE(SetNitroCustomizationRpcParameters, FIELD(bikeId), FIELD(nitroCustomId));
}
