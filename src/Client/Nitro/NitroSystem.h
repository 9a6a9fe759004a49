#pragma once

#include "Engine/Reactive/Observable.h"
#include "Runtime/Game.h"

namespace Game
{
class NitroRuntimeController;
class NitroRuntimeModel;
class User;

/// Nitro as the rest of the game uses it: it is started and stopped here, and the tank is filled from the player's
/// state and stored there again.
class NitroSystem final : public Object
{
public:
    /// A bike that is only lent brings its own tank, which is never stored.
    NitroSystem(NitroRuntimeModel& model, Ref<NitroRuntimeController> controller, Ref<User> user);

    void StartNitro() const;
    void StopNitro() const;

    /// Takes the stored tank of the equipped bike.
    void LoadNitro();
    /// Stores the fuel, if that has changed since it was loaded or stored. Nobody waits for the answer.
    void SaveNitro();
    /// Stores the fuel when the player enters a garage, and loads it when they leave.
    [[nodiscard]] Disposable FollowGarage(const Observable<bool>& isGarageOpen);

    void Dispose() { _disposables.Clear(); }

private:
    NitroRuntimeModel& _model;
    Ref<NitroRuntimeController> _controller;
    Ref<User> _user;
    /// None while the tank is not the player's own.
    std::optional<int> _storedFuel;
    DisposableGroup _disposables;
};
}
