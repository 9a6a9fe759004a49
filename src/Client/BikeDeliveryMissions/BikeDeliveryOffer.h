#pragma once

#include "Engine/Reactive/Observable.h"

#include <string>

namespace Game
{
class User;

/// Whether one can be taken: not until the server has answered to the end of the last, which may be an earlier game's.
bool IsBikeDeliveryOffered(const User& user);
/// Fires whenever that, or which one is offered, may have changed.
Engine::Observable<> BikeDeliveryOfferChanged(const User& user);
/// As `RewardClaim` knows the end of a ride until the server has answered. A failure is reported too, and pays nothing.
std::string EndOfBikeDelivery(bool isVictory);
}
