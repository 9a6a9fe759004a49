/*
 * Explains the map's signs from a single list in the settings. The view takes a pooled row for
 * each entry, and the row hands its element to a sign. The sign searches the same list for its
 * look, so it can also be used alone, given nothing but an element.
 */
#include "Client/UI/MapWindow/MapLegendView.h"

#include "Client/UI/Localization/TextLabelExtensions.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Canvas/Button.h"
#include "Engine/Canvas/Image.h"
#include "Engine/Scene/Catalogue.h"
#include "Runtime/TemplatePool.h"

namespace Game
{
DESCRIBE_TYPE(MapLegendSign, Component, FIELD(_background), FIELD(_icon), FIELD(_symbol));
DESCRIBE_TYPE(MapLegendListItem, Component, FIELD(_sign), FIELD(_label));
DESCRIBE_TYPE(MapLegendView, Component, FIELD(_mapLegendListItem), FIELD(_iconsContainer), FIELD(_closeButton),
              FIELD(_showTween), FIELD(_hideTween));

namespace
{
const std::vector<MapLegendData>& Legend()
{
    return Catalogue::Get<MapLegendSettings>("settings/MapLegendSettings")->Data;
}

void Show(Image& image, const Ref<Sprite>& sprite, Color color)
{
    image.SetEnabled(static_cast<bool>(sprite));
    image.SetSprite(sprite);
    image.SetColor(color);
}
}

void MapLegendSign::Init()
{
    const auto data = std::ranges::find(Legend(), InputParams(), &MapLegendData::Element);
    // Set in both directions, so that a sign hidden for an element without an entry appears again
    // when it is initialised with a known one.
    GetSceneObject().SetActive(data != Legend().end());
    if (data == Legend().end())
        return;
    Show(*_background, data->BackgroundSprite, data->BackgroundColor);
    Show(*_icon, data->IconSprite, data->IconColor);
    _symbol->SetText(data->SymbolOnIcon);
}

void MapLegendListItem::Init()
{
    _sign->Init(InputParams().Element).AddTo(Disposables());
    TextLabelExtensions::Localize(_label, Client().Content, InputParams().LocalizationKey).AddTo(Disposables());
}

void MapLegendView::Init()
{
    for (const MapLegendData& data : Legend())
        Client().TemplatePool->Get(_mapLegendListItem, data, _iconsContainer.Get()).AddTo(Disposables());
    RestartSafe(_showTween);
    // Tied to disposal and not to the button, so the hiding animation also runs when the owner
    // ends the view.
    AtDispose([this] { RestartSafe(_hideTween); });
    _closeButton->Clicked()
        .Subscribe([this] {
            // Subscribers are told first, while the view is still initialised; the disposal after
            // it ends this subscription too.
            _closeObserver.Execute();
            Dispose();
        })
        .AddTo(Disposables());
}
}
