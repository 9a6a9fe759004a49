#pragma once

#include "Client/Missions/Offer/MissionOffer.h"
#include "Engine/Reactive/Observable.h"

namespace Game
{
class IWindowManager;
class TutorialGate;

/// Subscribing shows the offer, and ending the subscription withdraws it. Delivers the player's answer once, as soon as
/// the tutorial lets time run.
Observable<bool> OfferMission(Ref<IWindowManager> windows, Ref<TutorialGate> tutorial, MissionOffer offer);

/// Whether the window of any offer is up.
bool IsMissionOnOffer(const IWindowManager& windows);
}
