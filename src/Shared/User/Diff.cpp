/*
 * Describes the fields of a diff and uses those descriptions to identify a section at run time. A
 * member pointer is applied to the one shared empty diff, the resulting address is matched to a
 * field, and that field gives the storage key.
 */
#include "Shared/User/Diff.h"

#include <algorithm>

namespace Game
{
DESCRIBE(Diff, FIELD(context), FIELD(money), FIELD(bikes), FIELD(garages), FIELD(deliveryMission), FIELD(dailyTasks),
         FIELD(stunts), FIELD(nitro), FIELD(stuntMissions), FIELD(collectables), FIELD(speedChecks), FIELD(stuntChecks),
         FIELD(districts), FIELD(tutorial), FIELD(social), FIELD(notifications), FIELD(followMissions), FIELD(videoAds),
         FIELD(customization), FIELD(settings), FIELD(bank), FIELD(events), FIELD(masteryEvent), FIELD(deliveryEvent),
         FIELD(tournamentEvent), FIELD(profile), FIELD(jumpChecks), FIELD(fastTrackMissions), FIELD(campaign),
         FIELD(bikeDeliveryMissions));
DESCRIBE(StoredSection, FIELD(data));

const Diff& EmptyDiff()
{
    static const Diff empty;
    return empty;
}

std::string_view DocumentKey(const Engine::FieldDesc& section)
{
    if (section.Offset == offsetof(Diff, events))
        return {};
    return section.Offset == offsetof(Diff, deliveryMission) ? "deliveryMissions" : section.Name();
}

const Engine::FieldDesc& SectionField(const Diff& diff, const void* section)
{
    // The result is dereferenced unchecked, so `section` must be the address of a described field
    // in this same `diff`.
    return *std::ranges::find(Diff::Desc.Fields, section,
                              [&](const Engine::FieldDesc& field) { return field.In(&diff); });
}
}
