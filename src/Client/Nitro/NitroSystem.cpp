/*
 * Moves fuel between the user's stored nitro and the running model whenever the bike, the emulated
 * nitro or the garage changes. _storedFuel remembers the amount last read or saved, and is empty
 * while there is nothing to write back to.
 */
#include "Client/Nitro/NitroSystem.h"

#include "Client/Nitro/NitroControllers.h"
#include "Client/Nitro/NitroRuntimeModel.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/Parts/UserNitro.h"
#include "Shared/User/User.h"

namespace Game
{
NitroSystem::NitroSystem(NitroRuntimeModel& model, Ref<NitroRuntimeController> controller, Ref<User> user)
    : _model(model), _controller(controller), _user(user)
{
    const auto changeTank = [this] {
        // Saving must come first: the model still holds the old bike's record, though the equipped
        // id has already changed.
        SaveNitro();
        LoadNitro();
    };
    user->Bikes().EmulatedNitro().SkipCurrent().Subscribe(changeTank).AddTo(_disposables);
    user->Bikes().EquippedBikeId().Subscribe(changeTank).AddTo(_disposables);
}

void NitroSystem::StartNitro() const
{
    _controller->Start();
}

void NitroSystem::StopNitro() const
{
    _controller->Stop();
}

void NitroSystem::LoadNitro()
{
    const std::shared_ptr<NitroModel> lent = _user->Bikes().EmulatedNitro().Value();
    const auto own = _user->Nitro().FindNitroModel(_user->Bikes().EquippedBikeId().Value());
    // Emulated nitro takes precedence, and what is burnt of it is not saved.
    _storedFuel = own && !lent ? std::optional(own->Amount().Value()) : std::nullopt;
    _model.Load(lent ? lent : own);
}

void NitroSystem::SaveNitro()
{
    const int fuel = _model.CurrentFuel().Value();
    // With 40 stored and 25 left, this writes 25 and remembers it, so that a second save writes
    // nothing.
    if (_storedFuel && std::exchange(*_storedFuel, fuel) != fuel)
        _user->Nitro().SetNitroAmount(_model.MetaModel()->BikeId(), fuel);
}

Disposable NitroSystem::FollowGarage(const Observable<bool>& isGarageOpen)
{
    // Opening stores what is left in the tank; closing reads it again, with whatever changed
    // meanwhile.
    return isGarageOpen.Subscribe([this](bool isOpen) { isOpen ? SaveNitro() : LoadNitro(); });
}
}
