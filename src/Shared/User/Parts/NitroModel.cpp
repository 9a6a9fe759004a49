/*
 * Computes what a bike's nitro can do from its base values plus a bonus for its level. The current
 * and next getters go through `Current` and `Next`, which both end in `At`. These results are not
 * kept, so a changed level shows at the next call.
 */
#include "Shared/User/Parts/NitroModel.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/Math.h"
#include "Runtime/Log.h"
#include "Shared/User/PlayerRules.h"

namespace Game
{
namespace
{
float Ratio(int percent)
{
    return static_cast<float>(percent) / 100;
}
}

NitroModel::NitroModel(const Content& content, int bikeId, int level, int amount)
    : _content(content), _bikeId(bikeId), _amount(amount), _level(level)
{
}

// Burn rate times shortest activation: 10 units per 1000 ms and 500 ms give 5. The casts keep such
// a rate from becoming 0 in integer division.
int NitroModel::NitroStartAmount() const
{
    const WebContent::NitroSettings& settings = *_content.NitroSettings;
    const float perMillisecond = static_cast<float>(settings.NitroConsumptionAmount) /
                                 static_cast<float>(settings.NitroConsumptionPeriodMs.Count);
    return Math::RoundToInt(perMillisecond * static_cast<float>(settings.NitroMinActivationMs.Count));
}

int NitroModel::NitroTotalMaxAmount() const
{
    const WebContent::NitroProgressionSettings* top = nullptr;
    for (const WebContent::NitroProgressionSettings& row : _content.NitroProgressionSettings)
        if (row.BikeId == _bikeId && (!top || row.LevelNumber >= top->LevelNumber))
            top = &row;
    return _content.Bikes.At(_bikeId).NitroMaxAmountBase + (top ? top->NitroMaxAmount : 0);
}

NitroModel::Performance NitroModel::Current() const
{
    const int level = _level.Value();
    // A missing row is only logged and the values are still computed. The initial level may lack a
    // row without an error.
    if (level != InitialNitroLevel && !PlayerRules::FindNitroLevel(_content, _bikeId, level))
        Log::Error(Format("NitroProgressionSettings for bikeId {0} on level {1} not found.", _bikeId, level));
    return At(level);
}

NitroModel::Performance NitroModel::Next() const
{
    const int level = _level.Value();
    // Level 0 gets its current values here, even if level 1 has a row.
    return level != 0 && PlayerRules::FindNitroLevel(_content, _bikeId, level + 1) ? At(level + 1) : Current();
}

NitroModel::Performance NitroModel::At(int level) const
{
    const WebContent::Bikes& bike = _content.Bikes.At(_bikeId);
    // Null counts as a bonus of 0. A base of 30 percent and a bonus of 20 percent give a ratio of
    // 0.5.
    const WebContent::NitroProgressionSettings* bonus = PlayerRules::NitroBonus(_content, _bikeId, level);
    return {.MaxAmount = PlayerRules::NitroCapacity(_content, _bikeId, level),
            .SpeedRatio = Ratio(bike.NitroMaxSpeedBasePercent) + Ratio(bonus ? bonus->NitroMaxSpeedPercent : 0),
            .AccelerationRatio =
                Ratio(bike.NitroMaxAccelerationBasePercent) + Ratio(bonus ? bonus->NitroMaxAccelerationPercent : 0)};
}
}
