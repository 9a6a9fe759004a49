/*
 * Builds the meshes of one piece of road from its cross-section and centre line. Lanes, parking
 * bay and, unless they have their own material, shoulders are gathered in one surface that becomes
 * the mesh of the road object itself, while markings, divider and merger lanes become children.
 * Each part is placed by its offset from the centre line, negative to the left and positive to the
 * right. The shared surface is handed over last, once everything has been added to it.
 */
#include "CityGenerator/Roads/DetailedRoad.h"

#include "CityGenerator/Roads/ZeltSpawner.h"
#include "Engine/Base/LogSink.h"

namespace Game::CityGenerator
{
DESCRIBE(RoadSection, FIELD(Lanes), FIELD(LaneWidth), FIELD(CenterSpacing), FIELD(LeftShoulderWidth),
         FIELD(RightShoulderWidth), FIELD(CreateMarkings), FIELD(OffsetYMarkings), FIELD(RoadMaterial),
         FIELD(DividerLaneMaterial), FIELD(ShoulderMaterial));

// The default section gives 2 lanes of 3.6576 m and 2 shoulders of 1.8288 m, so 10.9728 m. Parking
// bays and merger lanes are not counted.
float RoadSection::Width() const
{
    return CenterWidth() + LaneWidth * static_cast<float>(LaneCount()) + LeftShoulderWidth + RightShoulderWidth;
}

namespace ZeltUtils
{
namespace
{
/// In the order of `LaneType`.
constexpr std::array MarkingsOfLanes{RoadMarkings::OneWayLine, RoadMarkings::TwoLane, RoadMarkings::FourLane,
                                     RoadMarkings::SixLane};
// Metres. A merger lane starts with this width instead of running out to a point.
constexpr float MergerTipWidth = 0.1f;

/// Offsets are multiplied by it.
constexpr float Left = -1;
constexpr float Right = 1;

SurfaceStyle Pavement(Ref<Material> material)
{
    return {.Material = material, .Layer = "Road", .IsSolid = true, .CastsShadows = false};
}

/// All strips lie between lines beside one centre line, so that neighbours share their edges to the last bit.
class RoadBuilder
{
public:
    // `_halfLanes` is worked out from `_halfCenter`, so that field has to stay declared before it.
    // Four lanes of 3.5 m round a centre of 2 m give 1 and 8.
    RoadBuilder(SceneObject& road, const RoadSection& section, const RoadCourse& course)
        : _road(road), _section(section), _course(course), _center(GetOptimizedPoints(course.Center)),
          _material(section.RoadMaterial ? section.RoadMaterial : LoadMaterial("Road")),
          _halfCenter(section.CenterWidth() / 2),
          _halfLanes(_halfCenter + section.LaneWidth * static_cast<float>(section.LaneCount()) / 2)
    {
    }

    void Build()
    {
        if (!_material)
            LogSink::Warning("No road material found");
        AddLanes();
        if (_section.CreateMarkings)
            AddMarkings();
        if (_halfCenter > 0)
            AddPart("DividerLane", Band(-_halfCenter, _halfCenter), _section.DividerLaneMaterial);

        // Shoulders need an object of their own only if their material differs from the road's.
        // Otherwise they go into the common surface.
        const bool areShouldersApart = _section.ShoulderMaterial && _section.ShoulderMaterial != _material;
        MeshData shoulders;
        AddSide(Right, _section.RightShoulderWidth, _course.RightOffRamp, areShouldersApart ? shoulders : _surface);
        AddSide(Left, _section.LeftShoulderWidth, _course.LeftOffRamp, areShouldersApart ? shoulders : _surface);
        if (!shoulders.Indices.empty())
            AddPart("Shoulders", std::move(shoulders), _section.ShoulderMaterial);

        // The texture coordinates are worked out over all positions together, so every strip has
        // to be in the surface by now. The next line moves the surface away.
        _surface.Uvs = UvCalculator::CalculateUVs(_surface.Positions);
        SetSurface(_road, std::move(_surface), Pavement(_material));
        _road.SetTag("Road");
    }

private:
    // The smaller offset comes first whatever the order of the arguments. Bands on the left, such
    // as -1 to -8, thus face the same way as those on the right.
    MeshData Band(float from, float to) const
    {
        return CreateStrip(OffsetPath(_center, std::min(from, to), _course.Ends),
                           OffsetPath(_center, std::max(from, to), _course.Ends), StripTexture::Road);
    }

    void AddPart(std::string name, MeshData mesh, Ref<Material> material)
    {
        AddSurface(&_road, std::move(name), std::move(mesh), Pavement(material ? material : _material)).SetTag("Road");
    }

    void AddLanes()
    {
        if (_section.Lanes == LaneType::OneLane)
            return Append(_surface, Band(-_halfLanes, _halfLanes));
        // Each direction gets a band of its own, which leaves the middle open for the divider.
        // One-way roads have returned above and so get no parking bay.
        for (const auto& [side, parking] : {std::pair(Right, ParkingType::RightSided), {Left, ParkingType::LeftSided}})
        {
            Append(_surface, Band(side * _halfCenter, side * _halfLanes));
            // The edge belongs to the caller: `CreateParking` leads it round the bay through the
            // pointer, although the course itself is const.
            if (_course.Parking.Type == parking && _course.ParkingEdge)
                if (const auto bay = ParkingGenerator::CreateParking(_course.Parking, *_course.ParkingEdge))
                    Append(_surface, *bay);
        }
    }

    void AddMarkings()
    {
        const float length = FindTotalDistOfPoints(_course.Center);
        // Nothing is left to mark if the bare stretches at both ends use up the whole length.
        if (length <= _course.UnmarkedAtStart + _course.UnmarkedAtEnd)
            return;
        const bool isSingle = _section.Lanes == LaneType::OneLane;
        // The width covers all lanes of one direction. With lanes from 1 to 8 m off the centre
        // line it is 7 m, and the offset below puts the path at 4.5 m, in their middle.
        SpawnerPath path{.Spline = StretchOf(_center, _course.UnmarkedAtStart, length - _course.UnmarkedAtEnd),
                         .Width = isSingle ? _section.LaneWidth : _halfLanes - _halfCenter,
                         .Ends = _course.Ends,
                         .OffsetYMarkings = _section.OffsetYMarkings};
        for (const float side : {Right, Left})
        {
            // A one-way road gets a single set of markings on its centre line, made in the turn
            // for the left and so with flipped texture coordinates.
            if (isSingle && side == Right)
                continue;
            path.FlipUvs = side == Left;
            ZeltSpawner::Create(&_road, {.PathOffset = isSingle ? 0 : side * (_halfCenter + _halfLanes) / 2,
                                         .RoadMarkings = MarkingsOfLanes.at(static_cast<size_t>(_section.Lanes))})
                .SetPath(path, true);
        }
    }

    void AddSide(float side, float shoulderWidth, bool hasOffRamp, MeshData& shoulders)
    {
        if (!hasOffRamp)
        {
            if (shoulderWidth > 0)
                Append(shoulders, Band(side * _halfLanes, side * (_halfLanes + shoulderWidth)));
            return;
        }

        const Points outer = OffsetPath(_course.Center, side * _halfLanes, _course.Ends);
        // The lane widens by the same amount at each point, not at each metre, so its shape
        // depends on how the points are spaced. With 12 points and a lane of 3.6 m it grows by 0.3
        // m a point and is 1.5 m wide at index 5.
        const float growth = _section.LaneWidth / static_cast<float>(outer.size());
        Points taper;
        for (size_t i = 0; i < outer.size(); ++i)
            taper.push_back(outer[i] +
                            RightAt(outer, i) * side * (i == 0 ? MergerTipWidth : growth * static_cast<float>(i)));

        // On the left the taper lies on the other side of `outer`, which would turn the strip
        // upside down without the reversed winding.
        const Winding winding = side == Right ? Winding::Plain : Winding::Reversed;
        AddPart("MergerLane", CreateStrip(outer, taper, StripTexture::Tapered, winding), nullptr);
        // The shoulder follows the merger lane's outer edge here, not that of the ordinary lanes.
        Append(shoulders,
               CreateStrip(taper, OffsetPath(taper, side * shoulderWidth, _course.Ends), StripTexture::Road, winding));
    }

    // The section and the course are only referred to, so both must outlive the builder.
    SceneObject& _road;
    const RoadSection& _section;
    const RoadCourse& _course;
    const Points _center;
    const Ref<Material> _material;
    /// From the centre line to where the lanes begin and end.
    const float _halfCenter;
    const float _halfLanes;
    // `Build` moves this away at its end, so a builder serves for one road.
    MeshData _surface;
};
}

float GenerateDetailedRoad(SceneObject& road, const RoadSection& section, const RoadCourse& course)
{
    // One point has no direction to offset from. The check comes before any building, so the road
    // object is still untouched when this throws.
    if (course.Center.size() < 2)
        throw std::invalid_argument("Expected at least 2 points for the road " + road.Name());
    RoadBuilder(road, section, course).Build();
    return section.Width();
}
}
}
