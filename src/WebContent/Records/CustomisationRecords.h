#pragma once

#include "WebContent/ContentValues.h"
#include "WebContent/SmartTranslation.h"

namespace Game::WebContent
{
struct CustomColorPrices;
struct CustomColorsTranslations;
struct CustomFlagPrices;
struct CustomFlagsTranslations;
struct CustomNitroPrices;
struct Money;
struct NitroProgressionPrices;

/// A paint.
struct CustomColors : ContentRecord
{
    RECORD(CustomColors)
    int32_t Id = 0;
    ContentText TechTitle;
    ContentText Preset; ///< the colour as "#RRGGBB"
    int32_t Sort = 0;
    ContentText TitlePhrase;
    ContentText DescriptionPhrase;

    ChildList<CustomColorPrices> PricesResolve;
    SmartTranslation<CustomColorsTranslations> TranslationsResolve;
};

/// One currency of a paint's price.
struct CustomColorPrices : ContentRecord
{
    RECORD(CustomColorPrices)
    int32_t Id = 0;
    int32_t MoneyAmount = 0;
    int32_t CustomColorId = 0;
    ContentText MoneyCode;

    const WebContent::Money* Money() const;
};

struct CustomColorsTranslations : ContentRecord
{
    RECORD(CustomColorsTranslations)
    int32_t Id = 0;
    int32_t CustomColorsId = 0;
    ContentText LanguagesCode;
    ContentText Title;
    ContentText Description;
};

/// A flag for the bike. Ids 0 and 1 both mean the free default flag.
struct CustomFlags : ContentRecord
{
    RECORD(CustomFlags)
    int32_t Id = 0;
    ContentText TechTitle;
    ContentText Preset;       ///< address of the picture
    bool Unavailable = false; ///< neither listed nor sold
    int32_t Sort = 0;
    ContentText TitlePhrase;
    ContentText DescriptionPhrase;

    ChildList<CustomFlagPrices> PricesResolve;
    SmartTranslation<CustomFlagsTranslations> TranslationsResolve;
};

/// One currency of a flag's price.
struct CustomFlagPrices : ContentRecord
{
    RECORD(CustomFlagPrices)
    int32_t Id = 0;
    ContentText MoneyCode;
    int32_t MoneyAmount = 0;
    int32_t CustomFlagId = 0;

    const WebContent::Money* Money() const;
};

struct CustomFlagsTranslations : ContentRecord
{
    RECORD(CustomFlagsTranslations)
    int32_t Id = 0;
    int32_t CustomFlagsId = 0;
    ContentText LanguagesCode;
    ContentText Title;
    ContentText Description;
};

/// A look of the nitro. One without a price is not for sale.
struct CustomNitro : ContentRecord
{
    RECORD(CustomNitro)
    int32_t Id = 0;
    ContentText TechTitle;
    ContentText TitleCode;
    int32_t Order = 0;
    ContentText Type; ///< "traceShape", "traceColor", else a fire colour
    ContentText Preset;
    ContentText MiningCode;
    bool Hidden = false;
    ContentText Color; ///< "#RRGGBB"
    ContentText Shape; ///< name, and address of the icon
    ContentText TitlePhrase;
    ContentText MiningDescriptionCodePhrase;

    ChildList<CustomNitroPrices> PricesResolve;
};

/// One currency of a nitro look's price.
struct CustomNitroPrices : ContentRecord
{
    RECORD(CustomNitroPrices)
    int32_t Id = 0;
    int32_t CustomNitroId = 0;
    ContentText MoneyCode;
    int32_t MoneyAmount = 0;

    const WebContent::Money* Money() const;
};

/// Nitro rules of all bikes.
struct NitroSettings : ContentRecord
{
    RECORD(NitroSettings)
    int32_t Id = 0;
    Milliseconds NitroConsumptionPeriodMs;
    int32_t NitroConsumptionAmount = 0; ///< fuel burnt per period
    int32_t DefaultFireColorId = 0;
    int32_t DefaultTraceShapeId = 0;
    int32_t DefaultTraceColorId = 0;
    float NitroRespectConversionRate = 0; ///< fuel per stunt point
    Milliseconds NitroMinActivationMs;    ///< nitro starts only with fuel for this long
};

/// One nitro level of one bike. Its values are added to the bike's base values.
struct NitroProgressionSettings : ContentRecord
{
    RECORD(NitroProgressionSettings)
    int32_t Id = 0;
    int32_t BikeId = 0;
    int32_t LevelNumber = 0;
    int32_t NitroMaxAmount = 0;
    float NitroMaxSpeedRatio = 0;
    float NitroMaxAccelerationRatio = 0;
    int32_t NitroMaxSpeedPercent = 0;
    int32_t NitroMaxAccelerationPercent = 0;

    ChildList<NitroProgressionPrices> PricesResolve;
};

/// One currency of what a nitro level costs.
struct NitroProgressionPrices : ContentRecord
{
    RECORD(NitroProgressionPrices)
    int32_t Id = 0;
    int32_t NitroLevelId = 0;
    ContentText MoneyCode;
    int32_t MoneyAmount = 0;

    const WebContent::Money* Money() const;
};
}
