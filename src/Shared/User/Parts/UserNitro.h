#pragma once

#include "Shared/User/Parts/NitroModel.h"
#include "Shared/User/Sections/Garage.h"
#include "Shared/User/UserPart.h"

namespace Game
{
namespace WebContent
{
struct NitroProgressionSettings;
}

class UserNitro final : public UserPart<NitroDiff>
{
public:
    UserNitro(const UserServices& services, const IUserBikes& bikes, const IUserMoney& money);

    /// One for every bike of the game data, owned or not.
    const std::vector<std::shared_ptr<NitroModel>>& NitroModels() const { return _nitroModels; }
    /// Null for an unknown bike.
    std::shared_ptr<NitroModel> FindNitroModel(int bikeId) const;

    /// Stores the fuel that is left.
    RpcCall SetNitroAmount(int bikeId, int nitroAmount);
    RpcCall UpgradeNitroLevel(int bikeId);
    /// Null at the last level.
    const WebContent::NitroProgressionSettings* NextLevelContent(int bikeId) const;
    bool IsMaxLevelReached(int bikeId) const { return !NextLevelContent(bikeId); }
    bool HasEnoughMoney(const WebContent::NitroProgressionSettings& nextLevelContent) const;

private:
    void Apply(const NitroDiff& section) override;

    const IUserBikes& _bikes;
    const IUserMoney& _money;
    std::vector<std::shared_ptr<NitroModel>> _nitroModels;
};
}
