#pragma once

#include "Engine/Reactive/ReactiveProperty.h"
#include "Shared/User/Sections/Money.h"
#include "Shared/User/UserPart.h"

namespace Game
{
class UserBank final : public UserPart<BankDiff>
{
public:
    explicit UserBank(const UserServices& services);

    /// Whether the player has ever paid real money.
    const ReadOnlyProperty<bool>& IsPayer() const { return _isPayer; }

private:
    void Apply(const BankDiff& section) override
    {
        _isPayer.SetValue(section.isPayer);
        _updated.Execute();
    }

    ReactiveProperty<bool> _isPayer;
};
}
