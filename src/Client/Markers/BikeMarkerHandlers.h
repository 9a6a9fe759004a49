#pragma once

#include "Client/Markers/MarkerHandlerBase.h"

namespace Game
{
class User;

struct BikesMarkerData
{
    RECORD(BikesMarkerData)

    std::vector<int> MarkedBikes;
};

/// A bike is new while the player could buy it and has not looked at it. Items are bike ids.
class BikesMarkerHandler final : public MarkerHandlerBase<BikesMarkerData, int>
{
public:
    using MarkerHandlerBase::DropNotification;
    using MarkerHandlerBase::HasNotification;

    /// `user` must outlive it.
    explicit BikesMarkerHandler(const User& user) : MarkerHandlerBase("Bikes"), _user(user) {}

private:
    Observable<> Causes() const override;
    bool HasNotification(const BikesMarkerData& model, const int& bikeId) const override;
    void DropNotification(BikesMarkerData& model, const int& bikeId) const override;

    const User& _user;
};

/// Spelled like its JSON.
struct BikesSlotsMarkerData
{
    struct Slot
    {
        RECORD(Slot)

        std::string code;
        std::vector<int> markedLevels;
    };

    struct Bike
    {
        RECORD(Bike)

        int id = 0;
        std::vector<Slot> markedSlots;
    };

    RECORD(BikesSlotsMarkerData)

    std::vector<Bike> markedBikes;
};

struct BikeSlotRequest
{
    int BikeId = 0;
    std::string BikeSlotCode;
};

/// A slot is new while the player could upgrade it and has not looked at it on its present level.
class BikesSlotsMarkerHandler final : public MarkerHandlerBase<BikesSlotsMarkerData, BikeSlotRequest>
{
public:
    using MarkerHandlerBase::DropNotification;
    using MarkerHandlerBase::HasNotification;

    /// `user` must outlive it.
    explicit BikesSlotsMarkerHandler(const User& user) : MarkerHandlerBase("Data"), _user(user) {}

private:
    Observable<> Causes() const override;
    bool HasNotification(const BikesSlotsMarkerData& model, const BikeSlotRequest& request) const override;
    void DropNotification(BikesSlotsMarkerData& model, const BikeSlotRequest& request) const override;
    bool IsSlotMarked(const BikesSlotsMarkerData& model, const BikeSlotRequest& request) const;
    bool IsSlotUpgradable(const BikeSlotRequest& request) const;
    int LevelOf(const BikeSlotRequest& request) const;

    const User& _user;
};
}
