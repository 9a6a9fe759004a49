/*
 * Registers with the engine the references that a mark's template fills in, and holds no behaviour
 * itself; `MapMarkBase` works with them when a state of the mark changes.
 */
#include "Client/UI/Map/MapMarkLooks.h"

#include "Engine/Canvas/Button.h"
#include "Engine/Canvas/Label.h"

namespace Game
{
DESCRIBE_TYPE(MapMarkLooks, Component, FIELD(DirectionTransform), FIELD(CounterLabel), FIELD(Button),
              FIELD(BoundedTransforms), FIELD(TweensAnchor), FIELD(SurfaceLooks), FIELD(ZoomLevelsMap),
              FIELD(PulseTween), FIELD(InBoundTween), FIELD(OutBoundTween), FIELD(SelectedTween),
              FIELD(UnselectedTween), FIELD(VisibleCounterTween), FIELD(NotVisibleCounterTween),
              FIELD(TransparentTween), FIELD(NotTransparentTween), FIELD(HideTween));
}
