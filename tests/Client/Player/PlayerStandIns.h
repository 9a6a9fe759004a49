/*
 * These stand in for the cargo display and the stunt clip source, and record what a player asks of
 * them so that tests can compare the lists.
 */
#pragma once

#include "Client/Player/Bike/ICargoSystem.h"
#include "Client/Player/IStuntClipSource.h"

namespace Testing
{
struct CargoOnShow final : Engine::Object, Game::ICargoSystem
{
    using Package = Game::DeliveryMissionPackageTypes;

    const Engine::ReadOnlyProperty<Package>& ActivePackageType() const override { return Own; }
    Engine::Disposable ShowCargo(Package type, Engine::Transform&) override
    {
        Shown.push_back(type);
        /* Disposal removes by value, so one disposal clears all entries of that type. */
        return Engine::Disposable::FromAction([this, type] { std::erase(Shown, type); });
    }

    Engine::ReactiveProperty<Package> Own;
    std::vector<Package> Shown;
};

struct StuntsAskedFor final : Engine::Object, Game::IStuntClipSource
{
    std::optional<Game::StuntClips> GetStuntClips(const Game::EquippedStunts&, int bikeId) override
    {
        BikeIds.push_back(bikeId);
        /* An empty set of clips, not nullopt, tells the caller that clips were found. */
        return Game::StuntClips();
    }

    std::vector<int> BikeIds;
};
}
