#include "Client/City/Scenery/ShopGoods.h"

#include "Engine/Geometry/MeshBuilder.h"

namespace Game
{
namespace
{
/// A piece of goods is drawn on a grid of this many steps a side.
constexpr float Grid = 9;
/// Metres between two of them, and from one of its parts to the next that lies on it.
constexpr float Gap = 0.12f;
constexpr float Layer = 0.01f;

struct Ware
{
    /// Metres that the grid is about high.
    float Height;
    /// Convex parts, set apart by blanks: a letter for the colour, and clockwise the corners, each an x and a y of one
    /// digit. The colour `*` is another one each time.
    std::string_view Parts;
};

/// In the order of `GoodsKind`.
constexpr std::array Wares{
    Ware{0.9f, "b40445450 *03059593 w05069695 g36384846 y66687876"},
    Ware{0.8f, "b000325759390 c22344432 c52647462"},
    Ware{0.9f, "r00082820 u20293930 y30375750 g50597970 *70779790 w02032322 w53547473"},
    Ware{0.8f, "*101526465550 k26284846 w12145452 g60659590 w65669695 w71748481 w62639392"},
    Ware{1.5f, "*00153540 *15183835 k182938 w55589895 u50557560 u80759590"},
    Ware{1, "w00029290 o143656745232 o749692 k24253534"},
    Ware{0.9f, "o30236350 g432545 g434565 p07294725 y47698765 w17283726 r57687766"},
    Ware{0.8f, "r1215263532 o4245566562 g7275869592 b00039390"},
    Ware{0.8f, "b402565 *151739597775 w27384736"},
    Ware{0.8f, "b0305385885835030 y1315375775735131 r24354433 r53546463 r36475645"},
    Ware{0.7f, "w11056551 b05165665 w52648472 *00019190"},
    Ware{0.8f, "r0305385885835030 w03052523 w63658583 s2325365665635232"},
    Ware{1.6f, "*10030629464330 w04054544 y60535679969380 r54559594"},
};

Color PaintOf(char letter, int count)
{
    constexpr std::array Varied{Color::FromBytes(214, 68, 72), Color::FromBytes(60, 128, 190),
                                Color::FromBytes(240, 190, 70), Color::FromBytes(90, 160, 110),
                                Color::FromBytes(226, 130, 170)};
    switch (letter)
    {
    case 'b': return Color::FromBytes(172, 112, 62);
    case 'c': return Color::FromBytes(238, 204, 146);
    case 'g': return Color::FromBytes(84, 146, 72);
    case 'k': return Color::FromBytes(48, 56, 68);
    case 'o': return Color::FromBytes(232, 134, 56);
    case 'p': return Color::FromBytes(238, 140, 190);
    case 'r': return Color::FromBytes(208, 62, 58);
    case 's': return Color::FromBytes(116, 146, 170);
    case 'u': return Color::FromBytes(56, 96, 160);
    case 'w': return Color::FromBytes(246, 242, 232);
    case 'y': return Color::FromBytes(246, 200, 76);
    default: return Varied[count % Varied.size()];
    }
}

/// `foot` is the lower left corner of the grid.
void AddPart(std::string_view corners, Vector3 foot, float unit, MeshBuilder& mesh)
{
    const int first = mesh.VertexCount();
    for (; !corners.empty(); corners.remove_prefix(2))
    {
        const Vector3 step{static_cast<float>(corners[0] - '0'), static_cast<float>(corners[1] - '0')};
        mesh.AddVertex(foot + step * unit, Vector3::Back);
    }
    for (int next = first + 2; next < mesh.VertexCount(); ++next)
        mesh.AddTriangle(first, next - 1, next);
}
}

void AddGoods(GoodsKind goods, Rect window, float z, int count, MeshBuilder& mesh)
{
    const Ware& ware = Wares.at(static_cast<size_t>(goods));
    // A row of them fills the window.
    const int fitting = std::max(1, Math::RoundToInt((window.Width + Gap) / (ware.Height + Gap)));
    const float pitch = (window.Width + Gap) / static_cast<float>(fitting);
    const float unit = std::min(pitch - Gap, window.Height) / Grid;
    for (int i = 0; i < fitting; ++i)
    {
        const float middle = window.Center().X + (static_cast<float>(i) - static_cast<float>(fitting - 1) / 2) * pitch;
        Vector3 foot{middle - unit * Grid / 2, window.Y, z};
        for (std::string_view rest = ware.Parts; !rest.empty(); foot.Z -= Layer)
        {
            const std::string_view part = rest.substr(0, rest.find(' '));
            rest.remove_prefix(std::min(part.size() + 1, rest.size()));
            mesh.Colored(PaintOf(part[0], count * fitting + i));
            AddPart(part.substr(1), foot, unit, mesh);
        }
    }
}
}
