#pragma once

#include "Client/Looks/CustomizationItem.h"
#include "Client/UI/Windows/TypedWindow.h"

namespace Game
{
class LookCard;
class PreviewController;
class RawInputSource;

struct BikeLookPreviewWindowParams
{
    CustomizationItem Item;
    Ref<Game::PreviewController> PreviewController;
};

/// Shows a colour, a flag or a nitro look on a bike that can be turned, in the city or in the garage.
class BikeLookPreviewWindow final : public TypedWindow<BikeLookPreviewWindow, BikeLookPreviewWindowParams>
{
    OBJECT_TYPE(BikeLookPreviewWindow)

    WindowTypes WindowType() const override { return WindowTypes::CommonWindow; }

private:
    void Init() override;

    Ref<RawInputSource> _rawInputSource;
    Ref<LookCard> _card;
};
}
