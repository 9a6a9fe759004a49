#pragma once

// The "new" badges of the garage. All three show whether there is an upgrade that the player has not looked at.

#include "Client/ClientInitializableComponent.h"

namespace Game
{
class TweenAnimation;

class MarkerView : public InitializableComponentBase
{
    RECORD(MarkerView)

protected:
    /// Refreshes now and at every change, until the use ends.
    void FollowMarkers();
    /// Refreshes at every change from when the tutorial has come far enough.
    void FollowMarkersAfterTutorial();

    virtual bool HasNotification() const = 0;

private:
    Ref<TweenAnimation> _visibleTween;
    Ref<TweenAnimation> _notVisibleTween;
};

struct BikeSlotMarkerViewParams
{
    int BikeId = 0;
    std::string SlotCode;
};

/// The badge on one slot of a bike.
class BikeSlotMarkerView final : public WithParams<MarkerView, BikeSlotMarkerViewParams>
{
    GAME_COMPONENT(BikeSlotMarkerView, BikeSlotMarkerViewParams)

    /// The player has looked at the slot.
    void DropMarker() const;

private:
    void Init() override { FollowMarkers(); }
    bool HasNotification() const override;
};

struct BikeMarkerViewParams
{
    int BikeId = 0;
};

/// The badge for any slot of one bike.
class BikeMarkerView final : public WithParams<MarkerView, BikeMarkerViewParams>
{
    GAME_COMPONENT(BikeMarkerView, BikeMarkerViewParams)

private:
    void Init() override { FollowMarkersAfterTutorial(); }
    bool HasNotification() const override;
};

/// The badge for any slot of any bike.
class GarageMainMarkerView final : public WithParams<MarkerView, Unit>
{
    GAME_COMPONENT(GarageMainMarkerView, Unit)

private:
    void Init() override { FollowMarkersAfterTutorial(); }
    bool HasNotification() const override;
};
}
