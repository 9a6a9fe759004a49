#include "Client/Districts/DistrictsSystem.h"

#include "Engine/Reactive/ClockStreams.h"

namespace Game
{
std::optional<std::string> DistrictsSystem::GetDistrictCodeByPosition(Vector3 position, const DistrictsConfig& config)
{
    const std::string code = config.GetTechTitleDistrictByPoint(position);
    return code.empty() ? std::nullopt : std::optional(code);
}

void DistrictsSystem::Init()
{
    Disposables().Clear(); // it is initialised anew for each rider
    _availableDistrictCodes.clear();
    for (const auto& [code, district] : InputParams().Config->Districts)
        _availableDistrictCodes.push_back(code);
    const auto sync = [this] {
        _currentDistrictCode.SetValue(GetDistrictCodeByPosition(InputParams().PlayerPosition(), *InputParams().Config));
    };
    Streams::Interval(SyncPeriodSec).StartWith().Subscribe(sync).AddTo(Disposables());
}
}
