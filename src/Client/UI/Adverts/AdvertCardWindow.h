#pragma once

#include "Client/UI/Windows/TypedWindow.h"

namespace Engine
{
class Slider;
}

namespace Game
{
/// What a desktop shows in place of a video advert: a card that says what it is, and closes itself.
class AdvertCardWindow final : public TypedWindow<AdvertCardWindow>
{
    OBJECT_TYPE(AdvertCardWindow)

    static constexpr float Seconds = 5;

    WindowTypes WindowType() const override { return WindowTypes::CommonWindow; }
    WindowLayer Layer() const override { return WindowLayer::GameplayOverlay; }
    bool IsCloseByHardwareButtonAllowed() const override { return false; }

    /// Whether this showing has lasted its full time.
    bool IsWatched() const { return _isWatched; }

private:
    void Init() override;
    Task<> CountDown();

    Ref<Slider> _bar;
    Ref<Label> _secondsLeft;
    bool _isWatched = false;
};
}
