#pragma once

#include "Client/Player/LobbyBikeSpawner.h"

namespace Game
{
class ActiveMissionObserver;
class BikeDeliveryMissionStartPoint;
class BikeDeliveryMissionsSystem;
class MarkerPointTracker;
struct ClientServices;

namespace WebContent
{
struct BikeDeliveryMissions;
}

struct BikeDeliveryMissionsSceneControllerParams
{
    const ClientServices* Client = nullptr;
    Ref<BikeDeliveryMissionsSystem> System;
    std::vector<Ref<BikeDeliveryMissionStartPoint>> Points;
    Ref<MarkerPointTracker> Tracker;
    Ref<Game::ActiveMissionObserver> ActiveMissionObserver;
    LobbyBikeSpawnerParams Showcase;
};

/// Shows the start of the bike delivery on offer, and makes the offer to a rider who stops there.
class BikeDeliveryMissionsSceneController final : public Initializable<BikeDeliveryMissionsSceneControllerParams>
{
    INITIALIZABLE(BikeDeliveryMissionsSceneController, BikeDeliveryMissionsSceneControllerParams)

    /// Decides anew which starts are shown; a ride hides all up to its end. None is before the first call, or a new
    /// offer.
    void RestartSystem();

    // The tutorial calls these.

    /// From the next restart on, the starts with that code are shown whatever is on offer. None ends that.
    void SetSinglePoint(std::optional<std::string> editorCode) { _singlePointCode = std::move(editorCode); }
    bool HasSinglePoint() const { return _singlePointCode.has_value(); }
    /// Restarts. While it is true, a change of the offer does not.
    void TutorialForceStateUpdate(bool isTutorialUsed);

private:
    void Init() override;
    /// None if the game data lacks it.
    const WebContent::BikeDeliveryMissions* Offered() const;
    bool IsStartable(const BikeDeliveryMissionStartPoint& point) const;
    Task<> OfferAgainUnlessPlayed();
    void OnStartInteraction(Ref<BikeDeliveryMissionStartPoint> point);

    std::optional<std::string> _singlePointCode;
    bool _isTutorialUsed = false;
    DisposableGroup _shown;
    DisposableSlot _afterRide;
};
}
