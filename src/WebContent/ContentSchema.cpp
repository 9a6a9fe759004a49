/*
 * Builds two constant arrays at compile time: one entry for each content file, with its key, table
 * shape, record type and place in `Content`, and one entry for each member that lists child
 * records. Code that knows no record type walks these arrays, or searches them from the front by
 * key or record description, then reaches the real table with `ContentFile::In`. Nothing here
 * changes at run time, so the functions can be called in any order, and the spans and pointers
 * into the arrays stay valid for the whole run. Records and fields are told apart by the addresses
 * of their descriptions.
 */
#include "WebContent/ContentSchema.h"

#include "Engine/Base/Text.h"
#include "WebContent/Content.h"

namespace Game
{
using namespace Engine;
using namespace WebContent;

namespace
{
// Derives everything but the two names and the offset from the table's type, so a changed member
// type in `Content` carries over to the schema without an edit here.
template <class Table>
constexpr ContentFile MakeFile(std::string_view key, std::string_view name, size_t offset)
{
    // A record with, say, a `std::string` member stops the build here. Texts are therefore
    // `ContentText` views, and the table that holds the record owns the letters.
    static_assert(std::is_trivially_copyable_v<typename Table::Record>, "Tables fill and move records as bytes");
    // The shape follows the key type: a table keyed by `int32_t` gives `ById`, one keyed by
    // `std::string_view` gives `ByCode`, and a `SettingsRecord` gives `Settings`.
    return {key, name, Table::Shape, &TypeOf<typename Table::Record>, offset};
}

// The child's record type comes from the list's `value_type`, so only the parent field is given by
// name. The address of `parent` is kept, hence it has to be a description with static storage, as
// `Parent::Desc` is.
template <class List>
constexpr ChildRelation MakeRelation(const RecordDesc& parent, std::string_view member, size_t offset,
                                     std::string_view parentField)
{
    using Child = typename List::value_type;
    // The last value is true only if the member is declared as exactly `SmartTranslation<Child>`;
    // a plain `ChildList<Child>` gives false. Changing the member's type is thus enough to change
    // how the relation is marked.
    return {&parent, member, offset, &Child::Desc, parentField, std::is_same_v<List, SmartTranslation<Child>>};
}

// The key is free text, while the member is checked by the compiler and also supplies `Name`.
// `CONTENT_FILE("phrases_translations", PhrasesTranslations)` yields that key, the name
// "PhrasesTranslations" and the offset of `Content::PhrasesTranslations`.
#define CONTENT_FILE(key, member) MakeFile<decltype(Content::member)>(key, #member, offsetof(Content, member))
// `parentField` only becomes a string, so the compiler does not notice a misspelled one; it shows
// when `FindField` gives null for it. `CHILDREN(BikeSlotLevels, Prices, BikeSlotLevel)` yields the
// member "Prices" and the parent field "BikeSlotLevel", which is a field of the child record.
#define CHILDREN(Parent, member, parentField)                                                                          \
    MakeRelation<decltype(Parent::member)>(Parent::Desc, #member, offsetof(Parent, member), #parentField)

// The key has to match the file and the member has to match `Content`, and the two may differ by
// more than the first letter, as with "BikeSlots_translations" and `BikeSlotsTranslations`. Moving
// an entry changes the order of loading. Keys must differ by more than letter case, since
// `FindFile` ignores case and would stop at the earlier entry.
constexpr ContentFile AllFiles[] = {
    CONTENT_FILE("BikeSlotLevelPrices", BikeSlotLevelPrices),
    CONTENT_FILE("BikeSlotLevelSkills", BikeSlotLevelSkills),
    CONTENT_FILE("BikeSlotLevels", BikeSlotLevels),
    CONTENT_FILE("BikeSlots", BikeSlots),
    CONTENT_FILE("BikeSlots_translations", BikeSlotsTranslations),
    CONTENT_FILE("Districts", Districts),
    CONTENT_FILE("Districts_translations", DistrictsTranslations),
    CONTENT_FILE("anticheatSettings", AnticheatSettings),
    CONTENT_FILE("bikeColorsAvailable", BikeColorsAvailable),
    CONTENT_FILE("bikeDeliveryMissionCooldownSettings", BikeDeliveryMissionCooldownSettings),
    CONTENT_FILE("bikeDeliveryMissionSettings", BikeDeliveryMissionSettings),
    CONTENT_FILE("bikeDeliveryMissions", BikeDeliveryMissions),
    CONTENT_FILE("bikePrices", BikePrices),
    CONTENT_FILE("bikeSkills", BikeSkills),
    CONTENT_FILE("bikes", Bikes),
    CONTENT_FILE("bonusItemTypes", BonusItemTypes),
    CONTENT_FILE("bonusItems", BonusItems),
    CONTENT_FILE("bonusStuntVariant", BonusStuntVariant),
    CONTENT_FILE("bonusVariants", BonusVariants),
    CONTENT_FILE("bonuses", Bonuses),
    CONTENT_FILE("campaignMissionChains", CampaignMissionChains),
    CONTENT_FILE("campaignMissionChains_translations", CampaignMissionChainsTranslations),
    CONTENT_FILE("campaignMissionRewards", CampaignMissionRewards),
    CONTENT_FILE("campaignMissions", CampaignMissions),
    CONTENT_FILE("campaignMissions_translations", CampaignMissionsTranslations),
    CONTENT_FILE("cargoMechanisms", CargoMechanisms),
    CONTENT_FILE("cargos", Cargos),
    CONTENT_FILE("chatSettings", ChatSettings),
    CONTENT_FILE("clientBuilds", ClientBuilds),
    CONTENT_FILE("clientVersions", ClientVersions),
    CONTENT_FILE("collectableRepeatableTypes", CollectableRepeatableTypes),
    CONTENT_FILE("collectableTypes", CollectableTypes),
    CONTENT_FILE("collectables", Collectables),
    CONTENT_FILE("customColorPrices", CustomColorPrices),
    CONTENT_FILE("customColors", CustomColors),
    CONTENT_FILE("customColors_translations", CustomColorsTranslations),
    CONTENT_FILE("customFlagPrices", CustomFlagPrices),
    CONTENT_FILE("customFlags", CustomFlags),
    CONTENT_FILE("customFlags_translations", CustomFlagsTranslations),
    CONTENT_FILE("customNitro", CustomNitro),
    CONTENT_FILE("customNitroPrices", CustomNitroPrices),
    CONTENT_FILE("dailyRewardCustomEntry", DailyRewardCustomEntry),
    CONTENT_FILE("dailyRewards", DailyRewards),
    CONTENT_FILE("dailySettings", DailySettings),
    CONTENT_FILE("dailyTaskDelivery", DailyTaskDelivery),
    CONTENT_FILE("dailyTaskJump", DailyTaskJump),
    CONTENT_FILE("dailyTaskMastery", DailyTaskMastery),
    CONTENT_FILE("dailyTaskMechanism", DailyTaskMechanism),
    CONTENT_FILE("dailyTaskMoney", DailyTaskMoney),
    CONTENT_FILE("dailyTaskRace", DailyTaskRace),
    CONTENT_FILE("dailyTaskStunt", DailyTaskStunt),
    CONTENT_FILE("dailyTaskStuntMission", DailyTaskStuntMission),
    CONTENT_FILE("dailyTasks", DailyTasks),
    CONTENT_FILE("dailyTasks_variantIds", DailyTasksVariantIds),
    CONTENT_FILE("dangerousDrivingRewards", DangerousDrivingRewards),
    CONTENT_FILE("defaultUsers", DefaultUsers),
    CONTENT_FILE("deliveryEventAreaCargos", DeliveryEventAreaCargos),
    CONTENT_FILE("deliveryEventAreas", DeliveryEventAreas),
    CONTENT_FILE("deliveryEventBaseRewards", DeliveryEventBaseRewards),
    CONTENT_FILE("deliveryEventMechanismReward", DeliveryEventMechanismReward),
    CONTENT_FILE("deliveryEventMechanisms", DeliveryEventMechanisms),
    CONTENT_FILE("districtGoalRewards", DistrictGoalRewards),
    CONTENT_FILE("eventEntries", EventEntries),
    CONTENT_FILE("eventSettings", EventSettings),
    CONTENT_FILE("eventTypes", EventTypes),
    CONTENT_FILE("eventTypes_translations", EventTypesTranslations),
    CONTENT_FILE("fastDrivingCargoSets", FastDrivingCargoSets),
    CONTENT_FILE("fastTrackMissions", FastTrackMissions),
    CONTENT_FILE("fastTrackMissionsRequiredBikeTypes", FastTrackMissionsRequiredBikeTypes),
    CONTENT_FILE("followMissonsSettings", FollowMissonsSettings),
    CONTENT_FILE("gameSettings", GameSettings),
    CONTENT_FILE("garagePriceSets", GaragePriceSets),
    CONTENT_FILE("garagePrices", GaragePrices),
    CONTENT_FILE("garages", Garages),
    CONTENT_FILE("goals", Goals),
    CONTENT_FILE("goals_translations", GoalsTranslations),
    CONTENT_FILE("jumpCheckAreas", JumpCheckAreas),
    CONTENT_FILE("jumpChecks", JumpChecks),
    CONTENT_FILE("languages", Languages),
    CONTENT_FILE("masteryEventBikeTypes", MasteryEventBikeTypes),
    CONTENT_FILE("masteryEventRewardLikes", MasteryEventRewardLikes),
    CONTENT_FILE("masteryEventStuntCategories", MasteryEventStuntCategories),
    CONTENT_FILE("mechanismCollectorVariant", MechanismCollectorVariant),
    CONTENT_FILE("mechanismDangerousDrivingVariant", MechanismDangerousDrivingVariant),
    CONTENT_FILE("mechanismFastDrivingVariant", MechanismFastDrivingVariant),
    CONTENT_FILE("mechanismFlightVariant", MechanismFlightVariant),
    CONTENT_FILE("mechanismHeatingVariant", MechanismHeatingVariant),
    CONTENT_FILE("mechanismStuntMakerVariant", MechanismStuntMakerVariant),
    CONTENT_FILE("mechanisms", Mechanisms),
    CONTENT_FILE("mechanismsVariants", MechanismsVariants),
    CONTENT_FILE("missionDamageModifiers", MissionDamageModifiers),
    CONTENT_FILE("missionDifficultyModifiers", MissionDifficultyModifiers),
    CONTENT_FILE("missionGeneratorSettings", MissionGeneratorSettings),
    CONTENT_FILE("missionGenericSettings", MissionGenericSettings),
    CONTENT_FILE("missionTargets", MissionTargets),
    CONTENT_FILE("money", Money),
    CONTENT_FILE("moneyExchanges", MoneyExchanges),
    CONTENT_FILE("newTutorialSettings", NewTutorialSettings),
    CONTENT_FILE("nitroProgressionPrices", NitroProgressionPrices),
    CONTENT_FILE("nitroProgressionSettings", NitroProgressionSettings),
    CONTENT_FILE("nitroSettings", NitroSettings),
    CONTENT_FILE("notificationCategories", NotificationCategories),
    CONTENT_FILE("notifications", Notifications),
    CONTENT_FILE("phrases", Phrases),
    CONTENT_FILE("phrases_translations", PhrasesTranslations),
    CONTENT_FILE("profileSettings", ProfileSettings),
    CONTENT_FILE("raceBikeTypes", RaceBikeTypes),
    CONTENT_FILE("raceReward", RaceReward),
    CONTENT_FILE("races", Races),
    CONTENT_FILE("races_translations", RacesTranslations),
    CONTENT_FILE("realmLanguages", RealmLanguages),
    CONTENT_FILE("realmSettings", RealmSettings),
    CONTENT_FILE("realtimeServers", RealtimeServers),
    CONTENT_FILE("serverEnvironments", ServerEnvironments),
    CONTENT_FILE("serverEnvironments_realtimeServers", ServerEnvironmentsRealtimeServers),
    CONTENT_FILE("serverErrors", ServerErrors),
    CONTENT_FILE("serverErrors_translations", ServerErrorsTranslations),
    CONTENT_FILE("settingsDeliveryEvent", SettingsDeliveryEvent),
    CONTENT_FILE("settingsMasteryEvent", SettingsMasteryEvent),
    CONTENT_FILE("settingsMasteryEvent_translations", SettingsMasteryEventTranslations),
    CONTENT_FILE("settingsRace", SettingsRace),
    CONTENT_FILE("settingsRace_translations", SettingsRaceTranslations),
    CONTENT_FILE("settingsTournamentEvent", SettingsTournamentEvent),
    CONTENT_FILE("skillSettings", SkillSettings),
    CONTENT_FILE("skills", Skills),
    CONTENT_FILE("socialNetworks", SocialNetworks),
    CONTENT_FILE("speedCheckThresholds", SpeedCheckThresholds),
    CONTENT_FILE("speedChecks", SpeedChecks),
    CONTENT_FILE("stuntCategories", StuntCategories),
    CONTENT_FILE("stuntCheckSequenceStunts", StuntCheckSequenceStunts),
    CONTENT_FILE("stuntCheckSequences", StuntCheckSequences),
    CONTENT_FILE("stuntChecks", StuntChecks),
    CONTENT_FILE("stuntMissionSettings", StuntMissionSettings),
    CONTENT_FILE("stuntPrices", StuntPrices),
    CONTENT_FILE("stuntSettings", StuntSettings),
    CONTENT_FILE("stunts", Stunts),
    CONTENT_FILE("styleRanks", StyleRanks),
    CONTENT_FILE("tournamentEventRewardValues", TournamentEventRewardValues),
    CONTENT_FILE("tutorialSettings", TutorialSettings),
    CONTENT_FILE("tutorialStepOne", TutorialStepOne),
    CONTENT_FILE("tutorialStepThree", TutorialStepThree),
    CONTENT_FILE("tutorialStepTwo", TutorialStepTwo),
    CONTENT_FILE("uiSettings", UiSettings),
    CONTENT_FILE("videoAdSettings", VideoAdSettings),
};

// Parents are record types, not members of `Content`, which is why `Bonus` stands here although no
// table member has that name. A parent may have several lists, as `Bikes` does, and a child may be
// a parent itself: `Garages` list `GaragePriceSets`, which in turn list `GaragePrices`. In the
// translation rows at the end the parent field is the parent table's name followed by "Id" or
// "Code", for example `BikeSlotsCode` for `BikeSlots`, whose key is a code.
constexpr ChildRelation AllRelations[] = {
    CHILDREN(Bikes, BikePrices, BikeId),
    CHILDREN(Bikes, BikeAvailableColors, BikeId),
    CHILDREN(Bikes, Skills, BikeId),
    CHILDREN(BikeSlotLevels, Prices, BikeSlotLevel),
    CHILDREN(BikeSlotLevels, SkillsResolve, BikeSlotLevel),
    CHILDREN(CustomColors, PricesResolve, CustomColorId),
    CHILDREN(CustomFlags, PricesResolve, CustomFlagId),
    CHILDREN(CustomNitro, PricesResolve, CustomNitroId),
    CHILDREN(NitroProgressionSettings, PricesResolve, NitroLevelId),
    CHILDREN(Money, Exchanges, TargetMoneyCode),
    CHILDREN(Garages, GaragePriceSets, GarageCode),
    CHILDREN(GaragePriceSets, GaragePrices, GaragePriceSetId),
    CHILDREN(MissionGeneratorSettings, DamageModifiers, SettingId),
    CHILDREN(MissionGeneratorSettings, DifficultyModifiers, SettingId),
    CHILDREN(MissionGeneratorSettings, GenericSettingsResolve, SettingId),
    CHILDREN(Cargos, Mechanisms, CargoCode),
    CHILDREN(Mechanisms, Variants, MechanismId),
    CHILDREN(MechanismFastDrivingVariant, CargoSets, FastDrivingId),
    CHILDREN(CampaignMissions, RewardResolve, CampaignMission),
    CHILDREN(BikeDeliveryMissionSettings, CooldownSettings, BikeDeliveryMissionSettingId),
    CHILDREN(FastTrackMissions, RequiredBikeTypesResolve, FastTrackMissionCode),
    CHILDREN(Bonus, Items, BonusId),
    CHILDREN(Bonus, Variants, BonusId),
    CHILDREN(SettingsTournamentEvent, RewardValues, SettingsId),
    CHILDREN(Races, RaceRewardResolve, RaceId),
    CHILDREN(Races, BikeTypes, RaceId),
    CHILDREN(DailyTasks, Variants, DailyTaskId),
    CHILDREN(DailyRewards, CustomEntries, DailyRewardId),
    CHILDREN(SettingsMasteryEvent, RewardLikesResolve, SettingsId),
    CHILDREN(SettingsMasteryEvent, BikeTypes, SettingsId),
    CHILDREN(SettingsMasteryEvent, StuntCategories, SettingsId),
    CHILDREN(SettingsDeliveryEvent, BaseRewardResolve, SettingsId),
    CHILDREN(SettingsDeliveryEvent, Areas, SettingsId),
    CHILDREN(SettingsDeliveryEvent, Mechanisms, SettingsId),
    CHILDREN(DeliveryEventAreas, Cargos, Area),
    CHILDREN(DeliveryEventMechanisms, Rewards, DeliveryEventMechanismId),
    CHILDREN(Stunts, StuntPrices, StuntCode),
    CHILDREN(StuntCheckSequences, StuntsResolve, StuntCheckSequenceCode),
    CHILDREN(SpeedChecks, Thresholds, SpeedCheckCode),
    CHILDREN(JumpChecks, AreasResolve, JumpCheckCode),
    CHILDREN(Districts, DistrictGoalsResolve, DistrictId),
    CHILDREN(Districts, DistrictGoalRewardsResolve, DistrictId),
    CHILDREN(ServerEnvironments, RealtimeServers, ServerEnvironmentsId),

    CHILDREN(BikeSlots, TranslationsResolve, BikeSlotsCode),
    CHILDREN(CampaignMissionChains, TranslationsResolve, CampaignMissionChainsId),
    CHILDREN(CampaignMissions, TranslationsResolve, CampaignMissionsCode),
    CHILDREN(CustomColors, TranslationsResolve, CustomColorsId),
    CHILDREN(CustomFlags, TranslationsResolve, CustomFlagsId),
    CHILDREN(Districts, TranslationsResolve, DistrictsId),
    CHILDREN(EventTypes, TranslationsResolve, EventTypesCode),
    CHILDREN(Goals, TranslationsResolve, GoalsId),
    CHILDREN(Phrases, TranslationsResolve, PhrasesCode),
    CHILDREN(Races, TranslationsResolve, RacesId),
    CHILDREN(ServerErrors, TranslationsResolve, ServerErrorsCode),
};
}

// Keeps the letter case of the key: "bikeSkills" gives "bikeSkills.bytes". A caller that needs the
// lower case of stored files has to convert the name itself.
std::string ContentFile::FileName() const
{
    return std::string(Key).append(Extension);
}

// Relies on the order in which the record's fields are described, so a field put before the key
// there would silently become the key. The description must have at least one field, because the
// first is read without a check.
const FieldDesc& ContentFile::KeyField() const
{
    return *Type->Record->Fields.begin();
}

// Adds the offset to the address of `content` and treats the result as the base class. This works
// because `KeyedTable` and `SettingsRecord` have `ContentTable` as their only base and add no data
// or virtual functions, so the base starts where the member starts.
ContentTable& ContentFile::In(Content& content) const
{
    return *reinterpret_cast<ContentTable*>(reinterpret_cast<std::byte*>(&content) + Offset);
}

const ContentTable& ContentFile::In(const Content& content) const
{
    // The cast selects the overload above; without it this function would call itself forever.
    // Nothing is written, and the result is const again on return.
    return In(const_cast<Content&>(content));
}

std::span<const ContentFile> ContentSchema::Files()
{
    return AllFiles;
}

std::span<const ChildRelation> ContentSchema::Relations()
{
    return AllRelations;
}

// Compares sizes before letters, so a key that is only the beginning of another does not match:
// "phrases" has 7 letters and "phrases_translations" has 20. "BIKES" finds the entry "bikes". An
// empty key finds nothing, as no entry has one.
const ContentFile* ContentSchema::FindFile(std::string_view key)
{
    for (const ContentFile& file : AllFiles)
        if (file.Key.size() == key.size() && Text::EqualsIgnoreCase(file.Key, key))
            return &file;
    return nullptr;
}

// Compares addresses, not names, so `record` must be the very description that the table's record
// type refers to; an equal copy is not found. If two tables held the same record type, the earlier
// entry would win.
const ContentFile& ContentSchema::FileOf(const RecordDesc& record)
{
    for (const ContentFile& file : AllFiles)
        if (file.Type->Record == &record)
            return file;
    // A miss depends on the program's own types and not on downloaded data, hence a `logic_error`
    // and not a `ContentError`. Handlers for bad content do not catch it.
    throw std::logic_error(std::string("No content file holds records of type ") + record.Name);
}

// Unlike `FindFile`, this heeds letter case: "BikeId" is found in `BikePrices`, "bikeId" is not.
// The pointer leads into the record's description and needs no release.
const FieldDesc* ContentSchema::FindField(const RecordDesc& record, std::string_view name)
{
    for (const FieldDesc& field : record.Fields)
        if (field.Name() == name)
            return &field;
    return nullptr;
}
}
