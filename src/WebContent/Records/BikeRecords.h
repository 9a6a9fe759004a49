#pragma once

#include "WebContent/ContentValues.h"
#include "WebContent/SmartTranslation.h"

namespace Game::WebContent
{
struct BikeColorsAvailable;
struct BikePrices;
struct BikeSkills;
struct BikeSlotLevelPrices;
struct BikeSlotLevelSkills;
struct BikeSlotsTranslations;
struct CustomColors;
struct Money;
struct Skills;

/// A bike model.
struct Bikes : ContentRecord
{
    RECORD(Bikes)
    int32_t Id = 0;
    ContentText Title;  ///< shown as it stands
    ContentText Preset; ///< address, and without one the garage leaves the bike out
    bool IsHidden = false;
    int32_t Order = 0; ///< place in the garage's list
    ContentText Type;  ///< what missions and events ask for
    int32_t DefaultColorId = 0;
    ContentText Archetype; ///< names the set of stunt animations
    int32_t NitroMaxAccelerationBasePercent = 0;
    int32_t NitroMaxAmountBase = 0; ///< fuel at nitro level 1
    ContentText TitlePhrase;
    int32_t NitroMaxSpeedBasePercent = 0;
    bool IsNitroActive = false;

    ChildList<WebContent::BikePrices> BikePrices;
    ChildList<BikeColorsAvailable> BikeAvailableColors;
    ChildList<BikeSkills> Skills;

    const CustomColors* DefaultColor() const;
};

/// One currency of a bike's price. Here as everywhere, all parts of a price are paid together.
struct BikePrices : ContentRecord
{
    RECORD(BikePrices)
    int32_t Id = 0;
    int32_t MoneyAmount = 0;
    int32_t BikeId = 0;
    ContentText MoneyCode;

    const WebContent::Money* Money() const;
};

/// A colour that the garage offers for a bike.
struct BikeColorsAvailable : ContentRecord
{
    RECORD(BikeColorsAvailable)
    int32_t Id = 0;
    int32_t BikeId = 0;
    int32_t CustomColorId = 0;

    const CustomColors* CustomColor() const;
};

/// A nominal value of a bike. What it rides with comes from `BikeSlotLevelSkills` alone.
struct BikeSkills : ContentRecord
{
    RECORD(BikeSkills)
    int32_t Id = 0;
    int32_t BikeId = 0;
    int32_t SkillId = 0;
    int32_t Value = 0;
};

/// A part of a bike that can be upgraded.
struct BikeSlots : ContentRecord
{
    RECORD(BikeSlots)
    ContentText Code;
    int32_t Sort = 0;
    ContentText Prefab;
    bool Hidden = false;
    int32_t BikeSlot = 0;
    ContentText Preset;
    ContentText TitlePhrase;

    SmartTranslation<BikeSlotsTranslations> TranslationsResolve;
};

struct BikeSlotsTranslations : ContentRecord
{
    RECORD(BikeSlotsTranslations)
    int32_t Id = 0;
    ContentText BikeSlotsCode;
    ContentText LanguagesCode;
    ContentText Title;
};

/// One level of one slot of one bike. Every slot starts at level 1.
struct BikeSlotLevels : ContentRecord
{
    RECORD(BikeSlotLevels)
    int32_t Id = 0;
    int32_t Level = 0;
    ContentText Slot; ///< code of a `BikeSlots`
    int32_t Bike = 0; ///< id of a `Bikes`
    int32_t Sort = 0;

    ChildList<BikeSlotLevelPrices> Prices;
    ChildList<BikeSlotLevelSkills> SkillsResolve;
};

/// One currency of what it costs to reach a level.
struct BikeSlotLevelPrices : ContentRecord
{
    RECORD(BikeSlotLevelPrices)
    int32_t Id = 0;
    int32_t BikeSlotLevel = 0;
    ContentText Money; ///< currency code
    int32_t Value = 0; ///< amount
};

/// What a slot adds to a skill while it is at this level; lower levels do not count.
struct BikeSlotLevelSkills : ContentRecord
{
    RECORD(BikeSlotLevelSkills)
    int32_t Id = 0;
    int32_t Skill = 0;
    int32_t Value = 0;
    int32_t BikeSlotLevel = 0;

    const Skills* SkillResolve() const;
};

/// A characteristic of bikes.
struct Skills : ContentRecord
{
    RECORD(Skills)
    int32_t Id = 0;
    ContentText Title;
    ContentText Code;
    bool IsHidden = false;
    ContentText Description;
    float MaxValue = 0; ///< a full bar in the garage
    ContentText TitlePhrase;
    ContentText DescriptionPhrase;
};

/// Which skill stands for which characteristic.
struct SkillSettings : ContentRecord
{
    RECORD(SkillSettings)
    int32_t Id = 0;
    ContentText BikeWeightSkillCode;
    ContentText BikeAccelerationSkillCode; ///< adds engine rpm per second
    ContentText BikeBrakingSkillCode;      ///< adds wheel rpm lost per second
    ContentText BikeManeuverabilitySkillCode;
    ContentText BikeLoadCapacitySkillCode;
    ContentText BikeMaxSpeedSkillCode; ///< adds km/h
    ContentText BikeNitroMaxAmountSkillCode;
    ContentText BikeNitroMaxAccelerationSkillCode;
};
}
