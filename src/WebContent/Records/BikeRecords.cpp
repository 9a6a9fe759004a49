/*
 * Describes the fields of bike, slot and skill records and follows their links to colors, money
 * and skills. Each link is looked up in `Content` on every call, so the records must be bound
 * first; an unbound one gives null without a log entry.
 */
#include "WebContent/Records/BikeRecords.h"

#include "WebContent/Content.h"

namespace Game::WebContent
{
// The first field listed is the one `ContentFile::KeyField` takes as the key, so it must stay
// first.
DESCRIBE(Bikes, FIELD(Id), FIELD(Title), FIELD(Preset), FIELD(IsHidden), FIELD(Order), FIELD(Type),
         FIELD(DefaultColorId), FIELD(Archetype), FIELD(NitroMaxAccelerationBasePercent), FIELD(NitroMaxAmountBase),
         FIELD(TitlePhrase), FIELD(NitroMaxSpeedBasePercent), FIELD(IsNitroActive));
DESCRIBE(BikePrices, FIELD(Id), FIELD(MoneyAmount), FIELD(BikeId), FIELD(MoneyCode));
DESCRIBE(BikeColorsAvailable, FIELD(Id), FIELD(BikeId), FIELD(CustomColorId));
DESCRIBE(BikeSkills, FIELD(Id), FIELD(BikeId), FIELD(SkillId), FIELD(Value));
// Keyed by `Code` instead of `Id`; its translations point back through `BikeSlotsCode`.
DESCRIBE(BikeSlots, FIELD(Code), FIELD(Sort), FIELD(Prefab), FIELD(Hidden), FIELD(BikeSlot), FIELD(Preset),
         FIELD(TitlePhrase));
DESCRIBE(BikeSlotsTranslations, FIELD(Id), FIELD(BikeSlotsCode), FIELD(LanguagesCode), FIELD(Title));
DESCRIBE(BikeSlotLevels, FIELD(Id), FIELD(Level), FIELD(Slot), FIELD(Bike), FIELD(Sort));
DESCRIBE(BikeSlotLevelPrices, FIELD(Id), FIELD(BikeSlotLevel), FIELD(Money), FIELD(Value));
DESCRIBE(BikeSlotLevelSkills, FIELD(Id), FIELD(Skill), FIELD(Value), FIELD(BikeSlotLevel));
DESCRIBE(Skills, FIELD(Id), FIELD(Title), FIELD(Code), FIELD(IsHidden), FIELD(Description), FIELD(MaxValue),
         FIELD(TitlePhrase), FIELD(DescriptionPhrase));
DESCRIBE(SkillSettings, FIELD(Id), FIELD(BikeWeightSkillCode), FIELD(BikeAccelerationSkillCode),
         FIELD(BikeBrakingSkillCode), FIELD(BikeManeuverabilitySkillCode), FIELD(BikeLoadCapacitySkillCode),
         FIELD(BikeMaxSpeedSkillCode), FIELD(BikeNitroMaxAmountSkillCode), FIELD(BikeNitroMaxAccelerationSkillCode));

// If no color has this id, the logged error names this file, because the default `caller` argument
// is filled in where `Follow` is called.
const CustomColors* Bikes::DefaultColor() const
{
    return Follow(&Content::CustomColors, DefaultColorId);
}

const Money* BikePrices::Money() const
{
    return Follow(&Content::Money, MoneyCode);
}

const CustomColors* BikeColorsAvailable::CustomColor() const
{
    return Follow(&Content::CustomColors, CustomColorId);
}

// `Skill` holds only the key; this gives the record, or null, so callers must check.
const Skills* BikeSlotLevelSkills::SkillResolve() const
{
    return Follow(&Content::Skills, Skill);
}
}
