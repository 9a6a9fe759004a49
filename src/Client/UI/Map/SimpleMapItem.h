#pragma once

#include "Client/ClientInitializableComponent.h"
#include "Client/UI/Map/SimpleMapMarker.h"

namespace Engine
{
class Label;
}

namespace Game
{
class UILine;
class UIPolygon;

/// Draws a marker of a `SimpleMap` with those parts that its template has.
class SimpleMapItem final : public ClientInitializableComponent<SimpleMapMarker>
{
    GAME_COMPONENT(SimpleMapItem, SimpleMapMarker)

    /// `center` is the place of the world that lies in the middle of the parent.
    void Place(Vector3 center, float unitsPerMetre);

private:
    void Init() override;

    Ref<Label> _label;
    /// The key of the label's phrase, which takes the marker's number.
    std::string _phrase;
    Ref<UIPolygon> _area;
    /// Drawn around the area, if there is one.
    Ref<UILine> _line;
    Color _lineColor;
};
}
