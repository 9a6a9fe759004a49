#pragma once

#include "Client/Tutorial/Gate/TutorialTarget.h"
#include "Client/UI/Windows/TypedWindow.h"

namespace Game
{
class UIVfxEffect;

struct PurchasedBikeWindowParams
{
    int BikeId = 0;
};

/// Names the bike that was just bought, while the room celebrates behind it.
class PurchasedBikeWindow final : public TypedWindow<PurchasedBikeWindow, PurchasedBikeWindowParams>
{
    OBJECT_TYPE(PurchasedBikeWindow)

    WindowTypes WindowType() const override { return WindowTypes::GarageWindow; }

    TutorialTarget TutorialConfirmButton() const { return _confirmButton; }

private:
    void Init() override;

    Ref<Label> _nameBikeLabel;
    /// It is the window's close button.
    Ref<Button> _confirmButton;
    Ref<UIVfxEffect> _rewardEffect;
};
}
