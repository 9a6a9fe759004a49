/*
 * Turns the upgrades in a bike's slots into riding settings. The grants of the slots' levels are
 * summed by skill code, the sums are added to a copy of the base settings, and the result is
 * worked out again when the owned or the emulated slots change. The base settings stay as they
 * were, so upgrades do not pile up from one change to the next.
 */
#include "Client/Player/Bike/Settings/BikeCompositeSettings.h"

#include "Engine/Base/Math.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
// Drops the slots of other bikes before summing.
float BikeSkillsExtractor::GetSkillValue(int bikeId, std::string_view skillCode, Slots slots, const Content& content)
{
    UserBikes::SlotList own;
    for (const auto& slot : slots)
        if (slot->BikeId() == bikeId)
            own.push_back(slot);
    return GetSimulatedSkillValue(bikeId, skillCode, content, own);
}

// The slots must already belong to this bike: their own `BikeId` is not looked at here.
float BikeSkillsExtractor::GetSimulatedSkillValue(int bikeId, std::string_view skillCode, const Content& content,
                                                  Slots slots)
{
    float sum = 0;
    for (const auto& slot : slots)
    {
        const auto* level = GetLevelBySlot(bikeId, slot->SlotCode(), slot->Level().Value(), content);
        // A slot whose level is not in the content adds nothing, and the rest still count.
        if (!level)
            continue;
        // Only the grants of the slot's present level count, not those of the levels below it.
        // Grants with the same code add up: 3 from one slot and 2 from another give 5.
        for (const auto& grant : level->SkillsResolve)
            if (const auto* skill = grant.SkillResolve(); skill && skill->Code == skillCode)
                sum += grant.Value;
    }
    return sum;
}

// The result points into `content`, so it must not outlive it. None means that no entry has this
// bike, slot and level together.
const WebContent::BikeSlotLevels* BikeSkillsExtractor::GetLevelBySlot(int bikeId, std::string_view slotCode,
                                                                      int slotLevel, const Content& content)
{
    for (const auto& level : content.BikeSlotLevels)
        if (level.Bike == bikeId && level.Level == slotLevel && level.Slot == slotCode)
            return &level;
    return nullptr;
}

BikeSettings BikeSkillSums::AddedTo(const BikeSettings& base) const
{
    BikeSettings sum = base;
    // Keeps the figure without upgrades beside the raised one, so both can be read from the same
    // settings.
    sum.BaseManeuverability = base.Maneuverability;
    sum.Maneuverability += Maneuverability;
    sum.FakeLoadCapacity += LoadCapacity;
    sum.Weight += Weight;
    // The fraction is cut off after adding, not before: 1000 and a gain of 12.7 give 1012.
    sum.RpmIncreasePerSecond = Math::TruncateToInt(base.RpmIncreasePerSecond + Acceleration);
    sum.WheelRpmBrakeDecreasePerSecond = Math::TruncateToInt(base.WheelRpmBrakeDecreasePerSecond + Braking);
    sum.MaxSpeed += MaxSpeed;
    // Only the gain is converted: the way to a speed and back could cost a bike without upgrades one rpm.
    sum.MaxEngineRpm += Math::TruncateToInt(base.FromSpeedToRpm(MaxSpeed));
    return sum;
}

BikeCompositeSettings::BikeCompositeSettings(Ref<User> user, const Content* content, BikeSettings baseSettings,
                                             int bikeId)
    : _user(user), _content(content), _baseSettings(std::move(baseSettings)), _bikeId(bikeId),
      _values(BikeSkillSums().AddedTo(_baseSettings))
{
    // Without a user or content there is nothing to follow, and the values stay those of the base
    // with sums of zero.
    if (!_user || !_content)
        return;
    UserBikes& bikes = _user->Bikes();
    _updates = bikes.EmulatedSlots().AsUnit().Merge(bikes.Updated()).Subscribe([this] {
        // The values are replaced before `_changed` fires, so its listeners already read the new
        // ones.
        _values = SumSkills().AddedTo(_baseSettings);
        _changed.Execute();
    });
}

BikeSkillSums BikeCompositeSettings::SumSkills() const
{
    UserBikes& bikes = _user->Bikes();
    // Emulated slots, when set, stand in for the whole owned list and are not mixed with it.
    const UserBikes::SlotList slots =
        bikes.EmulatedSlots().Value().value_or(UserBikes::SlotList(bikes.Slots().begin(), bikes.Slots().end()));
    return BikeSkillSums::Of(_bikeId, slots, *_content);
}

BikeSkillSums BikeSkillSums::Of(int bikeId, BikeSkillsExtractor::Slots slots, const Content& content)
{
    const auto sum = [&](std::string_view code) {
        return BikeSkillsExtractor::GetSkillValue(bikeId, code, slots, content);
    };
    const WebContent::SkillSettings& codes = *content.SkillSettings;
    return {.Maneuverability = sum(codes.BikeManeuverabilitySkillCode),
            .LoadCapacity = sum(codes.BikeLoadCapacitySkillCode),
            .Weight = sum(codes.BikeWeightSkillCode),
            .Acceleration = sum(codes.BikeAccelerationSkillCode),
            .Braking = sum(codes.BikeBrakingSkillCode),
            .MaxSpeed = sum(codes.BikeMaxSpeedSkillCode)};
}
}
