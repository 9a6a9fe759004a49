#pragma once

#include "Engine/Base/Ref.h"
#include "Runtime/Game.h"
#include "Shared/User/RewardMoney.h"

namespace Game
{
class Content;
class RpcCall;
class User;

enum class UpgradeState
{
    UpgradeAllowed,
    MaxLevelReached,
    NotEnoughMoney, ///< or the bike is not the player's
};

/// One slot of one bike, as the player's state has it at the moment of asking. The slot "nitro" is the bike's nitro,
/// which has levels and a call of its own.
class BikeSlotModel
{
public:
    BikeSlotModel() = default;
    /// The content must outlive it.
    BikeSlotModel(Ref<User> user, const Content& content, int bikeId, std::string slotCode);

    /// Nitro first if the bike has it, then the slots that have levels for this bike and are not hidden.
    static std::vector<BikeSlotModel> AllOf(Ref<User> user, const Content& content, int bikeId);

    int BikeId() const { return _bikeId; }
    const std::string& SlotCode() const { return _slotCode; }
    bool IsNitro() const;
    /// The phrase key of the slot's title; its code, if the slot has no record.
    std::string TitlePhrase() const;

    int Level() const;
    int MaxLevel() const;
    UpgradeState GetState() const;
    /// The price of the next level; empty at the last.
    Price GetPrices() const;
    RpcCall Upgrade() const;

private:
    bool HasLevel(int level) const;

    Ref<User> _user;
    const Content* _content = nullptr;
    int _bikeId = 0;
    std::string _slotCode;
};
}
