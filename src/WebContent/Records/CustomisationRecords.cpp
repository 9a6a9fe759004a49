/*
 * Lists the stored fields of paints, flags and nitro looks with their prices, and of the nitro
 * rules and levels. A price row holds one currency, so a price in two currencies takes two rows.
 * Each price row keeps only the code of its currency, which its `Money()` turns into the
 * currency's record.
 */
#include "WebContent/Records/CustomisationRecords.h"

#include "WebContent/Content.h"

namespace Game::WebContent
{
DESCRIBE(CustomColors, FIELD(Id), FIELD(TechTitle), FIELD(Preset), FIELD(Sort), FIELD(TitlePhrase),
         FIELD(DescriptionPhrase));
DESCRIBE(CustomColorPrices, FIELD(Id), FIELD(MoneyAmount), FIELD(CustomColorId), FIELD(MoneyCode));
DESCRIBE(CustomColorsTranslations, FIELD(Id), FIELD(CustomColorsId), FIELD(LanguagesCode), FIELD(Title),
         FIELD(Description));
DESCRIBE(CustomFlags, FIELD(Id), FIELD(TechTitle), FIELD(Preset), FIELD(Unavailable), FIELD(Sort), FIELD(TitlePhrase),
         FIELD(DescriptionPhrase));
DESCRIBE(CustomFlagPrices, FIELD(Id), FIELD(MoneyCode), FIELD(MoneyAmount), FIELD(CustomFlagId));
DESCRIBE(CustomFlagsTranslations, FIELD(Id), FIELD(CustomFlagsId), FIELD(LanguagesCode), FIELD(Title),
         FIELD(Description));
DESCRIBE(CustomNitro, FIELD(Id), FIELD(TechTitle), FIELD(TitleCode), FIELD(Order), FIELD(Type), FIELD(Preset),
         FIELD(MiningCode), FIELD(Hidden), FIELD(Color), FIELD(Shape), FIELD(TitlePhrase),
         FIELD(MiningDescriptionCodePhrase));
DESCRIBE(CustomNitroPrices, FIELD(Id), FIELD(CustomNitroId), FIELD(MoneyCode), FIELD(MoneyAmount));
// Consumption and minimum activation work together: at 5 fuel per 100 ms and a minimum of 500 ms,
// nitro needs 25 fuel to start.
DESCRIBE(NitroSettings, FIELD(Id), FIELD(NitroConsumptionPeriodMs), FIELD(NitroConsumptionAmount),
         FIELD(DefaultFireColorId), FIELD(DefaultTraceShapeId), FIELD(DefaultTraceColorId),
         FIELD(NitroRespectConversionRate), FIELD(NitroMinActivationMs));
// These values come on top of the bike's own, so a `NitroMaxAmount` of 50 on a base of 100 gives
// 150 fuel.
DESCRIBE(NitroProgressionSettings, FIELD(Id), FIELD(BikeId), FIELD(LevelNumber), FIELD(NitroMaxAmount),
         FIELD(NitroMaxSpeedRatio), FIELD(NitroMaxAccelerationRatio), FIELD(NitroMaxSpeedPercent),
         FIELD(NitroMaxAccelerationPercent));
DESCRIBE(NitroProgressionPrices, FIELD(Id), FIELD(NitroLevelId), FIELD(MoneyCode), FIELD(MoneyAmount));

// The return type still means the record type, but inside the class `Money` names this method,
// which is why the header writes `WebContent::Money`.
const Money* CustomColorPrices::Money() const
{
    return Follow(&Content::Money, MoneyCode);
}

const Money* CustomFlagPrices::Money() const
{
    return Follow(&Content::Money, MoneyCode);
}

const Money* CustomNitroPrices::Money() const
{
    return Follow(&Content::Money, MoneyCode);
}

const Money* NitroProgressionPrices::Money() const
{
    return Follow(&Content::Money, MoneyCode);
}
}
