#include "Client/City/Scenery/Lettering.h"

#include "Engine/Base/Format.h"
#include "Engine/Geometry/MeshBuilder.h"

namespace Game
{
DESCRIBE(Lettering, FIELD(Text), FIELD(Position), FIELD(Rotation), FIELD(Height), FIELD(Color));

namespace
{
/// A letter is drawn on a grid of this size, and the next one begins further on.
constexpr Vector2 Grid{4, 6};
constexpr float Advance = 6;
constexpr float HalfStroke = 0.5f;

constexpr std::string_view Characters = " ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789";
/// For each character its strokes, parted by blanks. A stroke is a row of points, each an x and a y of one digit.
constexpr std::array<std::string_view, Characters.size()> Strokes{
    "",
    "002640 1232",
    "00063645443303 3342413000",
    "4536160501103041",
    "00063645413000",
    "46060040 0333",
    "460600 0333",
    "45361605011030414323",
    "0006 4046 0343",
    "2026 1636 1030",
    "4641301001",
    "0006 460340",
    "060040",
    "0006224640",
    "00064046",
    "100105163645413010",
    "00063645443303",
    "100105163645413010 2240",
    "00063645443303 2340",
    "453616050413334241301001",
    "0646 2620",
    "060110304146",
    "062046",
    "0610243046",
    "0046 0640",
    "062346 2320",
    "06460040",
    "100105163645413010",
    "152620",
    "05163645440040",
    "05163645443323 334241301001",
    "30360242",
    "4606043443413000",
    "36160501103041423303",
    "064610",
    "13040516364544331302011030414233",
    "10304145361605041343",
};

void AddStroke(MeshBuilder& mesh, Vector3 from, Vector3 to)
{
    const Vector3 along = (to - from).Normalized() * HalfStroke, left{-along.Y, along.X, 0};
    // Reaching a little over its ends, a stroke closes the corner with the next.
    from -= along * 0.7f;
    to += along * 0.7f;
    mesh.AddQuad(from - left, from + left, to + left, to - left);
}
}

float Lettering::Width() const
{
    return (Advance * (static_cast<float>(Text.size()) - 1) + Grid.X) * Height / Grid.Y;
}

void Lettering::AddTo(MeshBuilder& mesh, const Matrix4& placement) const
{
    const float unit = Height / Grid.Y;
    mesh.At(placement * Matrix4::FromPose(Position, Rotation, Vector3::One * unit)).Colored(Color);
    Vector3 corner{-Width() / unit / 2, -Grid.Y / 2, 0};
    for (const char character : Text)
    {
        const size_t index = Characters.find(character);
        if (index == Characters.npos)
            throw std::invalid_argument(Format("expected capitals and digits, got \"{0}\"", Text));
        std::optional<Vector3> pen;
        for (std::string_view rest = Strokes[index]; !rest.empty(); rest.remove_prefix(2))
        {
            if (rest[0] == ' ')
            {
                pen.reset();
                rest.remove_prefix(1);
            }
            const Vector3 point =
                corner + Vector3{static_cast<float>(rest[0] - '0'), static_cast<float>(rest[1] - '0')};
            if (pen)
                AddStroke(mesh, *pen, point);
            pen = point;
        }
        corner.X += Advance;
    }
}
}
