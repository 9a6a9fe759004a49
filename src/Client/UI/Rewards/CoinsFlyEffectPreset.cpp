#include "Client/UI/Rewards/CoinsFlyEffectPreset.h"

#include "Engine/Base/Format.h"
#include "Runtime/Log.h"

namespace Game
{
DESCRIBE(DataCoinsFlyEffect, FIELD(StartPosition), FIELD(StartSize), FIELD(DurationScaleAppearances),
         FIELD(DelayBeforeMovement), FIELD(DurationMove), FIELD(DurationScaleDisappearances));
DESCRIBE_TYPE(CoinsFlyEffectPreset, Asset, FIELD(_animationParameters));

DataCoinsFlyEffect CoinsFlyEffectPreset::GetDataEffect(WindowCoinsFlyEffectType type) const
{
    if (const DataCoinsFlyEffect* data = _animationParameters.Find(type))
        return *data;
    Log::Error(Format("The preset {0} has no flight for {1}", Address(), EnumText(type)));
    return {};
}
}
