/*
 * Works out the figures of a delivery: the damage of a hit, the reward, the time left and the end
 * of the offer. A mission counts from the moment it is constructed and adds a bonus for collected
 * checkpoints, while an activity gives the base reward and full length of a ride that has not
 * begun. Both keep a reference to their record, which has to outlive them.
 */
#include "Client/BikeDeliveryMissions/BikeDeliveryMission.h"

#include "Engine/Base/Time.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Reactive/Streams.h"
#include "Shared/User/Parts/UserBikeDeliveryMissions.h"
#include "WebContent/Records/SideMissionRecords.h"

namespace Game
{
namespace
{
/// What a crash counts as, in km/h.
constexpr int CrashForce = 10'000'000;

// Reads the time left once, when called, so a stream already handed out does not follow a later
// change of the offer. A negative time never fires; 0 gives a timer of no length.
Observable<> EndOf(const UserBikeDeliveryMissions& offer)
{
    const int64_t seconds = offer.GetOfferTimeLeft();
    return seconds < 0 ? Streams::Never() : Streams::Timer(static_cast<float>(seconds), Clock::Real);
}
}

int BikeDeliveryHit::DamageBy(const WebContent::BikeDeliveryMissionSettings& settings) const
{
    // Speed is cut to a whole number before the modifier applies: 37.9 km/h at 0.5 gives 37, then
    // 18.5, then 18 damage. A crash disregards the speed and at 0.5 costs 5,000,000, which
    // ApplyDamage stops at a durability of 0.
    const int force = IsCrash ? CrashForce : Math::TruncateToInt(std::abs(Speed));
    const float modifier = IsSingle ? settings.MissionSingleCollisionDamageModificator
                                    : settings.MissionMultipleCollisionDamageModificator;
    return Math::TruncateToInt(static_cast<float>(force) * modifier);
}

BikeDeliveryMission::BikeDeliveryMission(const WebContent::BikeDeliveryMissions& record, BikeDeliveryRoute route,
                                         Ref<UserBikeDeliveryMissions> offer)
    : _record(record), _route(route), _offer(offer), _startedTime(Time::Now())
{
}

std::string BikeDeliveryMission::ID() const
{
    return _record.Code;
}

int BikeDeliveryMission::Bonus() const
{
    return _checkpoints.Value() * _record.BonusRewardMoneyAmount;
}

// With a base of 200 and 3 checkpoints worth 50 each, this is 200 + 150 = 350. It grows during the
// ride.
int BikeDeliveryMission::Reward() const
{
    return _record.BaseRewardMoneyAmount + Bonus();
}

double BikeDeliveryMission::TimeLeft() const
{
    // Held at 0, because the ride is ended a little after its time has run out.
    return std::max(_startedTime + _record.DurationSec - Time::Now(), 0.0);
}

Observable<> BikeDeliveryMission::Expired() const
{
    return EndOf(*_offer);
}

int BikeDeliveryMission::AnalyticsBaseTime() const
{
    return _record.DurationSec;
}

int BikeDeliveryMission::AnalyticsActiveTime() const
{
    return static_cast<int>(Time::Now() - _startedTime);
}

std::string BikeDeliveryActivity::ID() const
{
    return _record.Code;
}

int BikeDeliveryActivity::Reward() const
{
    return _record.BaseRewardMoneyAmount;
}

double BikeDeliveryActivity::TimeLeft() const
{
    return _record.DurationSec;
}

Observable<> BikeDeliveryActivity::Expired() const
{
    return EndOf(*_offer);
}
}
