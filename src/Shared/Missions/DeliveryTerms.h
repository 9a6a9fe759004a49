#pragma once

#include "Shared/DeliveryMissionPackageTypes.h"
#include "Shared/Missions/MissionPointData.h"

namespace Game
{
class Content;
struct DeliveryMissionGeneratedData;

namespace WebContent
{
struct MissionGeneratorSettings;
}

/// How deliveries are drawn, damaged and paid. Throws `ContentError` if the game data does not say.
const WebContent::MissionGeneratorSettings& DeliverySettings(const Content& content);

/// How easily a cargo is damaged: by a hit, and by a contact that lasts. The names are codes in the game data.
enum class CargoDamageModifiers
{
    Regular,
    Fragile,
    FragileHard,
    LongStayRegular,
    LongStayFragile,
    LongStayFragileHard,
};
DESCRIBE_ENUM(CargoDamageModifiers, Regular, Fragile, FragileHard, LongStayRegular, LongStayFragile,
              LongStayFragileHard)

/// What a delivery asks and what it pays. The generator, a campaign or the tutorial writes it.
struct DeliveryTerms
{
    bool HasTimer() const;
    // Of both fragile flags, the plain one counts.
    CargoDamageModifiers CargoDamageModifier() const;
    CargoDamageModifiers CargoLongStayDamageModifier() const;

    std::string Id;
    /// For developers; no phrase key.
    std::string Title;
    MissionPointData StartPointData;
    /// They may be served in any order.
    std::vector<MissionPointData> EndPointsData;
    MissionFlags Flags = MissionFlags::None;
    DeliveryMissionPackageTypes PackageType = DeliveryMissionPackageTypes::Unknown;
    /// An id that the game data lacks means that there is no side task.
    int MechanismId = 0;
    /// Seconds for which it is offered.
    double LifeTime = 0;
    /// Seconds that the ride may take; only with the flag `Time`.
    double RequiredTime = 0;
    /// Which of the generator's speeds `RequiredTime` asks for.
    int RateTimeIndex = 0;
    /// Soft money; an intact cargo pays this times `RewardRate`.
    int Reward = 0;
    float RewardRate = 1;
    /// Whether the delivery pays in full however its cargo arrives, as the tutorial's does. This is not stored.
    bool IsCargoIntegrityIgnoredForReward = false;
    /// The corners of the walls that the ride cannot leave; empty if there are none. This is not stored.
    std::vector<Vector3> Walls;
};

/// How far a delivery has come, besides the end points that it has served.
struct DeliveryProgress
{
    /// Unix seconds.
    int64_t StartTime = 0;
    int MechanismProgress = 0;
    float CargoHealth = 100;
};

/// A running delivery as the player's state keeps it.
struct StoredDelivery
{
    /// None if it names a flag, a package or a kind of point that does not exist. Names may be in any case.
    static std::optional<StoredDelivery> FromRecord(const DeliveryMissionGeneratedData& record);
    /// Holds only the end points that are still to be served.
    DeliveryMissionGeneratedData ToRecord() const;

    DeliveryTerms Terms;
    DeliveryProgress Progress;
};
}
