/*
 * Compares the places below a city's root with what the game needs of them and puts each mismatch
 * into a sentence. One check builds a box around each place that offers something and looks for
 * overlapping boxes of different types. The other goes through a table of demands, counts places
 * by district and compares their codes with those in the game data. Types and fields are looked up
 * by name at run time, so the names in the tables must match the registered ones exactly.
 */
#include "CityGenerator/Checking/PlaceDemands.h"

#include "Client/Districts/DistrictsConfig.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Records.h"
#include "Engine/Physics/Collider.h"
#include "Engine/Scene/Layers.h"
#include "Engine/Scene/SceneObject.h"
#include "Engine/Scene/Transform.h"
#include "Shared/User/MissionData.h"
#include "WebContent/Content.h"

namespace Game::CityGenerator
{
namespace
{
using Codes = std::vector<std::string>;

/// The types are named as in asset files, because most of them lie on floors that the generator does not see.
struct PlaceDemand
{
    /// The type of the component that makes an object such a place.
    std::string_view Type;
    // With 0 no number is demanded, which leaves only the codes to be checked.
    int InEachDistrict = 0;
    /// If the game data names them: the component's field with the code, and all codes.
    std::string_view CodeField;
    // Null if codes are not compared; `CodeField` is then not read.
    Codes (*CodesIn)(const Content&) = nullptr;
};

/// For example `CodesOf<&Content::Garages>`.
template <auto Table>
Codes CodesOf(const Content& content)
{
    // The table is a template argument, so each instance is a plain function that fits
    // `PlaceDemand::CodesIn`.
    Codes codes;
    for (const auto& record : content.*Table)
        codes.emplace_back(record.Code);
    return codes;
}

Codes DealersOf(const Content& content)
{
    Codes codes;
    for (const auto& delivery : content.BikeDeliveryMissions)
        codes.emplace_back(delivery.MissionEditorCode);
    return codes;
}

Codes DeliveryAreasOf(const Content& content)
{
    // The areas of all events go into one list. One that two events share is in it twice, and is
    // reported twice if no place has it.
    Codes codes;
    for (const auto& event : content.SettingsDeliveryEvent)
        for (const auto& area : event.Areas)
            codes.emplace_back(area.Preset);
    return codes;
}

Codes RaceZonesOf(const Content& content)
{
    Codes zones;
    for (const auto& race : content.Races)
        zones.emplace_back(race.AreaPreset);
    return zones;
}

template <const std::string_view& Kind>
Codes CampaignMissionsOf(const Content& content)
{
    Codes codes;
    for (const auto& mission : content.CampaignMissions)
        if (mission.Kind == Kind)
            codes.emplace_back(mission.Code);
    return codes;
}
// These stand at namespace scope because `CampaignMissionsOf` takes them by reference as template
// arguments, which needs objects with static storage.
constexpr std::string_view Delivery = "delivery";
constexpr std::string_view Follow = "follow";
constexpr std::string_view Stunt = "stunt";

// clang-format off
const std::vector<PlaceDemand> Demands = {
    {"SpeedCheck", 2, "Code", CodesOf<&Content::SpeedChecks>},
    {"JumpCheckSceneContent", 2, "Code", CodesOf<&Content::JumpChecks>},
    {"StuntCheckSceneContent", 1, "Code", CodesOf<&Content::StuntChecks>},
    {"EventTournamentMissionPoint", 1},
    {"EventMassDeliveryMissionPoint", 1, "MissionZoneName", DeliveryAreasOf},
    {"EventRaceMissionPoint", 0, "MissionZoneName", RaceZonesOf},
    {"GarageBuilding", 1, "Code", CodesOf<&Content::Garages>},
    {"FastTrackMissionStartPointContent", 2, "Code", CodesOf<&Content::FastTrackMissions>},
    {"BikeDeliveryMissionStartPoint", 1, "MissionEditorCode", DealersOf},
    {"CollectableMarker", 40, "BonusCode", CodesOf<&Content::Collectables>},
    {"DeliveryMissionBuilding", 8},
    {"FollowMissionMarker", 3},
    {"SceneStuntMissionData", 2},
    {"MechanismPointView", 8},
    {"DeliveryCampaignMissionSceneData", 0, "MissionId", CampaignMissionsOf<Delivery>},
    {"FollowCampaignMissionSceneData", 0, "MissionId", CampaignMissionsOf<Follow>},
    {"StuntCampaignMissionSceneData", 0, "MissionId", CampaignMissionsOf<Stunt>},
};
// clang-format on

/// Those that tell a rider something when he comes to them.
constexpr std::array<std::string_view, 12> Offers{"BikeDeliveryMissionStartPoint",
                                                  "DeliveryMissionBuilding",
                                                  "EventMassDeliveryMissionPoint",
                                                  "EventRaceMissionPoint",
                                                  "EventTournamentMissionPoint",
                                                  "FastTrackMissionStartPointContent",
                                                  "FollowMissionMarker",
                                                  "GarageBuilding",
                                                  "JumpCheckSceneContent",
                                                  "SceneStuntMissionData",
                                                  "SpeedCheck",
                                                  "StuntCheckSceneContent"};
/// Metres from the middle of a place's ring.
constexpr float RingRadius = 5;

/// The box around the place's ring and all that notices a bike there.
Bounds ZoneOf(const SceneObject& place)
{
    // The ring counts even without a collider. A detector whose bounds reach 8 m out to one side
    // moves only that side of the box, from 5 m to 8 m.
    Bounds zone{place.GetTransform().Position(), Vector3::One * (2 * RingRadius)};
    for (const Ref<Collider>& collider : place.FindAllBelow<Collider>())
        if (collider->GetSceneObject().Layer() == Layers::Named("Detector"))
            zone.Encapsulate(collider->WorldBounds());
    return zone;
}

Json ValueOf(Component& place, std::string_view field)
{
    void* record = place.GetType()->FieldsOf(place);
    // Goes from the component's own type up through its bases, so that an inherited field is found
    // as well.
    for (const RecordDesc* desc = &place.GetType()->Desc; desc; desc = desc->Base)
    {
        for (const FieldDesc& candidate : desc->Fields)
            if (candidate.Name() == field)
                return Records::Write(*candidate.Type, candidate.In(record));
        // The pointer must move up together with the description, as the fields of a base are read
        // from the base's own record.
        record = desc->Base ? desc->ToBase(record) : nullptr;
    }
    // A wrong field name is an error in the code that asks, not a finding about the city, so it
    // throws.
    throw std::logic_error(Format("{0} has no field {1}", place.GetType()->Desc.Name, field));
}
}

std::vector<std::string> PlacesInEachOthersZones(const SceneObject& root)
{
    struct Zone
    {
        Ref<Component> Place;
        Bounds Area;
    };
    std::vector<Zone> zones;
    for (const Ref<Component>& place : root.FindAllBelow<Component>())
        if (std::ranges::any_of(Offers,
                                [&](std::string_view type) { return place->GetType() == ObjectType::Named(type); }))
            zones.push_back({place, ZoneOf(place->GetSceneObject())});

    std::vector<std::string> findings;
    for (size_t i = 0; i < zones.size(); ++i)
        for (size_t k = 0; k < i; ++k)
            // There is one offer of a kind at a time.
            if (zones[i].Place->GetType() != zones[k].Place->GetType() && zones[i].Area.Intersects(zones[k].Area))
                findings.push_back(Format("at ({0:F0}, {1:F0}): {2} and {3} lie in each other's zones",
                                          zones[i].Area.Center.X, zones[i].Area.Center.Z,
                                          zones[k].Place->GetSceneObject().Path(),
                                          zones[i].Place->GetSceneObject().Path()));
    return findings;
}

std::vector<std::string> MissingPlaces(const SceneObject& root, const Content& content,
                                       const DistrictsConfig& districts)
{
    // Inactive places count as well: a sector that is off must not make its places look missing.
    const std::vector<Ref<Component>> all = root.FindAllBelow<Component>(Inactive::Include);
    std::vector<std::string> missing;
    for (const PlaceDemand& demand : Demands)
    {
        const ObjectType* type = ObjectType::Named(demand.Type);
        Codes codes;
        std::unordered_map<std::string, int> inDistrict;
        for (const Ref<Component>& place : all)
        {
            // A type that is not known matches nothing, so its demands are reported as unmet and
            // not passed over.
            if (!type || place->GetType() != type)
                continue;
            // What counts is where the place lies, not what it hangs below in the scene.
            ++inDistrict[districts.GetTechTitleDistrictByPoint(place->GetTransform().Position())];
            if (demand.CodesIn)
                codes.push_back(ValueOf(*place, demand.CodeField).AsText());
        }

        // A district without such a place gets the count 0 from the map. With 2 demanded and 1
        // found, one sentence gives both numbers; more than demanded is no finding.
        for (const auto& district : content.Districts)
            if (const int found = inDistrict[std::string(district.TechTitle)]; found < demand.InEachDistrict)
                missing.push_back(Format("expected {0} places of the type {1} in {2}, found {3}", demand.InEachDistrict,
                                         demand.Type, district.TechTitle, found));
        // Goes from the data to the places: each code needs at least one place, but a place whose
        // code is not in the data is not reported.
        for (const std::string& code : demand.CodesIn ? demand.CodesIn(content) : Codes())
            if (std::ranges::count(codes, code) == 0)
                missing.push_back(Format("no place of the type {0} has the code \"{1}\"", demand.Type, code));
    }
    // The first test keeps out components without a type. Their null would equal the null of an
    // unknown name, and `ValueOf` would then follow it. The field comes as JSON, so the enum's
    // number is wrapped in the same way to compare them.
    for (const Ref<Component>& place : all)
        if (place->GetType() && place->GetType() == ObjectType::Named("FollowCampaignMissionSceneData") &&
            ValueOf(*place, "TargetType") != Json(static_cast<int>(FollowMissionTargetType::Car)))
            missing.push_back(place->GetSceneObject().Path() + " follows no car, and nothing else keeps to a route");
    return missing;
}
}
