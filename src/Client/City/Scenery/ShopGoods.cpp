/*
 * Paints a row of equal pieces across a shop window, each a stack of flat convex polygons scaled
 * from a grid of nine steps. The window's width decides how many pieces there are, and its height
 * may shrink them.
 */
#include "Client/City/Scenery/ShopGoods.h"

#include "Engine/Geometry/MeshBuilder.h"

namespace Game
{
DESCRIBE(ShopGoods::Part, FIELD(Color), FIELD(Corners));
DESCRIBE_TYPE(ShopGoods, Asset, FIELD(Height), FIELD(Parts));

namespace
{
constexpr float Grid = 9;
/// Metres between two pieces, and from one part to the next that lies on it.
constexpr float Gap = 0.12f;
constexpr float Layer = 0.01f;

constexpr std::array VariedColors{Color::FromBytes(214, 68, 72), Color::FromBytes(60, 128, 190),
                                  Color::FromBytes(240, 190, 70), Color::FromBytes(90, 160, 110),
                                  Color::FromBytes(226, 130, 170)};
}

void ShopGoods::AddTo(MeshBuilder& mesh, Rect window, float z, int count) const
{
    // A row of them fills the window.
    const int fitting = std::max(1, Math::RoundToInt((window.Width + Gap) / (Height + Gap)));
    // Counting one gap more than there are makes the division even. A width of 3 and a height of 1
    // give 3.12 / 1.12, rounded to 3 pieces, 1.04 apart.
    const float pitch = (window.Width + Gap) / static_cast<float>(fitting);
    const float unit = std::min(pitch - Gap, window.Height) / Grid;
    for (int i = 0; i < fitting; ++i)
    {
        const float middle = window.Center().X + (static_cast<float>(i) - static_cast<float>(fitting - 1) / 2) * pitch;
        Vector3 foot{middle - unit * Grid / 2, window.Y, z};
        for (const Part& part : Parts)
        {
            // The index runs on from window to window: with 3 pieces, window 0 takes colours 0, 1,
            // 2 and window 1 takes 3, 4, 0.
            mesh.Colored(part.Color.value_or(VariedColors[(count * fitting + i) % VariedColors.size()]));
            const int first = mesh.VertexCount();
            for (const Vector2 corner : part.Corners)
                mesh.AddVertex(foot + Vector3{corner.X, corner.Y} * unit, Vector3::Back);
            // A fan around the first corner, which is why parts must be convex.
            for (int next = first + 2; next < mesh.VertexCount(); ++next)
                mesh.AddTriangle(first, next - 1, next);
            // Towards the viewer, so that the next part does not flicker against this one.
            foot.Z -= Layer;
        }
    }
}
}
