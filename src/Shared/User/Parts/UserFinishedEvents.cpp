/*
 * Publishes the runs whose rewards are unclaimed and finds the right list for a kind of event.
 */
#include "Shared/User/Parts/UserFinishedEvents.h"

#include "Shared/Events/EventKind.h"
#include "Shared/User/User.h"

namespace Game
{
void UserFinishedEvents::Apply(const FinishedEventsDiff& section)
{
    // What a missing list means depends on the policy given at construction; on null the old runs
    // stay and nothing is raised.
    const Runs* runs = UserHelper::EntriesOf(section.notRewarded, _whenAbsent);
    if (!runs)
        return;
    _notRewardedEvents.SetValueAndNotify(*runs);
    _updated.Execute();
}

bool UserFinishedEvents::HasNotRewardedUUID(std::string_view uuid) const
{
    return std::ranges::count(_notRewardedEvents.Value(), uuid, &FinishedEventsDiff::Run::uuid) > 0;
}

const UserFinishedEvents* FinishedEventsOf(const User& user, const EventKind& kind)
{
    if (kind == EventKind::Tournament)
        return &user.TournamentEvent();
    if (kind == EventKind::Mastery)
        return &user.MasteryEvent();
    return kind == EventKind::MassDelivery ? &user.DeliveryEvent() : nullptr;
}
}
