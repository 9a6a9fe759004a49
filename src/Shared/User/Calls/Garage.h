/*
 * Ties the calls for buying, equipping, upgrading and painting bikes to their parameter records.
 * The records hold ids, codes and settings but no prices paid, so costs are for the receiver to
 * find. A purchase and its use are separate calls with separate records: a flag or nitro look is
 * bought by id, then set on a bike.
 */
#pragma once

// Bikes, garages, nitro and looks.

#include "Shared/User/Calls/RemoteCall.h"

namespace Game
{
struct BuyBikeRpcParameters
{
    RECORD(BuyBikeRpcParameters)
    int bikeId = 0;
    /// Gives it without paying: a cheat, for servers that allow it.
    bool force = false;
};

struct EquipBikeRpcParameters
{
    RECORD(EquipBikeRpcParameters)
    int bikeId = 0;
};

// `slotCode` is a text that names an upgrade slot and has nothing to do with the numbered paint
// `slot` of the colour record. The level wanted is not sent.
struct UpgradeBikeSlotRpcParameters
{
    RECORD(UpgradeBikeSlotRpcParameters)
    int bikeId = 0;
    std::string slotCode;
};

struct BuyGarageRpcParameters
{
    RECORD(BuyGarageRpcParameters)
    std::string garageCode;
    int garagePriceSetId = 0;
};

struct SetNitroRpcParameters
{
    RECORD(SetNitroRpcParameters)
    int bikeId = 0;
    int nitroAmount = 0;
};

struct UpgradeNitroRpcParameters
{
    RECORD(UpgradeNitroRpcParameters)
    int bikeId = 0;
};

struct BuyBikeCustomizationColorRpcParameters
{
    RECORD(BuyBikeCustomizationColorRpcParameters)
    int bikeId = 0;
    int colorId = 0;
};

// `slot` must be filled in, since its default of 0 is not one of the three paint slots.
struct SetBikeCustomizationColorRpcParameters
{
    RECORD(SetBikeCustomizationColorRpcParameters)
    int bikeId = 0;
    int colorId = 0;
    /// The paint slot, 1 to 3.
    int slot = 0;
};

struct BuyBikeCustomizationFlagRpcParameters
{
    RECORD(BuyBikeCustomizationFlagRpcParameters)
    int flagId = 0;
};

// Test the optional itself, not its number: a present 0 is a flag id, and an empty one is a
// removal.
struct SetBikeCustomizationFlagRpcParameters
{
    RECORD(SetBikeCustomizationFlagRpcParameters)
    int bikeId = 0;
    /// Absent takes the flag off.
    std::optional<int> flagId;
};

struct DisableBikeCustomizationFlagRpcParameters
{
    RECORD(DisableBikeCustomizationFlagRpcParameters)
    int bikeId = 0;
};

struct BuyNitroCustomizationRpcParameters
{
    RECORD(BuyNitroCustomizationRpcParameters)
    int nitroCustomId = 0;
};

struct SetNitroCustomizationRpcParameters
{
    RECORD(SetNitroCustomizationRpcParameters)
    int bikeId = 0;
    int nitroCustomId = 0;
};

namespace Calls
{
inline constexpr RemoteCall<BuyBikeRpcParameters> BikeBuy{"bike_buy"};
inline constexpr RemoteCall<EquipBikeRpcParameters> BikeEquip{"bike_equip"};
inline constexpr RemoteCall<UpgradeBikeSlotRpcParameters> BikeUpgrade{"bike_upgrade"};
inline constexpr RemoteCall<BuyGarageRpcParameters> GarageBuy{"garage_buy"};
inline constexpr RemoteCall<SetNitroRpcParameters> NitroSetAmount{"nitro_set_amount"};
inline constexpr RemoteCall<UpgradeNitroRpcParameters> NitroUpgradeLevel{"nitro_upgrade_level"};
inline constexpr RemoteCall<BuyBikeCustomizationColorRpcParameters> CustomColorBuy{"custom_color_buy"};
inline constexpr RemoteCall<SetBikeCustomizationColorRpcParameters> CustomColorSet{"custom_color_set"};
inline constexpr RemoteCall<BuyBikeCustomizationFlagRpcParameters> CustomFlagBuy{"custom_flag_buy"};
inline constexpr RemoteCall<SetBikeCustomizationFlagRpcParameters> CustomFlagSet{"custom_flag_set"};
// Two constants share this name, differing just in the record. A rule for `custom_flag_set` must
// accept a message with no `flagId`, or removing a flag through this constant fails.
inline constexpr RemoteCall<DisableBikeCustomizationFlagRpcParameters> CustomFlagDisable{"custom_flag_set"};
inline constexpr RemoteCall<BuyNitroCustomizationRpcParameters> NitroBuyCustomization{"nitro_buy_customization"};
inline constexpr RemoteCall<SetNitroCustomizationRpcParameters> NitroSetCustomization{"nitro_set_customization"};
}
}
