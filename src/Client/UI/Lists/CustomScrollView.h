#pragma once

#include "Engine/Canvas/ScrollView.h"
#include "Runtime/Game.h"

namespace Game
{
/// Goes to an end when the next frame is over, so that what is added until then counts.
class CustomScrollView final : public ScrollView
{
    OBJECT_TYPE(CustomScrollView)

    void ScrollToTop() { ScrollSoonTo(1); }
    void ScrollToBottom() { ScrollSoonTo(0); }

private:
    void ScrollSoonTo(float fraction);
    void OnDestroyed() override { _wait.Clear(); }

    DisposableSlot _wait;
};
}
