/*
 * Holds the fuel and its limits, which come from the loaded record.
 */
#include "Client/Nitro/NitroRuntimeModel.h"

#include "Shared/User/Parts/NitroModel.h"

namespace Game
{
int NitroRuntimeModel::Capacity() const
{
    return _metaModel ? _metaModel->NitroCurrentMaxAmount() : 0;
}

bool NitroRuntimeModel::HasFuelToStart() const
{
    // Even a start amount of 0 needs 1 fuel, because NitroRuntimeController stops below that.
    return _metaModel && _currentFuel.Value() >= std::max(_metaModel->NitroStartAmount(), 1);
}

void NitroRuntimeModel::Load(std::shared_ptr<const NitroModel> metaModel)
{
    _metaModel = std::move(metaModel);
    // The record is replaced first, since listeners may ask for the new Capacity.
    _currentFuel.SetValueAndNotify(_metaModel ? _metaModel->Amount().Value() : 0);
}

void NitroRuntimeModel::SetFuelAmount(int value)
{
    _currentFuel.SetValue(std::max(std::min(value, Capacity()), 0));
}
}
