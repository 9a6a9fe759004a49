#pragma once

#include "Shared/User/DiffMember.h"
#include "Shared/User/Sections/Events.h"
#include "Shared/User/Sections/Garage.h"
#include "Shared/User/Sections/Goals.h"
#include "Shared/User/Sections/Missions.h"
#include "Shared/User/Sections/Money.h"
#include "Shared/User/Sections/Profile.h"
#include "Shared/User/Sections/Stunts.h"

#include <string_view>

namespace Game
{
/// Changes to the player's state. An absent section leaves its part as it is. Sections are applied in this order.
struct Diff
{
    RECORD(Diff)
    std::optional<ContextDiff> context;
    std::optional<MoneyDiff> money;
    std::optional<BikesDiff> bikes;
    std::optional<GaragesDiff> garages;
    std::optional<DeliveryMissionsDiff> deliveryMission;
    std::optional<DailyTasksDiff> dailyTasks;
    std::optional<StuntDiff> stunts;
    std::optional<NitroDiff> nitro;
    std::optional<StuntMissionDiff> stuntMissions;
    std::optional<CollectablesDiff> collectables;
    std::optional<SpeedChecksDiff> speedChecks;
    std::optional<StuntChecksDiff> stuntChecks;
    std::optional<DistrictsDiff> districts;
    std::optional<TutorialDiff> tutorial;
    std::optional<SocialDiff> social;
    std::optional<NotificationsDiff> notifications;
    std::optional<FollowMissionsDiff> followMissions;
    std::optional<VideoAdsDiff> videoAds;
    std::optional<CustomizationDiff> customization;
    std::optional<SettingsDiff> settings;
    std::optional<BankDiff> bank;
    std::optional<EventsDiff> events;
    std::optional<MasteryEventDiff> masteryEvent;
    std::optional<DeliveryEventDiff> deliveryEvent;
    std::optional<TournamentEventDiff> tournamentEvent;
    std::optional<ProfileDiff> profile;
    std::optional<JumpChecksDiff> jumpChecks;
    std::optional<FastTrackMissionsDiff> fastTrackMissions;
    std::optional<CampaignDiff> campaign;
    std::optional<BikeDeliveryMissionsDiff> bikeDeliveryMissions;
};

/// A diff with nothing but this section.
template <class Section>
Diff DiffWith(DiffMember<Section> member, Section section)
{
    Diff diff;
    diff.*member = std::move(section);
    return diff;
}

/// The server keeps each section but "events" as one document of this collection.
inline constexpr std::string_view UserModelsCollection = "user_models";

/// The value of a stored document.
struct StoredSection
{
    RECORD(StoredSection)
    /// The section as JSON text.
    std::string data;
};
}
