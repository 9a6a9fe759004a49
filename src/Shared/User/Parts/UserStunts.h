/*
 * Declares the player's stunts as two lists filled from diffs, with queries over them and calls to
 * equip and buy. The queries answer from the lists as of the last diff, so a purchase shows up
 * only once the server has reported it.
 */
#pragma once

#include "Engine/Reactive/ReactiveCollection.h"
#include "Shared/User/Sections/Stunts.h"
#include "Shared/User/UserPart.h"

namespace Game
{
/// The stunts that the player owns, and which of them sit on the three buttons. Hidden stunts never appear.
class UserStunts final : public UserPart<StuntDiff>
{
public:
    struct EquippedStunt
    {
        std::string Code;
        /// 0, 1 or 2.
        int Button = 0;
    };

    struct AvailableStunt
    {
        std::string Code;
    };

    UserStunts(const UserServices& services, const IUserMoney& money);

    const std::vector<EquippedStunt>& EquippedStunts() const { return _equippedStunts.Items(); }
    const std::vector<AvailableStunt>& AvailableStunts() const { return _availableStunts.Items(); }

    // Refused without a call unless the button exists and the stunt is owned.
    RpcCall EquipStunt(int buttonCode, const std::string& stuntCode);
    RpcCall BuyStunt(const std::string& stuntCode);
    bool IsEquipped(int buttonCode, std::string_view stuntCode) const;
    bool IsOwned(std::string_view stuntCode) const;
    // False for a stunt that is unknown, already owned, without a price or too expensive.
    bool CanBuyStunt(std::string_view stuntCode) const;

private:
    void Apply(const StuntDiff& section) override;

    // Held by reference, so the money part must outlive this one.
    const IUserMoney& _money;
    ReactiveCollection<EquippedStunt> _equippedStunts;
    ReactiveCollection<AvailableStunt> _availableStunts;
};
}
