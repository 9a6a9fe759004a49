/*
 * Sets parked cars along the middle line of a road's parking bay, leaving some places empty, and
 * then paints them. One random sequence, seeded by the bay's position, decides which places are
 * taken, by which template and in which paint, so the order of the draws is part of the result.
 */
#include "CityGenerator/Plan/ParkedCars.h"

#include "CityGenerator/Blocks/BlockTheme.h"
#include "CityGenerator/Blocks/Props.h"
#include "CityGenerator/Graph/ZeltRoad.h"
#include "Engine/Base/Random.h"
#include "Engine/Scene/Instantiate.h"

namespace Game::CityGenerator
{
using namespace ZeltUtils;

namespace
{
/// Metres: of one place, and before the first, where the zebra crossing is.
constexpr float PlaceLength = 6;
constexpr float FirstPlace = 11;
constexpr float TakenShare = 0.75f;

const std::vector<Color> Paints{Color::FromBytes(214, 72, 62),   Color::FromBytes(240, 194, 74),
                                Color::FromBytes(70, 124, 196),  Color::FromBytes(240, 240, 236),
                                Color::FromBytes(84, 156, 128),  Color::FromBytes(72, 78, 92),
                                Color::FromBytes(178, 186, 196), Color::FromBytes(232, 136, 70)};
}

void ParkCars(const ZeltRoad& road)
{
    const ParkingSettings& bay = road.Settings.Parking;
    // The bay must hold the first 11 m and one place of 6 m, so one shorter than 17 m stays empty.
    if (bay.Type == ParkingType::None || road.Settings.Lanes == LaneType::OneLane ||
        bay.DesiredLength < FirstPlace + PlaceLength)
        return;
    const float side = bay.Type == ParkingType::RightSided ? 1 : -1;
    // Half the road and half the bay: for 10 m and 2 m that is 6 m from the centre line.
    const Points middle = OffsetPath(road.SnipPoints(), side * (road.Width() + bay.Width) / 2);
    const Objects templates = LoadTemplates("ParkedCars");

    Random random(Math::RoundToInt(std::abs(middle[0].X * middle[0].Z)));
    Objects cars;
    // With a bay of 30 m the stretch runs from 11 to 27 m, half a place short of the end.
    WalkPath(StretchOf(middle, FirstPlace, bay.DesiredLength - PlaceLength / 2), PlaceLength, 1,
             [&](Vector3 place, Vector3 direction) {
                 if (random.Chance(TakenShare))
                     cars.emplace_back(
                         &Instantiate(*random.Pick(templates),
                                      {&road.GetSceneObject(), place, Quaternion::LookRotation(direction * side)}));
             });
    PaintProps(cars, Paints, random);
}
}
