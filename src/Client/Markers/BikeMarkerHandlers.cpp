/*
 * Decides which bikes and bike slots carry a "new" marker. Both handlers combine what the player
 * can buy or upgrade now with a stored list of what was already looked at, and name bike and money
 * updates as causes for asking again. The base class owns the model and passes it in, so the
 * methods here keep no state of their own.
 */
#include "Client/Markers/BikeMarkerHandlers.h"

#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/Parts/UserMoney.h"
#include "Shared/User/User.h"

#include <algorithm>

namespace Game
{
DESCRIBE(BikesMarkerData, FIELD(MarkedBikes));
DESCRIBE(BikesSlotsMarkerData::Slot, FIELD(code), FIELD(markedLevels));
DESCRIBE(BikesSlotsMarkerData::Bike, FIELD(id), FIELD(markedSlots));
DESCRIBE(BikesSlotsMarkerData, FIELD(markedBikes));

namespace
{
using MarkedBike = BikesSlotsMarkerData::Bike;
using MarkedSlot = BikesSlotsMarkerData::Slot;

Observable<> BikesOrMoneyUpdated(const User& user)
{
    return user.Bikes().Updated().Merge(user.Money().Updated());
}

/// Lists it once, and last.
void Mark(std::vector<int>& marked, int number)
{
    std::erase(marked, number);
    marked.push_back(number);
}

// Key is deduced from both arguments, so the key's type must match the member's exactly. The
// reference is good until the vector next grows.
template <class Entry, class Key>
Entry& FindOrAppend(std::vector<Entry>& entries, const Key& key, Key Entry::* keyOf)
{
    const auto found = std::ranges::find(entries, key, keyOf);
    return found != entries.end() ? *found : entries.emplace_back(Entry{key, {}});
}
}

Observable<> BikesMarkerHandler::Causes() const
{
    return BikesOrMoneyUpdated(_user);
}

bool BikesMarkerHandler::HasNotification(const BikesMarkerData& model, const int& bikeId) const
{
    const UserBikes& bikes = _user.Bikes();
    const bool isMarked = std::ranges::count(model.MarkedBikes, bikeId) > 0;
    return !bikes.IsBikeAlreadyBought(bikeId) && bikes.CanBuyBike(bikeId) && !isMarked;
}

void BikesMarkerHandler::DropNotification(BikesMarkerData& model, const int& bikeId) const
{
    // A bike that cannot be bought yet is not marked as seen, so its marker can still appear once
    // the player is able to buy it.
    if (_user.Bikes().CanBuyBike(bikeId))
        Mark(model.MarkedBikes, bikeId);
}

Observable<> BikesSlotsMarkerHandler::Causes() const
{
    return BikesOrMoneyUpdated(_user);
}

bool BikesSlotsMarkerHandler::HasNotification(const BikesSlotsMarkerData& model, const BikeSlotRequest& request) const
{
    return IsSlotUpgradable(request) && !IsSlotMarked(model, request);
}

void BikesSlotsMarkerHandler::DropNotification(BikesSlotsMarkerData& model, const BikeSlotRequest& request) const
{
    // Leaving here also keeps empty bike and slot entries out of the stored model.
    if (!IsSlotUpgradable(request))
        return;
    MarkedBike& bike = FindOrAppend(model.markedBikes, request.BikeId, &MarkedBike::id);
    // The level is what gets marked: a slot seen at level 2 lists 2, and after an upgrade to 3 it
    // can be new again, since 3 is not listed.
    Mark(FindOrAppend(bike.markedSlots, request.BikeSlotCode, &MarkedSlot::code).markedLevels, LevelOf(request));
}

bool BikesSlotsMarkerHandler::IsSlotMarked(const BikesSlotsMarkerData& model, const BikeSlotRequest& request) const
{
    const auto bike = std::ranges::find(model.markedBikes, request.BikeId, &MarkedBike::id);
    if (bike == model.markedBikes.end())
        return false;
    const auto slot = std::ranges::find(bike->markedSlots, request.BikeSlotCode, &MarkedSlot::code);
    return slot != bike->markedSlots.end() && std::ranges::count(slot->markedLevels, LevelOf(request)) > 0;
}

bool BikesSlotsMarkerHandler::IsSlotUpgradable(const BikeSlotRequest& request) const
{
    return _user.Bikes().CanUpgradeBikeSlot(request.BikeId, request.BikeSlotCode);
}

int BikesSlotsMarkerHandler::LevelOf(const BikeSlotRequest& request) const
{
    return _user.Bikes().GetBikeSlotLevelNumber(request.BikeId, request.BikeSlotCode);
}
}
