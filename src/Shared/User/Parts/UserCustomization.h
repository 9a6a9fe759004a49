#pragma once

#include "Shared/User/Parts/UserNitroCustomization.h"
#include "Shared/User/Sections/Garage.h"

namespace Game
{
/// Paint and flags.
class UserCustomization final : public UserPart<CustomizationDiff>
{
public:
    struct Color
    {
        int Id = 0;
    };

    /// The colour ids on the front, middle and rear parts; 0 stands for the bike's default colour.
    struct SlotsColors
    {
        int Slot1 = 0;
        int Slot2 = 0;
        int Slot3 = 0;
    };

    struct Bike
    {
        int Id = 0;
        /// Those owned for this bike.
        std::vector<Color> Colors;
        UserCustomization::SlotsColors SlotsColors;
        int FlagId = 0;
        bool FlagDisabled = false;
    };

    struct Flag
    {
        int Id = 0;
    };

    UserCustomization(const UserServices& services, const IUserMoney& money);

    Game::UserNitroCustomization& UserNitroCustomization() { return _nitro; }
    /// Those that the player owns.
    const ReactiveCollection<Flag>& AvailableFlags() const { return _availableFlags; }
    const ReactiveCollection<Bike>& Bikes() const { return _bikes; }
    /// Null if the bike has no entry; holds until the next diff.
    const Bike* FindBike(int bikeId) const;

    RpcCall BuyBikeCustomizationColor(int bikeId, int colorId);
    /// `bikeSlotId` is 1 to 3.
    RpcCall SetBikeCustomizationColor(int bikeId, int bikeSlotId, int colorId);
    RpcCall BuyBikeCustomizationFlag(int flagId);
    RpcCall SetBikeCustomizationFlag(int bikeId, int flagId);
    RpcCall DisableBikeCustomizationFlag(int bikeId);

private:
    void Apply(const CustomizationDiff& section) override;
    bool OwnsColor(int bikeId, int colorId) const;
    bool OwnsFlag(int flagId) const;

    const IUserMoney& _money;
    ReactiveCollection<Bike> _bikes;
    ReactiveCollection<Flag> _availableFlags;
    Game::UserNitroCustomization _nitro;
};
}
