#pragma once

#include "Engine/Reactive/ReactiveProperty.h"
#include "Shared/User/ListPolicies.h"
#include "Shared/User/Sections/Events.h"
#include "Shared/User/UserPart.h"

namespace Game
{
class User;
struct EventKind;

/// The player's runs of one kind of event whose rewards wait to be claimed.
class UserFinishedEvents final : public UserPart<FinishedEventsDiff>
{
public:
    using Runs = std::vector<FinishedEventsDiff::Run>;

    UserFinishedEvents(const UserServices& services, DiffMember<FinishedEventsDiff> member, WhenAbsent whenAbsent)
        : UserPart(services, member), _whenAbsent(whenAbsent)
    {
    }

    /// The first is the next to claim. Every section publishes the list anew, changed or not.
    const ReadOnlyProperty<Runs>& NotRewardedEvents() const { return _notRewardedEvents; }
    bool HasNotRewardedUUID(std::string_view uuid) const;

private:
    void Apply(const FinishedEventsDiff& section) override;

    WhenAbsent _whenAbsent;
    ReactiveProperty<Runs> _notRewardedEvents;
};

/// Null for the races, which have no such list.
const UserFinishedEvents* FinishedEventsOf(const User& user, const EventKind& kind);
}
