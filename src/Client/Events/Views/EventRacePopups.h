#pragma once

#include "Client/Events/Views/EventResultList.h"
#include "Client/UI/Windows/TypedWindow.h"

namespace Game
{
struct EventRaceResultPopupParams
{
    std::vector<EventResultRow> Items;
};

/// The riders who are through, with their times and prizes.
class EventRaceResultPopup final : public TypedWindow<EventRaceResultPopup, EventRaceResultPopupParams>
{
    OBJECT_TYPE(EventRaceResultPopup)

    WindowTypes WindowType() const override { return WindowTypes::CommonWindow; }
    bool IsFullScreen() const override { return false; }

private:
    void Init() override;

    RaceEventCompletePlayersInfoScroller _scroller;
    Ref<Button> _okButton;
};

/// The race was over before the player was through.
class EventRaceCompletedPopup final : public TypedWindow<EventRaceCompletedPopup>
{
    OBJECT_TYPE(EventRaceCompletedPopup)

    WindowTypes WindowType() const override { return WindowTypes::CommonWindow; }
    bool IsFullScreen() const override { return false; }

private:
    void Init() override;

    Ref<Button> _okButton;
};
}
