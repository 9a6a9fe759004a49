#pragma once

#include "Engine/Reactive/ReactiveCollection.h"
#include "Engine/Reactive/ReactiveProperty.h"
#include "Shared/User/RewardMoney.h"
#include "Shared/User/Sections/Garage.h"
#include "Shared/User/UserPart.h"

namespace Game
{
class NitroModel;

/// Why a slot cannot be upgraded.
enum class UpgradeBikeSlotError
{
    Available, ///< it can
    Internal,  ///< the bike is not owned, or has no nitro
    Maximum,
    NotAffordable,
};

/// The bikes that the player owns, and the levels of their upgrade slots.
class UserBikes final : public UserPart<BikesDiff>
{
public:
    struct Bike
    {
        int Id = 0;
    };

    class BikeSlot
    {
    public:
        BikeSlot(int bikeId, std::string slotCode, int level)
            : _bikeId(bikeId), _slotCode(std::move(slotCode)), _level(level)
        {
        }

        int BikeId() const { return _bikeId; }
        const std::string& SlotCode() const { return _slotCode; }
        const ReadOnlyProperty<int>& Level() const { return _level; }

    private:
        friend UserBikes;

        int _bikeId;
        std::string _slotCode;
        ReactiveProperty<int> _level;
    };
    using SlotList = std::vector<std::shared_ptr<BikeSlot>>;

    UserBikes(const UserServices& services, const IUserMoney& money);

    // What counts instead of the player's own levels while a lent bike is ridden. Set by the lender, never stored.
    ReactiveProperty<std::optional<SlotList>>& EmulatedSlots() { return _emulatedSlots; }
    ReactiveProperty<std::shared_ptr<NitroModel>>& EmulatedNitro() { return _emulatedNitro; }
    /// Makes a bike that is only lent the `EquippedBikeId`, whatever the server says meanwhile, until none is set.
    void SetLentBikeId(std::optional<int> bikeId);

    const ReadOnlyProperty<int>& EquippedBikeId() const { return _equippedBikeId; }
    const ReactiveCollection<Bike>& AvailableBikes() const { return _availableBikes; }
    /// Those that the server has reported; any other slot is at level 1.
    const ReactiveCollection<std::shared_ptr<BikeSlot>>& Slots() const { return _slots; }

    RpcCall EquipBike(int bikeId);
    /// `force` skips the local check and asks the server for a gift.
    RpcCall BuyBike(int bikeId, const RpcAnalyticsData& analyticsData = {}, bool force = false);
    bool IsBikeAlreadyBought(int bikeId) const;
    bool CanBuyBike(int bikeId) const;

    RpcCall UpgradeBikeSlot(int bikeId, const std::string& slotCode);
    int GetBikeSlotLevelNumber(int bikeId, std::string_view slotCode) const;
    /// The price of the next level; empty if there is none.
    Price GetBikeSlotLevelUpgradePrices(int bikeId, std::string_view slotCode) const;
    bool CanUpgradeBikeSlot(int bikeId, std::string_view slotCode) const;
    UpgradeBikeSlotError GetUpgradeBikeSlotError(int bikeId, std::string_view slotCode) const;

private:
    void Apply(const BikesDiff& section) override;

    const IUserMoney& _money;
    int _ownBikeId = 0;
    std::optional<int> _lentBikeId;
    ReactiveProperty<int> _equippedBikeId;
    ReactiveCollection<Bike> _availableBikes;
    ReactiveCollection<std::shared_ptr<BikeSlot>> _slots;
    ReactiveProperty<std::optional<SlotList>> _emulatedSlots;
    ReactiveProperty<std::shared_ptr<NitroModel>> _emulatedNitro;
};
}
