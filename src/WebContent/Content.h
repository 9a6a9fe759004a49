#pragma once

#include "WebContent/ContentTable.h"
#include "WebContent/Records/BikeRecords.h"
#include "WebContent/Records/CampaignRecords.h"
#include "WebContent/Records/CheckRecords.h"
#include "WebContent/Records/CustomisationRecords.h"
#include "WebContent/Records/DailyRecords.h"
#include "WebContent/Records/DeliveryRecords.h"
#include "WebContent/Records/DistrictRecords.h"
#include "WebContent/Records/EventMissionRecords.h"
#include "WebContent/Records/EventRecords.h"
#include "WebContent/Records/LanguageRecords.h"
#include "WebContent/Records/MechanismRecords.h"
#include "WebContent/Records/MoneyRecords.h"
#include "WebContent/Records/RaceRecords.h"
#include "WebContent/Records/ServerRecords.h"
#include "WebContent/Records/SettingsRecords.h"
#include "WebContent/Records/SideMissionRecords.h"
#include "WebContent/Records/StuntRecords.h"
#include "WebContent/WebContentStorage.h"

namespace Engine
{
template <class T>
class Task;
}

namespace Game
{
struct ChildRelation;

/// The game data: one member per content file. Once loaded it never changes, so any thread may read it, and records,
/// their texts and their lists may be kept for as long as it lives.
///
///     for (const auto& price : content.Bikes.At(id).BikePrices)
///         Show(price.MoneyAmount, price.Money()->Preset);
class Content
{
public:
    Content();
    Content(const Content&) = delete;
    Content& operator=(const Content&) = delete;
    ~Content();

    /// The set that the build packed beside the program.
    static std::unique_ptr<Content> LoadShipped();

    /// Drops what was loaded, reads every file in turn, then binds the records. Needs no main loop.
    /// Throws `ContentError` naming the file; the tables from that file on are then empty.
    void Load(const IWebContentStorage& storage);
    /// Loads like `Load`, from the sources that an update gave, and lets frames pass if there is much to read. The
    /// content must outlive the task.
    Engine::Task<void> DeserializeFromBinary(ContentSources fileSources);

    /// Calls back at once: with true, or with false and the first table that the game cannot do without.
    void Validate(const std::function<void(bool isValid, const std::optional<std::string>& error)>& callback) const;

    /// Null if there is none.
    const WebContent::Collectables* GetCollectable(std::string_view collectableCode) const;
    std::vector<const WebContent::Collectables*> GetCollectablesInsideDistrict(std::string_view districtCode) const;

    TableById<WebContent::BikeSlotLevelPrices> BikeSlotLevelPrices;
    TableById<WebContent::BikeSlotLevelSkills> BikeSlotLevelSkills;
    TableById<WebContent::BikeSlotLevels> BikeSlotLevels;
    TableByCode<WebContent::BikeSlots> BikeSlots;
    TableById<WebContent::BikeSlotsTranslations> BikeSlotsTranslations;
    TableById<WebContent::Districts> Districts;
    TableById<WebContent::DistrictsTranslations> DistrictsTranslations;
    SettingsRecord<WebContent::AnticheatSettings> AnticheatSettings;
    TableById<WebContent::BikeColorsAvailable> BikeColorsAvailable;
    TableById<WebContent::BikeDeliveryMissionCooldownSettings> BikeDeliveryMissionCooldownSettings;
    TableById<WebContent::BikeDeliveryMissionSettings> BikeDeliveryMissionSettings;
    TableByCode<WebContent::BikeDeliveryMissions> BikeDeliveryMissions;
    TableById<WebContent::BikePrices> BikePrices;
    TableById<WebContent::BikeSkills> BikeSkills;
    TableById<WebContent::Bikes> Bikes;
    TableByCode<WebContent::BonusItemTypes> BonusItemTypes;
    TableById<WebContent::BonusItems> BonusItems;
    TableById<WebContent::BonusStuntVariant> BonusStuntVariant;
    TableById<WebContent::BonusVariants> BonusVariants;
    TableById<WebContent::Bonus> Bonuses;
    TableById<WebContent::CampaignMissionChains> CampaignMissionChains;
    TableById<WebContent::CampaignMissionChainsTranslations> CampaignMissionChainsTranslations;
    TableById<WebContent::CampaignMissionRewards> CampaignMissionRewards;
    TableByCode<WebContent::CampaignMissions> CampaignMissions;
    TableById<WebContent::CampaignMissionsTranslations> CampaignMissionsTranslations;
    TableById<WebContent::CargoMechanisms> CargoMechanisms;
    TableByCode<WebContent::Cargos> Cargos;
    SettingsRecord<WebContent::ChatSettings> ChatSettings;
    TableById<WebContent::ClientBuilds> ClientBuilds;
    TableById<WebContent::ClientVersions> ClientVersions;
    TableByCode<WebContent::CollectableRepeatableTypes> CollectableRepeatableTypes;
    TableByCode<WebContent::CollectableTypes> CollectableTypes;
    TableByCode<WebContent::Collectables> Collectables;
    TableById<WebContent::CustomColorPrices> CustomColorPrices;
    TableById<WebContent::CustomColors> CustomColors;
    TableById<WebContent::CustomColorsTranslations> CustomColorsTranslations;
    TableById<WebContent::CustomFlagPrices> CustomFlagPrices;
    TableById<WebContent::CustomFlags> CustomFlags;
    TableById<WebContent::CustomFlagsTranslations> CustomFlagsTranslations;
    TableById<WebContent::CustomNitro> CustomNitro;
    TableById<WebContent::CustomNitroPrices> CustomNitroPrices;
    TableById<WebContent::DailyRewardCustomEntry> DailyRewardCustomEntry;
    TableById<WebContent::DailyRewards> DailyRewards;
    SettingsRecord<WebContent::DailySettings> DailySettings;
    TableById<WebContent::DailyTaskDelivery> DailyTaskDelivery;
    TableById<WebContent::DailyTaskJump> DailyTaskJump;
    TableById<WebContent::DailyTaskMastery> DailyTaskMastery;
    TableById<WebContent::DailyTaskMechanism> DailyTaskMechanism;
    TableById<WebContent::DailyTaskMoney> DailyTaskMoney;
    TableById<WebContent::DailyTaskRace> DailyTaskRace;
    TableById<WebContent::DailyTaskStunt> DailyTaskStunt;
    TableById<WebContent::DailyTaskStuntMission> DailyTaskStuntMission;
    TableById<WebContent::DailyTasks> DailyTasks;
    TableById<WebContent::DailyTasksVariantIds> DailyTasksVariantIds;
    TableById<WebContent::DangerousDrivingRewards> DangerousDrivingRewards;
    TableById<WebContent::DefaultUsers> DefaultUsers;
    TableById<WebContent::DeliveryEventAreaCargos> DeliveryEventAreaCargos;
    TableById<WebContent::DeliveryEventAreas> DeliveryEventAreas;
    TableById<WebContent::DeliveryEventBaseRewards> DeliveryEventBaseRewards;
    TableById<WebContent::DeliveryEventMechanismReward> DeliveryEventMechanismReward;
    TableById<WebContent::DeliveryEventMechanisms> DeliveryEventMechanisms;
    TableById<WebContent::DistrictGoalRewards> DistrictGoalRewards;
    TableById<WebContent::EventEntries> EventEntries;
    SettingsRecord<WebContent::EventSettings> EventSettings;
    TableByCode<WebContent::EventTypes> EventTypes;
    TableById<WebContent::EventTypesTranslations> EventTypesTranslations;
    TableById<WebContent::FastDrivingCargoSets> FastDrivingCargoSets;
    TableByCode<WebContent::FastTrackMissions> FastTrackMissions;
    TableById<WebContent::FastTrackMissionsRequiredBikeTypes> FastTrackMissionsRequiredBikeTypes;
    SettingsRecord<WebContent::FollowMissonsSettings> FollowMissonsSettings;
    SettingsRecord<WebContent::GameSettings> GameSettings;
    TableById<WebContent::GaragePriceSets> GaragePriceSets;
    TableById<WebContent::GaragePrices> GaragePrices;
    TableByCode<WebContent::Garages> Garages;
    TableById<WebContent::Goals> Goals;
    TableById<WebContent::GoalsTranslations> GoalsTranslations;
    TableById<WebContent::JumpCheckAreas> JumpCheckAreas;
    TableByCode<WebContent::JumpChecks> JumpChecks;
    TableByCode<WebContent::Language> Languages;
    TableById<WebContent::MasteryEventBikeTypes> MasteryEventBikeTypes;
    TableById<WebContent::MasteryEventRewardLikes> MasteryEventRewardLikes;
    TableById<WebContent::MasteryEventStuntCategories> MasteryEventStuntCategories;
    TableById<WebContent::MechanismCollectorVariant> MechanismCollectorVariant;
    TableById<WebContent::MechanismDangerousDrivingVariant> MechanismDangerousDrivingVariant;
    TableById<WebContent::MechanismFastDrivingVariant> MechanismFastDrivingVariant;
    TableById<WebContent::MechanismFlightVariant> MechanismFlightVariant;
    TableById<WebContent::MechanismHeatingVariant> MechanismHeatingVariant;
    TableById<WebContent::MechanismStuntMakerVariant> MechanismStuntMakerVariant;
    TableById<WebContent::Mechanisms> Mechanisms;
    TableById<WebContent::MechanismsVariants> MechanismsVariants;
    TableByCode<WebContent::MissionDamageModifiers> MissionDamageModifiers;
    TableById<WebContent::MissionDifficultyModifiers> MissionDifficultyModifiers;
    TableById<WebContent::MissionGeneratorSettings> MissionGeneratorSettings;
    TableByCode<WebContent::MissionGenericSettings> MissionGenericSettings;
    TableByCode<WebContent::MissionTargets> MissionTargets;
    TableByCode<WebContent::Money> Money;
    TableById<WebContent::MoneyExchanges> MoneyExchanges;
    SettingsRecord<WebContent::NewTutorialSettings> NewTutorialSettings;
    TableById<WebContent::NitroProgressionPrices> NitroProgressionPrices;
    TableById<WebContent::NitroProgressionSettings> NitroProgressionSettings;
    SettingsRecord<WebContent::NitroSettings> NitroSettings;
    TableByCode<WebContent::NotificationCategories> NotificationCategories;
    TableById<WebContent::Notifications> Notifications;
    TableByCode<WebContent::Phrases> Phrases;
    TableById<WebContent::PhrasesTranslations> PhrasesTranslations;
    SettingsRecord<WebContent::ProfileSettings> ProfileSettings;
    TableById<WebContent::RaceBikeTypes> RaceBikeTypes;
    TableById<WebContent::RaceReward> RaceReward;
    TableById<WebContent::Races> Races;
    TableById<WebContent::RacesTranslations> RacesTranslations;
    TableById<WebContent::RealmLanguages> RealmLanguages;
    SettingsRecord<WebContent::RealmSettings> RealmSettings;
    TableById<WebContent::RealtimeServers> RealtimeServers;
    TableById<WebContent::ServerEnvironments> ServerEnvironments;
    TableById<WebContent::ServerEnvironmentsRealtimeServers> ServerEnvironmentsRealtimeServers;
    TableByCode<WebContent::ServerErrors> ServerErrors;
    TableById<WebContent::ServerErrorsTranslations> ServerErrorsTranslations;
    TableById<WebContent::SettingsDeliveryEvent> SettingsDeliveryEvent;
    TableById<WebContent::SettingsMasteryEvent> SettingsMasteryEvent;
    TableById<WebContent::SettingsMasteryEventTranslations> SettingsMasteryEventTranslations;
    SettingsRecord<WebContent::SettingsRace> SettingsRace;
    TableById<WebContent::SettingsRaceTranslations> SettingsRaceTranslations;
    TableById<WebContent::SettingsTournamentEvent> SettingsTournamentEvent;
    SettingsRecord<WebContent::SkillSettings> SkillSettings;
    TableById<WebContent::Skills> Skills;
    TableByCode<WebContent::SocialNetworks> SocialNetworks;
    TableById<WebContent::SpeedCheckThresholds> SpeedCheckThresholds;
    TableByCode<WebContent::SpeedChecks> SpeedChecks;
    TableByCode<WebContent::StuntCategories> StuntCategories;
    TableById<WebContent::StuntCheckSequenceStunts> StuntCheckSequenceStunts;
    TableById<WebContent::StuntCheckSequences> StuntCheckSequences;
    TableByCode<WebContent::StuntChecks> StuntChecks;
    SettingsRecord<WebContent::StuntMissionSettings> StuntMissionSettings;
    TableById<WebContent::StuntPrices> StuntPrices;
    SettingsRecord<WebContent::StuntSettings> StuntSettings;
    TableByCode<WebContent::Stunts> Stunts;
    TableById<WebContent::StyleRanks> StyleRanks;
    TableById<WebContent::TournamentEventRewardValues> TournamentEventRewardValues;
    TableByCode<WebContent::TutorialSettings> TutorialSettings;
    SettingsRecord<WebContent::TutorialStepOne> TutorialStepOne;
    SettingsRecord<WebContent::TutorialStepThree> TutorialStepThree;
    SettingsRecord<WebContent::TutorialStepTwo> TutorialStepTwo;
    SettingsRecord<WebContent::UiSettings> UiSettings;
    SettingsRecord<WebContent::VideoAdSettings> VideoAdSettings;

private:
    void Clear();
    /// Returns the length of the file.
    size_t Read(const ContentFile& file, const IWebContentStorage& storage);
    void Bind();
    void Bind(const ChildRelation& relation);

    /// What the child lists of all records view.
    std::vector<std::vector<const void*>> _childLists;
};
}
