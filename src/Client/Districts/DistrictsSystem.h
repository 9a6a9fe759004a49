#pragma once

#include "Client/Districts/DistrictsConfig.h"
#include "Engine/Reactive/ReactiveProperty.h"
#include "Runtime/Initializable.h"

namespace Game
{
struct DistrictsSystemParams
{
    std::function<Vector3()> PlayerPosition;
    Ref<const DistrictsConfig> Config;
};

/// Tells which district the player is in: as of `Init`, and then of every tenth second.
class DistrictsSystem final : public Initializable<DistrictsSystemParams>
{
    INITIALIZABLE(DistrictsSystem, DistrictsSystemParams)

    static constexpr float SyncPeriodSec = 10;

    /// None outside all districts.
    static std::optional<std::string> GetDistrictCodeByPosition(Vector3 position, const DistrictsConfig& config);

    const ReadOnlyProperty<std::optional<std::string>>& CurrentDistrictCode() const { return _currentDistrictCode; }
    const std::vector<std::string>& AvailableDistrictCodes() const { return _availableDistrictCodes; }

private:
    void Init() override;

    ReactiveProperty<std::optional<std::string>> _currentDistrictCode;
    std::vector<std::string> _availableDistrictCodes;
};
}
