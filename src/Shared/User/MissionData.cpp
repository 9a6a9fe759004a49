/*
 * Converts delivery and follow missions between the diff's form, where a point is one text, and
 * the typed form, where it is a position with a type or a radius. Both kinds read and write their
 * points through one helper, which splits the text and refuses a malformed one by throwing.
 * Reading therefore yields a whole mission or an exception, while writing does no validation. Each
 * pair of `FromDiff` and `ToDiff` has to list the same fields.
 */
#include "Shared/User/MissionData.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/Text.h"

#include <stdexcept>

namespace Game
{
namespace
{
/// A point as text: a position and one more piece, "x|y|z|more".
class PointText
{
public:
    // The order of the pieces has to match what the accessors below read. `more` is written as it
    // is, so a `|` inside it would give a text of five pieces, which the constructor refuses.
    static std::string Write(Vector3 position, const FormatArgument& more)
    {
        return Format("{0}|{1}|{2}|{3}", position.X, position.Y, position.Z, more);
    }

    explicit PointText(std::string_view text) : _text(text), _pieces(Text::Split(text, '|'))
    {
        // Checked once here, so that the accessors can index the pieces without a bounds check.
        if (_pieces.size() != PieceCount)
            Refuse();
    }

    Vector3 Position() const { return {Number(0), Number(1), Number(2)}; }
    const std::string& More() const { return _pieces.back(); }
    float MoreAsNumber() const { return Number(PieceCount - 1); }

private:
    static constexpr size_t PieceCount = 4;

    // Reads both "1.5" and "1,5" as 1.5. A piece is parsed only when asked for, so a bad
    // coordinate passes the constructor and throws here.
    float Number(size_t piece) const
    {
        // Older clients wrote these numbers in the device's locale.
        const std::optional<float> number = Text::ParseFloat(Text::Replace(_pieces[piece], ",", "."));
        if (!number)
            Refuse();
        return *number;
    }

    [[noreturn]] void Refuse() const
    {
        throw std::invalid_argument(Format("expected a mission point of four pieces, x|y|z|..., found \"{0}\"", _text));
    }

    // A view, not a copy, kept for the error message: the caller's text must outlive this object.
    std::string_view _text;
    std::vector<std::string> _pieces;
};
}

DeliveryMissionPointData DeliveryMissionGeneratedData::ParseStartPoint(std::string_view text)
{
    const PointText point(text);
    return {point.Position(), point.More()};
}

std::string DeliveryMissionGeneratedData::SerializeStartPoint(const DeliveryMissionPointData& point)
{
    return PointText::Write(point.Position, point.StartPointType);
}

DeliveryMissionGeneratedData DeliveryMissionGeneratedData::FromDiff(const DeliveryMissionsDiff::Mission& mission)
{
    // Has to come before the points are parsed, since an absent mission need not carry a readable
    // start point.
    if (mission.id.empty())
        return {};
    std::vector<DeliveryMissionPointData> endPoints;
    for (const std::string& point : mission.endPointsData)
        endPoints.push_back(ParseStartPoint(point));
    const DeliveryMissionPointData startPoint = ParseStartPoint(mission.startPoint);
    // A field left out here or in `ToDiff` would still compile and silently keep its default.
    return {.Id = mission.id,
            .StartMissionTime = mission.startMissionTime,
            .LifeTime = mission.lifeTime,
            .PackageType = mission.packageType,
            .MechanismId = mission.mechanismId,
            .MechanismProgress = mission.mechanismProgress,
            .StartPoint = startPoint,
            .EndPointsData = std::move(endPoints),
            .Flags = mission.flags,
            .Title = mission.title,
            .RateTimeIndex = mission.rateTimeIndex,
            .RequiredTime = mission.requiredTime,
            .Reward = mission.reward,
            .RewardRate = mission.rewardRate,
            .CargoHealth = mission.cargoHealth};
}

DeliveryMissionsDiff::Mission DeliveryMissionGeneratedData::ToDiff(const DeliveryMissionGeneratedData& data)
{
    std::vector<std::string> endPoints;
    for (const DeliveryMissionPointData& point : data.EndPointsData)
        endPoints.push_back(SerializeStartPoint(point));
    return {.id = data.Id,
            .startMissionTime = data.StartMissionTime,
            .lifeTime = data.LifeTime,
            .packageType = data.PackageType,
            .mechanismId = data.MechanismId,
            .mechanismProgress = data.MechanismProgress,
            .startPoint = SerializeStartPoint(data.StartPoint),
            .endPointsData = std::move(endPoints),
            .flags = data.Flags,
            .title = data.Title,
            .rateTimeIndex = data.RateTimeIndex,
            .requiredTime = data.RequiredTime,
            .reward = data.Reward,
            .rewardRate = data.RewardRate,
            .cargoHealth = data.CargoHealth};
}

FollowMissionGeneratedData FollowMissionGeneratedData::FromDiff(const FollowMissionsDiff::Mission& mission)
{
    // Letter case is ignored on reading, but `ToDiff` writes the declared name: "car" comes back
    // as "Car".
    const auto targetType = ParseEnum<FollowMissionTargetType>(mission.targetType, /*ignoreCase*/ true);
    if (!targetType)
        throw std::invalid_argument(Format("expected the kind of a follow target, found \"{0}\"", mission.targetType));
    // The fourth piece is the radius here, so it must be a number: "10|0|-5|30" is the position
    // (10, 0, -5) with radius 30.
    const PointText point(mission.startPoint);
    const FollowMissionPointData startPoint{point.Position(), point.MoreAsNumber()};
    return {.Id = mission.id,
            .StartPoint = startPoint,
            .Duration = mission.duration,
            .BaseReward = mission.baseReward,
            .DetectionDistance = mission.detectionDistance,
            .FollowDistance = mission.followDistance,
            .IsCarefulTarget = mission.isCarefulTarget,
            .TargetType = *targetType,
            .GenerationTime = mission.generationTime};
}

FollowMissionsDiff::Mission FollowMissionGeneratedData::ToDiff(const FollowMissionGeneratedData& data)
{
    return {.id = data.Id,
            .startPoint = PointText::Write(data.StartPoint.Position, data.StartPoint.Radius),
            .duration = data.Duration,
            .baseReward = data.BaseReward,
            .detectionDistance = data.DetectionDistance,
            .followDistance = data.FollowDistance,
            .isCarefulTarget = data.IsCarefulTarget,
            .targetType = EnumText(data.TargetType),
            .generationTime = data.GenerationTime};
}
}
