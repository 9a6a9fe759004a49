/*
 * Tests loaded content against rules that are written as tables of column paths, and hands each
 * fault to the caller's sink with its file, row and text. A Column turns a path into the cells it
 * reaches in a row, and Checker walks the rows and judges the cells. References, addresses and
 * words go through CheckCells, which settles unset values first and asks a predicate about the
 * others. A fault in the content is reported and the walk goes on, whereas a rule found to name an
 * unknown table or field throws.
 */
#include "WebContent/Authoring/ContentCheck.h"

#include "Engine/Base/Color.h"
#include "Engine/Base/Files.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Paths.h"
#include "Engine/Base/Text.h"
#include "WebContent/Content.h"
#include "WebContent/ContentSchema.h"

// A column is written "Table.Field", or "Table.List.Field" inside a list; a table alone stands for its key.

namespace Game
{
using namespace Engine;

namespace
{
// From is the column that holds a key, To the one in which that key must occur. With "Bikes.Type"
// as the target, it is enough that one bike has the type; with "Bikes" it must be the key of a
// bike.
struct Reference
{
    // Views, not copies: the text behind them must last as long as the reference is in use.
    std::string_view From;
    std::string_view To;
    bool IsOptional = false;
};

// Gives the last value of a rule a readable name; a rule without it requires the value.
constexpr bool MayBeUnset = true;

/// Those that go without saying are not listed: parents, languages, and fields whose names end in "Phrase".
constexpr Reference References[] = {
    {"BikePrices.MoneyCode", "Money"},
    {"BikeSlotLevelPrices.Money", "Money"},
    {"CustomColorPrices.MoneyCode", "Money"},
    {"CustomFlagPrices.MoneyCode", "Money"},
    {"CustomNitroPrices.MoneyCode", "Money"},
    {"NitroProgressionPrices.MoneyCode", "Money"},
    {"MoneyExchanges.SourceMoneyCode", "Money"},
    {"GaragePrices.MoneyCode", "Money"},
    {"CampaignMissionRewards.MoneyCode", "Money"},
    {"BikeDeliveryMissions.BaseRewardMoneyCode", "Money"},
    {"BikeDeliveryMissions.BonusRewardMoneyCode", "Money"},
    {"SettingsTournamentEvent.RewardMoneyCode", "Money"},
    {"DailyTaskMoney.MoneyType", "Money"},
    {"DailySettings.Progress.MoneyType", "Money"},
    {"DeliveryEventBaseRewards.MoneyCode", "Money"},
    {"DeliveryEventMechanismReward.MoneyCode", "Money"},
    {"StuntPrices.MoneyCode", "Money"},
    {"StuntCheckSequences.RewardMoneyCode", "Money"},
    {"SpeedCheckThresholds.MoneyCode", "Money"},
    {"JumpCheckAreas.RewardMoneyCode", "Money"},
    {"Collectables.RewardMoneyCode", "Money"},
    {"CollectableRepeatableTypes.MoneyCode", "Money"},
    {"UiSettings.SoftMoneyCode", "Money"},
    {"UiSettings.HardMoneyCode", "Money"},
    {"UiSettings.LikeMoneyCode", "Money"},
    {"RaceReward.MoneyCode", "Money", MayBeUnset},
    {"DailyRewards.MoneyCode", "Money", MayBeUnset},
    {"StyleRanks.MoneyCode1", "Money", MayBeUnset},
    {"StyleRanks.MoneyCode2", "Money", MayBeUnset},
    {"DangerousDrivingRewards.MoneyCode1", "Money", MayBeUnset},
    {"DangerousDrivingRewards.MoneyCode2", "Money", MayBeUnset},
    {"DistrictGoalRewards.MoneyCode", "Money", MayBeUnset},
    {"Goals.MoneyType", "Money", MayBeUnset},
    {"BikeSlotLevels.Bike", "Bikes"},
    {"NitroProgressionSettings.BikeId", "Bikes"},
    {"BikeDeliveryMissions.BikeId", "Bikes"},
    {"Goals.Bike", "Bikes", MayBeUnset},
    {"FastTrackMissionsRequiredBikeTypes.BikeType", "Bikes.Type"},
    {"CampaignMissions.BikeCategories", "Bikes.Type"},
    {"RaceBikeTypes.BikeTypes", "Bikes.Type"},
    {"MasteryEventBikeTypes.BikeType", "Bikes.Type"},
    {"SettingsDeliveryEvent.BikeTypes.BikeType", "Bikes.Type"},
    {"StuntMissionSettings.BikeChances.BikeType", "Bikes.Type"},
    {"BikeSlotLevels.Slot", "BikeSlots"},
    {"NewTutorialSettings.TutorialBikeSlotCode", "BikeSlots"},
    {"BikeSkills.SkillId", "Skills"},
    {"BikeSlotLevelSkills.Skill", "Skills"},
    {"SkillSettings.BikeWeightSkillCode", "Skills.Code"},
    {"SkillSettings.BikeAccelerationSkillCode", "Skills.Code"},
    {"SkillSettings.BikeBrakingSkillCode", "Skills.Code"},
    {"SkillSettings.BikeManeuverabilitySkillCode", "Skills.Code"},
    {"SkillSettings.BikeLoadCapacitySkillCode", "Skills.Code"},
    {"SkillSettings.BikeMaxSpeedSkillCode", "Skills.Code"},
    {"SkillSettings.BikeNitroMaxAmountSkillCode", "Skills.Code"},
    {"SkillSettings.BikeNitroMaxAccelerationSkillCode", "Skills.Code"},
    {"Bikes.DefaultColorId", "CustomColors"},
    {"BikeColorsAvailable.CustomColorId", "CustomColors"},
    {"RaceReward.CustomColor", "CustomColors", MayBeUnset},
    {"DistrictGoalRewards.Color", "CustomColors", MayBeUnset},
    {"DailyRewardCustomEntry.CustomColor", "CustomColors", MayBeUnset},
    {"RaceReward.CustomFlag", "CustomFlags", MayBeUnset},
    {"DistrictGoalRewards.Flag", "CustomFlags", MayBeUnset},
    {"DailyRewardCustomEntry.CustomFlag", "CustomFlags", MayBeUnset},
    {"NitroSettings.DefaultFireColorId", "CustomNitro"},
    {"NitroSettings.DefaultTraceShapeId", "CustomNitro"},
    {"NitroSettings.DefaultTraceColorId", "CustomNitro"},
    {"RaceReward.CustomNitro", "CustomNitro", MayBeUnset},
    {"CargoMechanisms.MechanismId", "Mechanisms"},
    {"DailyTaskMechanism.MechanismId", "Mechanisms"},
    {"CampaignMissions.Mechanism", "Mechanisms", MayBeUnset},
    {"DeliveryEventMechanisms.Mechanism", "Mechanisms", MayBeUnset},
    {"DeliveryEventAreaCargos.Cargo", "Cargos"},
    {"Goals.CargoCode", "Cargos", MayBeUnset},
    {"Goals.MissionTargetCode", "MissionTargets", MayBeUnset},
    {"CampaignMissions.Chain", "CampaignMissionChains"},
    {"NewTutorialSettings.TutorialBikeDeliveryCode", "BikeDeliveryMissions"},
    {"BonusItems.BonusItemTypeCode", "BonusItemTypes"},
    {"EventEntries.EventTypeCode", "EventTypes"},
    {"EventEntries.Race", "Races", MayBeUnset},
    {"EventEntries.Mastery", "SettingsMasteryEvent", MayBeUnset},
    {"EventEntries.Delivery", "SettingsDeliveryEvent", MayBeUnset},
    {"EventEntries.Tournament", "SettingsTournamentEvent", MayBeUnset},
    {"DailyTasks.Difficulty", "DailySettings.Settings.Difficulty"},
    {"DailySettings.VideoTaskId", "DailyTasks", MayBeUnset},
    {"Stunts.Category", "StuntCategories"},
    {"DailyTaskStunt.StuntCategory", "StuntCategories"},
    {"CampaignMissions.StuntCategories", "StuntCategories"},
    {"MasteryEventStuntCategories.Category", "StuntCategories"},
    {"StuntMissionSettings.StuntChances.StuntCategory", "StuntCategories"},
    {"Goals.StuntCategoryCode", "StuntCategories", MayBeUnset},
    {"StuntCheckSequenceStunts.StuntCode", "Stunts"},
    {"BonusStuntVariant.StuntCode", "Stunts"},
    {"DistrictGoalRewards.Stunt", "Stunts", MayBeUnset},
    {"DailyRewardCustomEntry.CustomStunt", "Stunts", MayBeUnset},
    {"StuntCheckSequences.StuntCheckCode", "StuntChecks"},
    {"NewTutorialSettings.TutorialSpeedCheckCode", "SpeedChecks"},
    {"Collectables.DistrictSecondaryKey", "Districts.DistrictCode"},
    {"FastTrackMissions.DistrictSecondaryKey", "Districts.DistrictCode", MayBeUnset},
    {"Collectables.CollectableTypeCode", "CollectableTypes"},
    {"Goals.CollectableCode", "CollectableTypes", MayBeUnset},
    {"Goals.CollectableInstanceCode", "Collectables", MayBeUnset},
    {"Notifications.Category", "NotificationCategories"},
    {"ServerEnvironmentsRealtimeServers.RealtimeServersId", "RealtimeServers"},
    {"CampaignMissions.Title", "Phrases"},
    {"DailyTasks.Title", "Phrases"},
    {"Stunts.Title", "Phrases"},
    {"Money.Title", "Phrases"},
    {"StuntSettings.IdealLandingTitle", "Phrases"},
    {"StuntSettings.GoodLandingTitle", "Phrases"},
    {"Money.MiningDescriptionCode", "Phrases", MayBeUnset},
    {"FastTrackMissions.DescriptionCode", "Phrases", MayBeUnset},
};

/// Divisors, periods and the weights of draws. A list on the way must not be empty.
constexpr std::string_view PositiveColumns[] = {
    "FollowMissonsSettings.RewardTimer",
    "FollowMissonsSettings.BonusTimer",
    "FollowMissonsSettings.TimeToUpdateScale",
    "FollowMissonsSettings.DetectionScaleSize",
    "FollowMissonsSettings.DectectionDistances.Distance",
    "FollowMissonsSettings.FollowDistances.Distance",
    "NitroSettings.NitroConsumptionPeriodMs",
    "MoneyExchanges.TargetAmount",
    "MoneyExchanges.SourceAmount",
    "MissionGeneratorSettings.RewardDistanceSegmentLength",
    "Districts.RewardDistanceSegmentLength",
    "StuntSettings.RespectTimeExtra",
    "StuntSettings.StuntCirclePenaltyDegrees",
    "Stunts.RespectTimeBase",
    "StuntMissionSettings.MissionTimerMax",
    "StuntMissionSettings.BikeChances.ChanceWeight",
    "StuntMissionSettings.StuntChances.ChanceWeight",
    "MechanismCollectorVariant.ProgressIncrement",
    "MechanismHeatingVariant.TimeIncrement",
    "MechanismFastDrivingVariant.TimeIncrement",
    "MechanismFlightVariant.TimeIncrement",
    "Goals.X",
    "Skills.MaxValue",
};

/// Addresses of assets. Other fields named "Preset" hold colours or the names of places.
constexpr std::string_view AddressColumns[] = {
    "Bikes.Preset",      "BikeSlots.Preset",       "CollectableTypes.Preset", "CustomFlags.Preset",
    "CustomNitro.Shape", "DailyTasks.Preset",      "EventTypes.Preset",       "Money.Preset",
    "Stunts.Preset",     "StuntCategories.Preset", "StyleRanks.Preset",
};

/// Names of assets that stand in a folder of their own.
constexpr std::pair<std::string_view, std::string_view> AssetNameColumns[] = {
    {"Bikes.Archetype", "BikeArchetypes/{0}.asset"},
    {"Races.RacePreset", "scenes/Worlds/{0}"},
};

// Their text must be one that Color::Parse understands; an unset one passes.
constexpr std::string_view ColorColumns[] = {"CustomColors.Preset", "CustomNitro.Color"};

struct Vocabulary
{
    std::string_view Column;
    // Parted by single spaces, so a word cannot contain one. They are compared exactly, upper and
    // lower case included, and shown as they stand in the text of a fault.
    std::string_view Words;
    bool IsOptional = false;
};

/// The words that the game looks for. It passes over any other without a sound.
constexpr Vocabulary Vocabularies[] = {
    {"Goals.Kind", "earnMoney completeMissionDelivery completeMissionFollow completeMissionStunts completeMissionTime "
                   "earnScore collectibles specifiedCollectible speedCheckRewards jumpCheckRewards stuntCheckRewards "
                   "raceParticipate racePosition eventParticipate doStunts buyBike"},
    {"DistrictGoalRewards.RewardType", "money color flag stunt bike"},
    {"RaceReward.RewardType", "money custom"},
    {"RaceReward.CustomType", "flag color nitro", MayBeUnset},
    {"CustomNitro.Type", "fireColor traceShape traceColor"},
    {"Cargos", "Food Box Documents Special"},
    {"MissionTargets", "Car Pedestrian Bike"},
    {"MissionDamageModifiers", "Regular Fragile FragileHard LongStayRegular LongStayFragile LongStayFragileHard"},
    {"MissionDifficultyModifiers.Category", "RatesOnePoint RatesSeveralPoints RatesTimedReward RatesFragileReward"},
    {"MissionGenericSettings.Category", "CargoIntegrity RemainingMissionTimeReward"},
    {"CampaignMissions.Kind", "delivery follow stunt"},
    {"EventTypes", "mastery delivery raceCity raceTrack tournament"},
    {"SettingsTournamentEvent.TournamentMechanic", "distanceTime distanceSpeed distanceNoCrash"},
    {"DailyTasks.VariantType", "DeliveryMissionTask StuntMissionTask FastTrackMissionTask EmoticonTask NitroTask "
                               "JumpTask DistanceTask DangerousDriveTask StuntTask MoneyTask VideoTask RaceTask "
                               "EventType"},
    {"DailyTaskRace.RaceType", "RaceAny RaceInCity RaceOnTrack"},
    {"Notifications.TechType", "24_HOUR 72_HOUR 168_HOUR DAILY_PUSH 1_MINUTE"},
    {"SocialNetworks", "GooglePlay GameCenter Facebook Platform"},
};

/// The tables in which the variants of side tasks and of daily tasks are looked up, by the kind of the task.
constexpr std::pair<std::string_view, std::string_view> VariantTables[] = {
    {"HEATING", "mechanismHeatingVariant"},
    {"COLLECTOR", "mechanismCollectorVariant"},
    {"DANGEROUS_DRIVING", "mechanismDangerousDrivingVariant"},
    {"STUNT_MAKER", "mechanismStuntMakerVariant"},
    {"FAST_DRIVING", "mechanismFastDrivingVariant"},
    {"FLIGHT", "mechanismFlightVariant"},
    {"DeliveryMissionTask", "dailyTaskMechanism"},
    {"StuntMissionTask", "dailyTaskStuntMission"},
    {"JumpTask", "dailyTaskJump"},
    {"StuntTask", "dailyTaskStunt"},
    {"MoneyTask", "dailyTaskMoney"},
    {"RaceTask", "dailyTaskRace"},
    {"EventType", "dailyTaskMastery"},
    {"EventType", "dailyTaskDelivery"},
};

// A parsed column path. The first word picks the file and the rest leads through fields and lists,
// so one path may reach no cell, one or several in a row.
class Column
{
public:
    // A place inside the content, with the type needed to read it. It points and does not copy, so
    // it must not outlive the content or a change to it.
    struct Cell
    {
        const ValueType& Type;
        const void* Value;

        ContentKey Key() const { return ContentSchema::KeyIn(Type, Value); }
    };

    // "DailySettings.Progress.MoneyType" keeps Progress and MoneyType. "Money" has nothing left
    // after its table and gets the name of the key field instead.
    explicit Column(std::string_view path) : _path(Text::Split(path, '.'))
    {
        const auto file = std::ranges::find(ContentSchema::Files(), _path.front(), &ContentFile::Name);
        // A wrong table is a mistake in the rules above and not in the content, so it throws here
        // instead of going to the sink.
        if (file == ContentSchema::Files().end())
            throw std::logic_error(Format("A content rule names the unknown table {0}", path));
        _file = &*file;
        _path.erase(_path.begin());
        if (_path.empty())
            _path.emplace_back(_file->KeyField().Name());
    }

    const ContentFile& File() const { return *_file; }
    // Leaves the table out, as the sink gets the file beside the text.
    std::string Name() const { return Text::Join(_path, "."); }

    std::vector<Cell> CellsOf(const Content& content, size_t row) const
    {
        std::vector<Cell> cells;
        Collect({*_file->Type, _file->In(content).RecordAt(row)}, _path, cells);
        return cells;
    }

private:
    // Follows the path from one cell and appends the cells at its end, in the order of the lists.
    // A field uses up one word of the path, a list none: it hands the whole rest on to its items.
    // A wrong field name throws once a row leads to it, so a table without rows does not reveal
    // it.
    static void Collect(Cell cell, std::span<const std::string> path, std::vector<Cell>& cells)
    {
        const auto& [type, value] = cell;
        // Tested before the end of the path, so that a column which is itself a list yields its
        // items and not the list. An empty list yields nothing.
        if (type.Kind == ValueKind::List)
        {
            // ItemAt takes a pointer that is not const, hence the cast; the items are merely read
            // here.
            for (size_t i = 0; i < type.Count(value); ++i)
                Collect({*type.Item, type.ItemAt(const_cast<void*>(value), i)}, path, cells);
        }
        else if (path.empty())
            cells.push_back(cell);
        else if (const FieldDesc* field = ContentSchema::FindField(*type.Record, path.front()))
            Collect({*field->Type, field->In(value)}, path.subspan(1), cells);
        else
            throw std::logic_error(Format("A content rule names the unknown field {0}", path.front()));
    }

    // Points into ContentSchema::Files(), which has to outlast the column.
    const ContentFile* _file;
    std::vector<std::string> _path;
};

// Codes and ids have their own forms of nothing: an empty text or the word "null" for a code, 0
// for an id. CheckCells asks this first, so that a blank value is not looked up as if it were a
// key.
bool IsUnset(const ContentKey& key)
{
    return key.IsCode() ? key.Code().empty() || key.Code() == "null" : key.Id() == 0;
}

// A float is compared as it is, so that 0.5 passes; other values go through their id. Zero,
// negative numbers and a float that is not a number fail.
bool IsPositive(const Column::Cell& cell)
{
    return cell.Type.Kind == ValueKind::Float ? *static_cast<const float*>(cell.Value) > 0 : cell.Key().Id() > 0;
}

// The ending is appended and replaces nothing: "BikeArchetypes/Sport.asset" is sought as
// "BikeArchetypes/Sport.asset.json", then as "BikeArchetypes/Sport.asset.png".
bool IsAsset(const std::string& address)
{
    return Files::Exists(Paths::Asset(address + ".json")) || Files::Exists(Paths::Asset(address + ".png"));
}

// Borrows the content and the sink, so it must not outlive either. It keeps no results between its
// methods, which can therefore run in any order.
class Checker
{
public:
    Checker(const Content& content, const ContentFaultSink& report) : _content(content), _report(report) {}

    // The rules come from three places: the list above, the schema's relations between parent and
    // child tables, and the names of the fields themselves.
    void CheckReferences() const
    {
        for (const Reference& reference : References)
            Check(reference);
        // A child's parent field must hold the key of a row in the parent's table. The rule is
        // made without MayBeUnset, so a child with an unset parent is a fault.
        for (const ChildRelation& relation : ContentSchema::Relations())
        {
            const std::string from =
                Format("{0}.{1}", ContentSchema::FileOf(*relation.Child).Name, relation.ParentField);
            Check({from, ContentSchema::FileOf(*relation.Parent).Name});
        }
        // This looks at the fields of a table's own record and not at those inside its lists; a
        // nested field needs an entry in References.
        for (const ContentFile& file : ContentSchema::Files())
            for (const FieldDesc& field : file.Type->Record->Fields)
            {
                // The text made by Format lives until the call to Check returns, which is as long
                // as the view of it is used.
                if (field.Name().ends_with("Phrase"))
                    Check({Format("{0}.{1}", file.Name, field.Name()), "Phrases", MayBeUnset});
                else if (field.Name() == ContentSchema::LanguageField)
                    Check({Format("{0}.{1}", file.Name, field.Name()), "Languages"});
            }
    }

    // A row gets at most one report for a column, however many of its cells fail.
    void CheckPositiveColumns() const
    {
        for (const std::string_view path : PositiveColumns)
        {
            const Column column(path);
            // all_of is true when there are no cells, so emptiness is tested apart. Without that,
            // a row of StuntMissionSettings with no BikeChances would pass, though it leaves
            // nothing to draw from.
            for (size_t row = 0; row < column.File().In(_content).size(); ++row)
                if (const auto cells = column.CellsOf(_content, row);
                    cells.empty() || !std::ranges::all_of(cells, IsPositive))
                    _report(column.File(), row, Format("{0} must be above 0", column.Name()));
        }
    }

    void CheckAddresses() const
    {
        // The address is a pattern that takes in the text of the cell: "{0}" uses it unchanged,
        // while "scenes/Worlds/{0}" puts it into a folder. An unset cell passes, so that an asset
        // can be left out.
        const auto check = [this](std::string_view path, std::string_view address) {
            CheckCells(path, MayBeUnset, "names no asset",
                       [&](const ContentKey& name) { return IsAsset(Format(address, name.Code())); });
        };
        for (const std::string_view path : AddressColumns)
            check(path, "{0}");
        for (const auto& [path, address] : AssetNameColumns)
            check(path, address);
    }

    void CheckWords() const
    {
        for (const std::string_view path : ColorColumns)
            CheckCells(path, MayBeUnset, "is no colour",
                       [](const ContentKey& text) { return Color::Parse(text.Code()).has_value(); });
        // A vocabulary for a table alone, such as "Cargos", tests the keys of its rows; one for a
        // field, such as "Goals.Kind", tests the values of that field.
        for (const Vocabulary& vocabulary : Vocabularies)
        {
            const std::vector<std::string> words = Text::Split(vocabulary.Words, ' ');
            CheckCells(vocabulary.Column, vocabulary.IsOptional, Format("is none of: {0}", vocabulary.Words),
                       [&](const ContentKey& word) { return std::ranges::count(words, word.Code()) > 0; });
        }
    }

    // Each missing pair of phrase and language is a fault of its own: with three languages, a
    // phrase that is translated into one of them gives two reports.
    void CheckPhrases() const
    {
        for (const WebContent::Phrases& phrase : _content.Phrases)
            for (const WebContent::Language& language : _content.Languages)
                if (!std::ranges::count(phrase.TranslationsResolve, language.Code,
                                        &WebContent::PhrasesTranslations::LanguagesCode))
                    Report(_content.Phrases, phrase, Format("it has no Text in {0}", language.Code));
    }

    // These rules tie several fields of a row together, which a single column path cannot express.
    // Of the variants, the first is the one examined.
    void CheckTasks() const
    {
        for (const WebContent::Mechanisms& mechanism : _content.Mechanisms)
        {
            // The test for an empty list comes first, because back() needs an element.
            if (mechanism.Intervals.empty() || mechanism.Intervals.back().Border <= 0)
                Report(_content.Mechanisms, mechanism, "the last Border of Intervals must be above 0");
            // A mechanism without variants is a fault, while a daily task further down may have
            // none. The test for an empty list also guards the access to the first variant.
            if (mechanism.Variants.empty() || !HasVariant(mechanism.Type, mechanism.Variants[0].Item))
                Report(_content.Mechanisms, mechanism, "its first variant names no tuning of its Type");
        }
        for (const WebContent::DailyTasks& task : _content.DailyTasks)
            if (!task.Variants.empty() && !HasVariant(task.VariantType, task.Variants[0].Item))
                Report(_content.DailyTasks, task, "its first variant names no condition of its VariantType");
    }

private:
    // Reports the cells that are neither accepted nor allowed to be unset, each by itself. A row
    // whose list is empty has no cells and so no fault here, unlike in CheckPositiveColumns.
    void CheckCells(std::string_view path, bool isOptional, std::string_view fault,
                    const std::function<bool(const ContentKey&)>& accepts) const
    {
        const Column column(path);
        for (size_t row = 0; row < column.File().In(_content).size(); ++row)
            for (const Column::Cell& cell : column.CellsOf(_content, row))
            {
                const ContentKey key = cell.Key();
                // An unset key is judged by isOptional alone and does not reach the predicate. A
                // blank "MoneyExchanges.SourceMoneyCode" is thus reported as missing, while a
                // blank "RaceReward.MoneyCode" is skipped.
                if (IsUnset(key) ? isOptional : accepts(key))
                    continue;
                _report(column.File(), row,
                        IsUnset(key) ? Format("{0} is missing", column.Name())
                                     : Format("{0} {1} {2}", column.Name(), key.ToText(), fault));
            }
    }

    // The index takes in the whole target column before the first lookup, so the order of the rows
    // does not matter and a table may refer to itself. It is built anew for each rule.
    void Check(const Reference& reference) const
    {
        const Column to(reference.To);
        KeyIndex targets;
        for (size_t row = 0; row < to.File().In(_content).size(); ++row)
            for (const Column::Cell& cell : to.CellsOf(_content, row))
                targets.Add(cell.Key());
        CheckCells(reference.From, reference.IsOptional, Format("is not in {0}", reference.To),
                   [&](const ContentKey& key) { return targets.Find(key) != KeyIndex::None; });
    }

    // A kind may stand in VariantTables more than once, and one match is enough: an "EventType"
    // with the item "7" has a variant if dailyTaskMastery or dailyTaskDelivery holds record 7. An
    // item that is no number, or a kind without a table, has none.
    bool HasVariant(std::string_view kind, std::string_view item) const
    {
        const std::optional<int> id = Text::ParseInt(item);
        // The result of FindFile is followed directly, so the names in VariantTables have to be
        // those of tables in the schema.
        return id && std::ranges::any_of(VariantTables, [&](const auto& table) {
                   return table.first == kind && ContentSchema::FindFile(table.second)->In(_content).FindRecord(*id);
               });
    }

    // The row is the record's distance from the start of the table. The record must therefore be
    // the element itself, and loops that call this have to take it by reference, since a copy
    // would give a meaningless row.
    template <class Table>
    void Report(const Table& table, const typename Table::Record& record, const std::string& fault) const
    {
        _report(ContentSchema::FileOf(record.Desc), &record - table.begin(), fault);
    }

    const Content& _content;
    // Called once for each fault, so that one run can list many.
    const ContentFaultSink& _report;
};
}

// The order of the checks sets just the order of the reports; none of them depends on what an
// earlier one found.
void CheckContent(const Content& content, const ContentFaultSink& report)
{
    const Checker checker(content, report);
    checker.CheckReferences();
    checker.CheckPositiveColumns();
    checker.CheckAddresses();
    checker.CheckWords();
    checker.CheckPhrases();
    checker.CheckTasks();
}
}
