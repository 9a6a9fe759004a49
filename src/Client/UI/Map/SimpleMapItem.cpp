/*
 * Draws one marker from its params. `Init` sets what no scale affects, the text and the line's
 * colour, while `Place` works out position and shape anew and so can be called again at each
 * change of size.
 */
#include "Client/UI/Map/SimpleMapItem.h"

#include "Client/UI/Localization/TextLabelExtensions.h"
#include "Client/UI/Widgets/UILine.h"
#include "Client/UI/Widgets/UIPolygon.h"
#include "Engine/Canvas/Label.h"

namespace Game
{
DESCRIBE_TYPE(SimpleMapItem, Component, FIELD(_label), FIELD(_phrase), FIELD(_area), FIELD(_line), FIELD(_lineColor));

void SimpleMapItem::Init()
{
    if (_label)
        TextLabelExtensions::Localize(_label, Client().Content, _phrase, {InputParams().Number}).AddTo(Disposables());
    if (_line)
        _line->SetColor(InputParams().Color.value_or(_lineColor));
}

void SimpleMapItem::Place(Vector3 center, float unitsPerMetre)
{
    const SimpleMapMarker& marker = InputParams();
    UiRect::Of(*this).SetAnchoredPosition((marker.Position - center).XZ() * unitsPerMetre);

    // Relative to the marker's position, as the item itself is already moved there.
    std::vector<Vector2> points;
    for (const Vector3 point : marker.Points)
        points.push_back((point - marker.Position).XZ() * unitsPerMetre);
    if (_area)
        _area->SetPositions(points, marker.Triangles);
    // The outline is closed only after the area has its points, whose indices the triangles use. A
    // route without an area stays open.
    if (_area && !points.empty())
        points.push_back(points.front());
    if (_line)
        _line->SetPositions(points);
}
}
