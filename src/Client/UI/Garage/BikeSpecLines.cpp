/*
 * Works out the figures for bike comparisons in the garage. OfChange and OfUpgrade both copy the
 * player's slots, turn a bike id and a slot list into BikeSpecs through SpecsOf, and let Compare
 * pair the two results under skill codes from the game data. The nitro slot takes its own path
 * through OfNitro, and OfChange alone clamps its lines. The user is only read.
 */
#include "Client/UI/Garage/BikeSpecLines.h"

#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Player/Bike/Settings/BikeCompositeSettings.h"
#include "Client/Player/BikePreset.h"
#include "Engine/Scene/Catalogue.h"
#include "Shared/User/Parts/NitroModel.h"
#include "Shared/User/Parts/UserNitro.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
const WebContent::Skills* BikeSpecLine::Skill(const Content& content) const
{
    // The result points into the content's own table, so it must not be kept longer than the
    // content.
    const auto skill = std::ranges::find_if(content.Skills, [this](auto& other) { return other.Code == SkillCode; });
    return skill == content.Skills.end() ? nullptr : &*skill;
}
}

namespace Game::BikeSpecLines
{
namespace
{
UserBikes::SlotList SlotsOf(const User& user)
{
    return {user.Bikes().Slots().begin(), user.Bikes().Slots().end()};
}

/// The figures of the bike as it rides with these slots.
BikeSpecs SpecsOf(const Content& content, int bikeId, const UserBikes::SlotList& slots)
{
    const Ref<BikePreset> preset = Catalogue::Get<BikePreset>(content.Bikes.At(bikeId).Preset);
    return preset->BikeTemplate()->SpecsWith(BikeSkillSums::Of(bikeId, slots, content));
}

std::vector<BikeSpecLine> Compare(const Content& content, const BikeSpecs& current, const BikeSpecs& updated)
{
    const WebContent::SkillSettings& codes = *content.SkillSettings;
    // The member pointer reads the same field from both specs, so the two numbers of a line always
    // belong to one figure.
    const auto line = [&](std::string_view code, float BikeSpecs::* value) {
        return BikeSpecLine{std::string(code), current.*value, updated.*value};
    };
    return {line(codes.BikeMaxSpeedSkillCode, &BikeSpecs::MaxSpeed),
            line(codes.BikeAccelerationSkillCode, &BikeSpecs::Acceleration),
            line(codes.BikeLoadCapacitySkillCode, &BikeSpecs::LoadCapacity),
            line(codes.BikeBrakingSkillCode, &BikeSpecs::Braking),
            line(codes.BikeManeuverabilitySkillCode, &BikeSpecs::Maneuverability),
            line(codes.BikeWeightSkillCode, &BikeSpecs::Weight)};
}

std::vector<BikeSpecLine> OfNitro(const Content& content, const NitroModel& nitro, float maxSpeed)
{
    const WebContent::SkillSettings& codes = *content.SkillSettings;
    // The ratios are shares of a base: a max speed of 200 with a ratio of 0.15 gives 200 + 200 *
    // 0.15 = 230, and an acceleration ratio of 0.25 becomes 25.
    const auto percent = [](float ratio) { return Math::Round(ratio * 100); };
    return {{std::string(codes.BikeMaxSpeedSkillCode), maxSpeed + maxSpeed * nitro.NitroMaxSpeedRatio(),
             maxSpeed + maxSpeed * nitro.NextNitroMaxSpeedRatio()},
            {std::string(codes.BikeNitroMaxAccelerationSkillCode), percent(nitro.NitroMaxAccelerationRatio()),
             percent(nitro.NextNitroMaxAccelerationRatio())},
            {std::string(codes.BikeNitroMaxAmountSkillCode), static_cast<float>(nitro.NitroCurrentMaxAmount()),
             static_cast<float>(nitro.NextNitroCurrentMaxAmount())}};
}
}

std::vector<BikeSpecLine> OfChange(const User& user, const Content& content, int otherBikeId)
{
    const UserBikes::SlotList slots = SlotsOf(user);
    std::vector<BikeSpecLine> lines = Compare(content, SpecsOf(content, user.Bikes().EquippedBikeId().Value(), slots),
                                              SpecsOf(content, otherBikeId, slots));
    // A line whose skill is not in the game data has no upper bound to go by and stays as it is.
    // With a MaxValue of 100, 120 against 90 becomes 100 against 90.
    for (BikeSpecLine& line : lines)
        if (const WebContent::Skills* skill = line.Skill(content))
        {
            line.Current = Math::Clamp(line.Current, 0.0f, skill->MaxValue);
            line.Updated = Math::Clamp(line.Updated, 0.0f, skill->MaxValue);
        }
    return lines;
}

std::vector<BikeSpecLine> OfUpgrade(const User& user, const Content& content, const BikeSlotModel& slot)
{
    const int bikeId = slot.BikeId();
    UserBikes::SlotList slots = SlotsOf(user);
    const BikeSpecs current = SpecsOf(content, bikeId, slots);
    if (slot.IsNitro())
        return OfNitro(content, *user.Nitro().FindNitroModel(bikeId), current.MaxSpeed);

    // The list is a copy but its entries are pointers, so an entry is replaced and not edited: for
    // a slot at level 3 the new one has level 4. At the maximum level the list stays as it is, and
    // both sides of each line come out equal.
    if (slot.GetState() != UpgradeState::MaxLevelReached)
    {
        std::erase_if(slots, [&](const auto& own) { return own->SlotCode() == slot.SlotCode(); });
        slots.push_back(std::make_shared<UserBikes::BikeSlot>(bikeId, slot.SlotCode(), slot.Level() + 1));
    }
    return Compare(content, current, SpecsOf(content, bikeId, slots));
}
}
