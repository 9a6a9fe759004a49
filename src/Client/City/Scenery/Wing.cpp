/*
 * Checks a wing's measures, then adds its walls and its roof to the same mesh at the same
 * nearness. The check guards the divisions by size and bay that follow from them.
 */
#include "Client/City/Scenery/Wing.h"

#include "Client/City/Scenery/ShopGoods.h"
#include "Client/City/Scenery/WingRoof.h"
#include "Client/City/Scenery/WingWall.h"
#include "Engine/Base/Format.h"

#include <stdexcept>

namespace Game
{
DESCRIBE(Wing, FIELD(Position), FIELD(Rotation), FIELD(Size), FIELD(Storeys), FIELD(StoreyHeight), FIELD(Walls),
         FIELD(WallColor), FIELD(TrimColor), FIELD(Windows), FIELD(Bay), FIELD(Ornaments), FIELD(Front), FIELD(Goods),
         FIELD(Sign), FIELD(Roof), FIELD(Gable), FIELD(RoofHeight), FIELD(RoofColor), FIELD(Dormers), FIELD(Chimneys));

void Wing::AddTo(MeshBuilder& mesh, Nearness nearness) const
{
    // Written as a negated conjunction so that NaN, which fails every comparison, is rejected too.
    if (!(Size.X > 0 && Size.Y > 0 && Storeys > 0 && StoreyHeight > 0 && Bay > 0))
        throw std::invalid_argument(
            Format("expected a wing with a size, got {0} by {1} m and {2} storeys of {3} m in bays of {4} m", Size.X,
                   Size.Y, Storeys, StoreyHeight, Bay));
    AddWalls(*this, nearness, mesh);
    AddRoof(*this, nearness, mesh);
}

Color Wing::WallFinish() const
{
    // Without a colour of its own, white under `Coat::Paint` leaves the hue to the visual's tint.
    return Finished(WallColor.value_or(Color::White), WallColor ? Coat::Plain : Coat::Paint, Walls);
}
}
