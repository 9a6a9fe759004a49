/*
 * Builds closed outlines as lists of points, partly from fixed measures and partly from curves.
 * The rails and the cable stand in the x-y plane, whereas the post lies in x-z, so the shape
 * number passed to `ReturnPresetShape` also decides the plane. No outline has its first point
 * added again to close it, except the guard rail, whose way back ends where it began.
 */
#include "CityGenerator/Geometry/Profiles.h"

#include "CityGenerator/Geometry/Curves.h"

namespace Game::CityGenerator::ZeltUtils
{
Points GenerateTrainRailShape()
{
    constexpr float BaseWidth = 0.2794f;
    constexpr float BaseHeight = 0.0047625f;
    constexpr float HeadWidth = 0.06985f;
    constexpr float HeadDepth = 0.0381f;
    constexpr float Depth = 0.1524f;
    constexpr float NeutralAxis = 0.0142875f;
    constexpr float Web = NeutralAxis / 2;
    constexpr float Head = Web + HeadWidth / 2;
    constexpr float Rounding = HeadDepth / 4;

    // Only the right half is written out, from the foot upwards; the left is mirrored from it.
    Points right{{BaseWidth / 2, 0},
                 {BaseWidth / 2, BaseHeight},
                 {Web, BaseHeight},
                 {Web, Depth - HeadDepth},
                 {Head, Depth - HeadDepth}};
    // The middle control point is the sharp corner that the curve rounds off.
    const Points corner =
        CreateBezier(Points{{Head, Depth - Rounding}, {Head, Depth}, {Head - Rounding, Depth}}, 0.01f);
    right.insert(right.end(), corner.begin(), corner.end());

    Points shape{{-BaseWidth / 2, 0}};
    shape.insert(shape.end(), right.begin(), right.end());
    // Goes back down the left side, which keeps the outline anticlockwise. It stops before index
    // 0, whose mirror image already opens `shape`.
    for (size_t i = right.size() - 1; i > 0; --i)
        shape.push_back(right[i].WithX(-right[i].X));
    return shape;
}

Points GenerateGuardRailShape()
{
    constexpr float RailHeight = 0.3683f;
    constexpr float RailDepth = 0.32385f;
    constexpr float Seam = 0.028575f;
    constexpr float Wave = RailHeight / 2 - Seam / 2;
    constexpr float Back = -BeamWidth / 2;
    constexpr float Bottom = BeamHeight - RailHeight;
    constexpr float Middle = Bottom + Wave;

    // Two bulges of height `Wave`, one above the other, with the flat seam between them. The
    // points at `Back - RailDepth` pull the curve out to the left.
    Points shape = CreateBezier(Points{{Back, Bottom},
                                       {Back - RailDepth, Bottom + Wave / 2},
                                       {Back, Middle},
                                       {Back, Middle + Seam / 3},
                                       {Back, Middle + 2 * Seam / 3},
                                       {Back, Middle + Seam},
                                       {Back - RailDepth, Middle + Seam / 3 + Wave / 2},
                                       {Back, Middle + Seam / 3 + Wave}},
                                0.06f);
    // Has to be copied before the insertion. The top point then occurs twice in a row.
    const Points back = Reversed(shape);
    shape.insert(shape.end(), back.begin(), back.end());
    return shape;
}

Points GenerateGuardPostShape()
{
    constexpr float Depth = 0.2032f;
    constexpr float Thickness = 0.01905f;
    constexpr float Outer = BeamWidth / 2;
    constexpr float Inner = Outer - Thickness;
    constexpr float Near = Depth / 2 - Thickness / 2;
    constexpr float Far = Depth / 2 + Thickness / 2;
    // Two flanges run along z at either side, joined halfway by a web from `Near` to `Far`, 0.092
    // to 0.111.
    return {{-Outer, 0, 0},  {-Inner, 0, 0},   {-Inner, 0, Near},  {Inner, 0, Near},
            {Inner, 0, 0},   {Outer, 0, 0},    {Outer, 0, Depth},  {Inner, 0, Depth},
            {Inner, 0, Far}, {-Inner, 0, Far}, {-Inner, 0, Depth}, {-Outer, 0, Depth}};
}

Points ReturnPresetShape(int shape)
{
    return shape == 2 ? GenerateGuardPostShape() : shape == 1 ? GenerateGuardRailShape() : GenerateTrainRailShape();
}

Points GenerateCableShape(int numberOfPoints, float radius)
{
    Points shape = PlotCircle({}, radius, numberOfPoints);
    // Turns the level circle upright: it now starts at +x and goes towards +y, anticlockwise like
    // the train rail.
    for (Vector3& point : shape)
        point = {point.Z, point.X, 0};
    return shape;
}
}
