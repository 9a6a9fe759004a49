/*
 * Turns a list of described shapes into the data of one mesh once the asset is loaded. `OnLoaded`
 * checks the shapes, then goes through them once for each material, so that the triangles of a
 * material lie together in one section. Each shape is expanded into its placements and built at
 * each of them by a single `MeshBuilder`, whose bone and colour are set anew for each shape. The
 * skeleton is added after the builder has given up its data, and vertices refer to bones by their
 * place in `Skeleton`.
 */
#include "Engine/Geometry/ShapeMesh.h"

#include "Engine/Base/Format.h"

namespace Engine
{
DESCRIBE(ShapeRepeat, FIELD(Count), FIELD(Move), FIELD(Turn));
DESCRIBE(ShapeBone, FIELD(Name), FIELD(Parent), FIELD(Position));
DESCRIBE(ShapeBlend, FIELD(Bone), FIELD(From), FIELD(To));
DESCRIBE(Shape, FIELD(Kind), FIELD(Color), FIELD(Material), FIELD(Position), FIELD(Rotation), FIELD(Scale),
         FIELD(Mirror), FIELD(Repeat), FIELD(Bone), FIELD(Blend), FIELD(Size), FIELD(Bevel), FIELD(Radius),
         FIELD(TopRadius), FIELD(InnerRadius), FIELD(Height), FIELD(Width), FIELD(Roundness), FIELD(Sides),
         FIELD(Steps), FIELD(Outline), FIELD(Path), FIELD(Sections));
DESCRIBE_TYPE(ShapeMesh, Mesh, FIELD(Shapes), FIELD(Skeleton));

namespace
{
constexpr int MaxMaterials = 16;

std::vector<Matrix4> PlacementsOf(const Shape& shape)
{
    std::vector<Matrix4> placements{Matrix4::FromPose(shape.Position, shape.Rotation, shape.Scale)};
    // Multiplying from the left applies the step in the mesh's space, after the shape's own
    // placement. The number of originals is fixed before the list grows, so the index runs on into
    // the new copies and each gets one step more than its source. One original with a count of 4
    // gives steps 0, 1, 2 and 3; a second entry with a count of 2 then doubles these to 8. A count
    // below 1 acts as 1.
    const auto repeat = [&](int count, const Matrix4& step) {
        const size_t originals = placements.size();
        for (size_t i = 0; i < originals * (std::max(count, 1) - 1); ++i)
            placements.push_back(step * placements[i]);
    };
    for (const ShapeRepeat& copies : shape.Repeat)
        repeat(copies.Count, Matrix4::FromPose(copies.Move, copies.Turn));
    // Comes after the repeats, so that their copies are mirrored as well.
    if (shape.Mirror)
        repeat(2, Matrix4::FromPose({}, {}, {-1, 1, 1}));
    return placements;
}

/// A Catmull-Rom curve through the points, in `steps` pieces between each two. `mix` is given a weighted sum to apply.
template <class Point, class Mix>
std::vector<Point> Smoothed(const std::vector<Point>& points, int steps, Mix mix)
{
    // Two points have no neighbours to bend the line between them, so they stay as they are.
    if (steps <= 1 || points.size() < 3)
        return points;
    std::vector<Point> curve;
    for (size_t i = 0; i + 1 < points.size(); ++i)
        for (int step = 0; step < steps; ++step)
        {
            // The four weights add up to 1. At t = 0 the point itself has all the weight, so the
            // curve passes through the given points; at t = 0.5 they are -0.0625, 0.5625, 0.5625
            // and -0.0625. At either end, where a neighbour is lacking, the end point takes its
            // place.
            const float t = static_cast<float>(step) / steps;
            const float before = -t * (1 - t) * (1 - t) / 2;
            const float after = -t * t * (1 - t) / 2;
            const float next = t * t * (3 - 2 * t) - before;
            curve.push_back(mix([&](auto valueOf) {
                return std::invoke(valueOf, points[i > 0 ? i - 1 : 0]) * before +
                       std::invoke(valueOf, points[i]) * (1 - before - next - after) +
                       std::invoke(valueOf, points[i + 1]) * next +
                       std::invoke(valueOf, points[std::min(i + 2, points.size() - 1)]) * after;
            }));
        }
    // Each stretch stops short of t = 1, where the next begins, so the last point has to be added:
    // 3 points in 4 steps give 9.
    curve.push_back(points.back());
    return curve;
}

std::vector<Vector3> PathOf(const Shape& tube)
{
    return Smoothed(tube.Path, tube.Steps, [](auto sum) { return sum(std::identity()); });
}

std::vector<LoftSection> SectionsOf(const Shape& loft)
{
    // A section is blended member by member. A member added to `LoftSection` must be added here
    // too, or smoothing resets it to its default.
    return Smoothed(loft.Sections, loft.Steps, [](auto sum) {
        return LoftSection{sum(&LoftSection::Center), sum(&LoftSection::Size), sum(&LoftSection::Taper)};
    });
}

void Add(MeshBuilder& mesh, const Shape& shape)
{
    switch (shape.Kind)
    {
    case ShapeKind::Box: return mesh.AddBox(shape.Size, shape.Bevel);
    case ShapeKind::Panel: return mesh.AddPanel(shape.Size.XY());
    case ShapeKind::Wedge: return mesh.AddWedge(shape.Size, shape.Bevel);
    case ShapeKind::Prism: return mesh.AddPrism(shape.Outline, shape.Width, shape.Bevel);
    case ShapeKind::Cylinder:
        return mesh.AddCylinder(shape.Radius, shape.TopRadius.value_or(shape.Radius), shape.Height, shape.Bevel,
                                shape.Sides);
    case ShapeKind::Sphere: return mesh.AddSphere(shape.Radius, shape.Sides);
    case ShapeKind::Capsule: return mesh.AddCapsule(shape.Radius, shape.Height, shape.Sides);
    case ShapeKind::Wheel: return mesh.AddWheel(shape.Radius, shape.InnerRadius, shape.Width, shape.Sides);
    case ShapeKind::Lathe: return mesh.AddLathe(shape.Outline, shape.Sides);
    case ShapeKind::Tube: return mesh.AddTube(PathOf(shape), shape.Radius, shape.Sides);
    case ShapeKind::Loft: return mesh.AddLoft(SectionsOf(shape), shape.Roundness, shape.Sides);
    }
}
}

void ShapeMesh::OnLoaded()
{
    int lastMaterial = 0;
    // All shapes are checked before the first is built, and the highest material found sets the
    // number of passes below.
    for (const Shape& shape : Shapes)
    {
        if (shape.Material < 0 || shape.Material >= MaxMaterials)
            throw std::invalid_argument(Format("expected a material below {0}, got {1}", MaxMaterials, shape.Material));
        if (shape.Sides < 3)
            throw std::invalid_argument(Format("expected at least 3 sides, got {0}", shape.Sides));
        lastMaterial = std::max(lastMaterial, shape.Material);
    }

    MeshBuilder builder;
    // Materials without a shape get their section too, because a section's place tells its
    // material: with shapes for 0 and 2 only, section 1 must still be begun.
    for (int material = 0; material <= lastMaterial; ++material)
    {
        if (material > 0)
            builder.BeginSection();
        for (const Shape& shape : Shapes)
        {
            if (shape.Material != material)
                continue;
            // Taken before the placements, so the blend below reaches the vertices of all copies,
            // mirrored ones included.
            const int first = builder.VertexCount();
            // In a mesh with a skeleton each shape must name a bone of it, or `BoneIndex` throws;
            // without one the name is ignored.
            if (!Skeleton.empty())
                builder.OnBone(BoneIndex(shape.Bone));
            for (const Matrix4& placement : PlacementsOf(shape))
                Add(builder.At(placement).Colored(shape.Color), shape);
            if (shape.Blend)
                builder.BlendToBone(first, BoneIndex(shape.Blend->Bone), shape.Blend->From, shape.Blend->To);
        }
    }
    MeshData data = builder.Take();
    AddSkeleton(data);
    // Comes last, so an exception from a bad shape or bone name leaves the mesh's former data in
    // place.
    SetData(std::move(data));
}

uint8_t ShapeMesh::BoneIndex(const std::string& name) const
{
    // Of two bones with the same name, the first is found.
    const auto found = std::ranges::find(Skeleton, name, &ShapeBone::Name);
    if (found == Skeleton.end())
        throw std::invalid_argument(Format("expected a bone of the skeleton, got \"{0}\"", name));
    return static_cast<uint8_t>(found - Skeleton.begin());
}

void ShapeMesh::AddSkeleton(MeshData& data) const
{
    for (const ShapeBone& bone : Skeleton)
    {
        RestingBone resting{.Name = bone.Name, .Position = bone.Position};
        if (!bone.Parent.empty())
        {
            resting.Parent = BoneIndex(bone.Parent);
            // A resting bone is placed relative to its parent. As no bone is turned at rest, a
            // subtraction is enough: a parent at height 1 and a bone at 1.5 give 0.5. The parent's
            // position is read from `Skeleton`, since the one in `data` is already relative.
            resting.Position -= Skeleton[*resting.Parent].Position;
        }
        data.Skeleton.push_back(std::move(resting));
        // Undoes the bone's rest position in the mesh's space, hence not the relative one. There
        // is one for each bone, in the order of `Skeleton`.
        data.BindPoses.push_back(Matrix4::FromPose(-bone.Position, {}));
    }
}
}
