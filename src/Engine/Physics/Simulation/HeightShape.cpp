/*
 * Hands the library those triangles of a height field that a box may touch. The box is turned into
 * a range of grid squares, whose triangles are then sorted out by height. A long sweep is cut into
 * pieces, and each goes through the same search.
 */
#include "Engine/Physics/Simulation/HeightShape.h"

namespace Engine::Simulation
{
namespace
{
/// Metres by which a search is widened, so that what lies on a seam meets both sides.
constexpr float Slack = 1e-3f;
}

HeightShape::HeightShape(std::shared_ptr<const HeightField> field) : _field(std::move(field))
{
    m_shapeType = HeightShapeType;
}

// In short pieces: the box around a whole long way would hold most of the field.
void HeightShape::VisitAlong(btTriangleCallback& visitor, const Extent& start, const btVector3& motion) const
{
    const Vector3 size = FromBullet(start.Max - start.Min);
    // Only the way across the ground counts, as a vertical one stays over the same squares. With a
    // spacing of 1 and a smaller box, 10 m make 10 pieces; no motion still makes one.
    const float pieceLength = std::max({_field->Spacing().X, _field->Spacing().Z, size.X, size.Z});
    const int pieces = std::max(1, Math::CeilToInt(std::hypot(motion.x(), motion.z()) / pieceLength));
    const btVector3 step = motion / static_cast<float>(pieces);
    for (int piece = 0; piece < pieces; ++piece)
    {
        const btVector3 moved = step * static_cast<float>(piece);
        const Extent swept = Extent{start.Min + moved, start.Max + moved}.Swept(step);
        processAllTriangles(&visitor, swept.Min, swept.Max);
    }
}

void HeightShape::processAllTriangles(btTriangleCallback* visitor, const btVector3& min, const btVector3& max) const
{
    const int squares = _field->Resolution() - 1;
    const Vector3 spacing = _field->Spacing();
    // The limits keep the range on the field; for a box beside it, first exceeds last and the
    // loops do nothing. With a spacing of 2, a box from x = 4 also gets square 1.
    const int firstX = std::max(Math::FloorToInt((min.x() - Slack) / spacing.X), 0);
    const int firstZ = std::max(Math::FloorToInt((min.z() - Slack) / spacing.Z), 0);
    const int lastX = std::min(Math::FloorToInt((max.x() + Slack) / spacing.X), squares - 1);
    const int lastZ = std::min(Math::FloorToInt((max.z() + Slack) / spacing.Z), squares - 1);
    for (int z = firstZ; z <= lastZ; ++z)
        for (int x = firstX; x <= lastX; ++x)
        {
            const std::array<Vector3, 6> corners = _field->Triangles(x, z);
            for (int half = 0; half < 2; ++half)
            {
                const Vector3 a = corners[3 * half], b = corners[3 * half + 1], c = corners[3 * half + 2];
                if (std::min({a.Y, b.Y, c.Y}) > max.y() + Slack || std::max({a.Y, b.Y, c.Y}) < min.y() - Slack)
                    continue;
                btVector3 triangle[] = {ToBullet(a), ToBullet(b), ToBullet(c)};
                // The index is unique in the field: with 4 squares a side, x = 1, z = 2 and the
                // second half give 2 * 9 + 1 = 19.
                visitor->processTriangle(triangle, 0, 2 * (z * squares + x) + half);
            }
        }
}

void HeightShape::getAabb(const btTransform& placement, btVector3& min, btVector3& max) const
{
    btTransformAabb({0, 0, 0}, ToBullet(_field->Size()), Slack, placement, min, max);
}
}
