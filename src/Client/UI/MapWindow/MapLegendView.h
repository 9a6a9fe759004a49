#pragma once

#include "Client/ClientInitializableComponent.h"
#include "Client/UI/Map/MapLegendSettings.h"
#include "Engine/Reactive/ReactiveCommand.h"

namespace Engine
{
class Button;
class Image;
class Label;
}

namespace Game
{
class TweenAnimation;

/// A sign of the map, wherever it is explained.
class MapLegendSign final : public ClientInitializableComponent<MapLegendElements>
{
    GAME_COMPONENT(MapLegendSign, MapLegendElements)

private:
    void Init() override;

    Ref<Image> _background;
    Ref<Image> _icon;
    Ref<Label> _symbol;
};

class MapLegendListItem final : public ClientInitializableComponent<MapLegendData>
{
    GAME_COMPONENT(MapLegendListItem, MapLegendData)

private:
    void Init() override;

    Ref<MapLegendSign> _sign;
    Ref<Label> _label;
};

/// What the signs on the map mean. It is shown while it is initialised.
class MapLegendView final : public ClientInitializableComponent<>
{
    GAME_COMPONENT(MapLegendView, Unit)

    Observable<> CloseObserver() const { return _closeObserver; }

private:
    void Init() override;

    Ref<MapLegendListItem> _mapLegendListItem;
    Ref<SceneObject> _iconsContainer;
    Ref<Button> _closeButton;
    Ref<TweenAnimation> _showTween;
    Ref<TweenAnimation> _hideTween;

    ReactiveCommand<> _closeObserver;
};
}
