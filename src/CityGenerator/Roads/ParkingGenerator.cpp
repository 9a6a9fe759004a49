/*
 * Adds a parking bay at the start of a road's edge. The bay's surface fills the space between the
 * old edge and a copy moved outwards, and the edge is then replaced by a line that runs round it.
 */
#include "CityGenerator/Roads/ParkingGenerator.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/LogSink.h"

namespace Game::CityGenerator
{
using namespace ZeltUtils;

DESCRIBE(ParkingSettings, FIELD(Type), FIELD(Width), FIELD(DesiredLength));

size_t ParkingGenerator::FindVertexEnd(const ParkingSettings& settings, PointSpan edge)
{
    float length = 0;
    // The bay ends on a point of the edge and may be longer than asked: points at 0, 4, 8 and 12 m
    // with a length of 10 give index 3. The search starts at 1, which leaves 0 free to mean none.
    for (size_t k = 1; k < edge.size(); ++k)
        if ((length += Distance(edge[k - 1], edge[k])) >= settings.DesiredLength)
            return k;
    return 0;
}

std::optional<MeshData> ParkingGenerator::CreateParking(const ParkingSettings& settings, Points& edge)
{
    // Written as a negated test so that NaN is refused too.
    if (!(settings.DesiredLength > 0 && settings.Width > 0))
    {
        LogSink::Error(Format("Invalid size parking. Expected a length and a width above 0, found {0} and {1}",
                              settings.DesiredLength, settings.Width));
        return std::nullopt;
    }
    const size_t end = FindVertexEnd(settings, edge);
    if (end == 0)
    {
        LogSink::Error(Format("A parking strip of {0} m is longer than the road's edge of {1:F1} m",
                              settings.DesiredLength, FindTotalDistOfPoints(edge)));
        return std::nullopt;
    }

    const bool isRight = settings.Type == ParkingType::RightSided;
    const float outwards = isRight ? settings.Width : -settings.Width;
    const Points inner = GetOptimizedPoints(PointSpan(edge).first(end + 1));
    const Points outer = OffsetPath(inner, outwards, {RightAt(edge, 0), -RightAt(edge, end)});

    // With `end` at 3, the edge p0 to p5 becomes p0, o0 to o3, p3, p4, p5, where o are the moved
    // points. The repeated p0 and p3 make the line step out and back in at the bay's ends.
    Points detour = OffsetPath(edge, outwards);
    detour.resize(end + 1);
    detour.insert(detour.begin(), edge[0]);
    detour.insert(detour.end(), edge.begin() + static_cast<ptrdiff_t>(end), edge.end());
    edge = std::move(detour);
    return CreateStrip(isRight ? inner : outer, isRight ? outer : inner, StripTexture::Tapered);
}
}
