#pragma once

#include "Client/City/Scenery/Finish.h"
#include "Engine/Base/Bounds.h"
#include "Engine/Base/Quaternion.h"
#include "Engine/Base/RecordDesc.h"
#include "Engine/Base/Vector2.h"

namespace Engine
{
class MeshBuilder;
}

namespace Game
{
class ShopGoods;

enum class Nearness
{
    Far,
    Middle,
    Near,
};

/// Windows are painted by shaders/Scenery, which knows them by these numbers, so they cost no triangles.
enum class WindowKind
{
    None,
    Sash,      ///< upright, with a cross
    Shuttered, ///< like `Sash`, between shutters
    Factory,   ///< wide, with many small panes
    Wide,      ///< one large sliding window in each bay
    Ribbon,    ///< a band around each storey
    Curtain,   ///< all glass
};
DESCRIBE_ENUM(WindowKind, None, Sash, Shuttered, Factory, Wide, Ribbon, Curtain)

enum class RoofKind
{
    Flat,
    Pitched,
    Hipped, ///< a spire on a square wing
    Mansard,
    Barrel,
    Saw,
};
DESCRIBE_ENUM(RoofKind, Flat, Pitched, Hipped, Mansard, Barrel, Saw)

/// Which way a roof's ridge runs, and what the street sees of its end.
enum class GableKind
{
    None, ///< the ridge runs along the street
    Plain,
    Stepped,
    Bell,
};
DESCRIBE_ENUM(GableKind, None, Plain, Stepped, Bell)

/// The lowest storey on the street's side.
enum class FrontKind
{
    Wall, ///< like the storeys above
    Door,
    Shop,
    Awning, ///< a shop under a striped awning
    Arcade,
    Gates, ///< roller doors
    Lobby, ///< glass under a canopy
};
DESCRIBE_ENUM(FrontKind, Wall, Door, Shop, Awning, Arcade, Gates, Lobby)

/// What the upper storeys have on the street's side.
enum class Ornament
{
    Sills,
    FlowerBoxes,
    Timbers,
    Pilasters,
    Railings,  ///< small iron balconies
    Balconies, ///< across the whole front
};
DESCRIBE_ENUM(Ornament, Sills, FlowerBoxes, Timbers, Pilasters, Railings, Balconies)

/// A part of a building with four walls and a roof; its front faces -z. Lengths are metres.
struct Wing
{
    RECORD(Wing)

    /// Throws `std::invalid_argument` for a wing without a size.
    void AddTo(MeshBuilder& mesh, Nearness nearness) const;
    /// Up to the eaves.
    float Height() const { return static_cast<float>(Storeys) * StoreyHeight; }
    Color WallFinish() const;

    /// The middle of its floor. One at height 0 has a cellar, so that it can stand on a slope.
    Vector3 Position;
    Quaternion Rotation;
    /// Along the street, and away from it.
    Vector2 Size{8, 10};
    int Storeys = 2;
    float StoreyHeight = 3.1f;

    Pattern Walls = Pattern::Smooth;
    /// Without one the walls take the visual's tint.
    std::optional<Color> WallColor;
    Color TrimColor = Color::FromBytes(246, 241, 230);
    WindowKind Windows = WindowKind::Sash;
    /// About how far windows are apart.
    float Bay = 2.4f;
    std::vector<Ornament> Ornaments;

    FrontKind Front = FrontKind::Wall;
    /// Lie in the windows of a shop; may be none.
    Ref<const ShopGoods> Goods;
    /// Written over a shop or a lobby; else under the eaves.
    std::string Sign;

    RoofKind Roof = RoofKind::Flat;
    GableKind Gable = GableKind::None;
    /// The height of the wall around a flat roof.
    float RoofHeight = 0.6f;
    /// Includes the finish.
    Color RoofColor = Finished(Color::FromBytes(184, 87, 60), Coat::Plain, Pattern::Tiles);
    int Dormers = 0;
    /// On a flat roof they are the casings of machines.
    int Chimneys = 0;
};
}
