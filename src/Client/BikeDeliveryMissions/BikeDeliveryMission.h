#pragma once

#include "Client/Missions/IMission.h"
#include "Engine/Reactive/ReactiveProperty.h"

namespace Game
{
class UserBikeDeliveryMissions;

namespace WebContent
{
struct BikeDeliveryMissions;
struct BikeDeliveryMissionSettings;
}

/// Its name is the result in reports.
enum class BikeDeliveryCompletion
{
    Completed,
    CancelledByUser,
    FailedByTime,
    FailedByCrash,
};
DESCRIBE_ENUM(BikeDeliveryCompletion, Completed, CancelledByUser, FailedByTime, FailedByCrash)

struct BikeDeliveryRoute
{
    Vector3 Origin;
    Vector3 Finish;
    int CheckPointsCount = 0;
};

/// Something that the lent bike has touched.
struct BikeDeliveryHit
{
    /// The durability that the hit costs.
    int DamageBy(const WebContent::BikeDeliveryMissionSettings& settings) const;

    /// The speed just before the hit, in km/h.
    float Speed = 0;
    bool IsCrash = false;
    /// False for each frame of a contact that lasts.
    bool IsSingle = true;
};

/// One ride on a lent bike. Its clock is game time, so slow motion costs the rider nothing.
class BikeDeliveryMission final : public IMission
{
public:
    static constexpr const char* TitleCode = "quest_motodelivery_title";
    static constexpr const char* DescriptionCode = "quest_startscreen_text_motodelivery";
    static constexpr int FullDurability = 100;

    BikeDeliveryMission(const WebContent::BikeDeliveryMissions& record, BikeDeliveryRoute route,
                        Ref<UserBikeDeliveryMissions> offer);

    const WebContent::BikeDeliveryMissions& Record() const { return _record; }
    const BikeDeliveryRoute& Route() const { return _route; }

    /// At 0 the bike is wrecked.
    const ReadOnlyProperty<int>& Durability() const { return _durability; }
    void ApplyDamage(int amount) { _durability.SetValue(std::max(_durability.Value() - amount, 0)); }
    const ReadOnlyProperty<int>& Checkpoints() const { return _checkpoints; }
    void CollectCheckpoint() { _checkpoints.SetValue(_checkpoints.Value() + 1); }
    /// What the checkpoints so far have earned.
    int Bonus() const;

    MissionType Type() const override { return MissionType::BikeDelivery; }
    std::string ID() const override;
    Vector3 Position() const override { return _route.Origin; }
    Vector3 GpsArrowTargetPosition() const override { return _route.Finish; }
    int Reward() const override;
    /// Seconds left of the ride, not of the offer.
    double TimeLeft() const override;
    /// Fires when the offer is due to be replaced.
    Observable<> Expired() const override;
    void Dispose() override {}

    std::string AnalyticsStageCoords() const override { return AnalyticConsts::ToAnalyticsCoords(Position()); }
    std::string AnalyticsStageType() const override { return "mission_promomotodelivery"; }
    std::string AnalyticsStageMode() const override { return "n/a"; }
    std::string AnalyticsMode() const override { return "n/a"; }
    std::string AnalyticsDifficulty() const override { return "n/a"; }
    int AnalyticsBaseTime() const override;
    int AnalyticsActiveTime() const override;

private:
    const WebContent::BikeDeliveryMissions& _record;
    BikeDeliveryRoute _route;
    Ref<UserBikeDeliveryMissions> _offer;
    double _startedTime;
    ReactiveProperty<int> _durability{FullDurability};
    ReactiveProperty<int> _checkpoints;
};

/// A place of the delivery on offer, as the map lists it.
class BikeDeliveryActivity final : public IMapActivity
{
public:
    BikeDeliveryActivity(const WebContent::BikeDeliveryMissions& record, Vector3 position,
                         Ref<UserBikeDeliveryMissions> offer)
        : _record(record), _position(position), _offer(offer)
    {
    }

    std::string ID() const override;
    Vector3 Position() const override { return _position; }
    int Reward() const override;
    /// The length of the ride, and not what is left of the offer.
    double TimeLeft() const override;
    Observable<> Expired() const override;

private:
    const WebContent::BikeDeliveryMissions& _record;
    Vector3 _position;
    Ref<UserBikeDeliveryMissions> _offer;
};
}
