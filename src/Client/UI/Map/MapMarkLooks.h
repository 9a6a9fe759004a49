#pragma once

#include "Client/UI/Map/MapMarkRecords.h"
#include "Client/UI/TweenKit/StateLooks.h"

namespace Engine
{
class Button;
class Label;
class Transform;
}

namespace Game
{
/// The parts and looks that marks of all kinds have; any may be left out. It is a component of its own so that one
/// template, "templates/map/Mark", can name them for all.
class MapMarkLooks final : public Component
{
    OBJECT_TYPE(MapMarkLooks)

    /// The arrow points up, and stands below one of the upright parts.
    Ref<Transform> DirectionTransform;
    Ref<Label> CounterLabel;
    Ref<Engine::Button> Button;
    /// Kept upright when the map turns.
    std::vector<Ref<Transform>> BoundedTransforms;
    /// Enlarged while the tutorial asks for large icons.
    Ref<Transform> TweensAnchor;
    StateLooks<MapType> SurfaceLooks;
    StateLooks<ZoomLevels> ZoomLevelsMap;
    /// Runs for as long as the mark stands over the city.
    Ref<TweenAnimation> PulseTween;
    Ref<TweenAnimation> InBoundTween;
    Ref<TweenAnimation> OutBoundTween;
    Ref<TweenAnimation> SelectedTween;
    Ref<TweenAnimation> UnselectedTween;
    Ref<TweenAnimation> VisibleCounterTween;
    Ref<TweenAnimation> NotVisibleCounterTween;
    Ref<TweenAnimation> TransparentTween;
    Ref<TweenAnimation> NotTransparentTween;
    Ref<TweenAnimation> HideTween;
};
}
