#pragma once

#include "Client/Player/Bike/Settings/BikeSettings.h"
#include "Shared/User/Parts/UserBikes.h"

namespace Game
{
class Content;
class User;

namespace WebContent
{
struct BikeSlotLevels;
}

/// Sums what the levels of a bike's slots add to a skill. A level that the content lacks adds nothing.
namespace BikeSkillsExtractor
{
using Slots = std::span<const std::shared_ptr<UserBikes::BikeSlot>>;

/// What the slots that belong to the bike add to one skill.
float GetSkillValue(int bikeId, std::string_view skillCode, Slots slots, const Content& content);
/// The value as if all the slots were the bike's.
float GetSimulatedSkillValue(int bikeId, std::string_view skillCode, const Content& content, Slots slots);
/// Null if there is none.
const WebContent::BikeSlotLevels* GetLevelBySlot(int bikeId, std::string_view slotCode, int slotLevel,
                                                 const Content& content);
}

/// What upgrades add to a bike.
struct BikeSkillSums
{
    /// Sums up those slots that belong to the bike.
    static BikeSkillSums Of(int bikeId, BikeSkillsExtractor::Slots slots, const Content& content);

    float Maneuverability = 0;
    float LoadCapacity = 0;
    float Weight = 0;
    /// Engine rpm per second.
    float Acceleration = 0;
    /// Wheel rpm per second.
    float Braking = 0;
    /// True km/h.
    float MaxSpeed = 0;

    BikeSettings AddedTo(const BikeSettings& base) const;
};

/// A bike's settings with the player's upgrades, kept up to date in place.
class BikeCompositeSettings
{
public:
    /// Without a user or content nothing is added. The content must outlive it.
    BikeCompositeSettings(Ref<User> user, const Content* content, BikeSettings baseSettings, int bikeId);

    const BikeSettings& Values() const { return _values; }
    /// Fires after the values were worked out anew.
    Observable<> Changed() const { return _changed; }

private:
    BikeSkillSums SumSkills() const;

    Ref<User> _user;
    const Content* _content;
    BikeSettings _baseSettings;
    int _bikeId;
    BikeSettings _values;
    ReactiveCommand<> _changed;
    DisposableSlot _updates;
};
}
