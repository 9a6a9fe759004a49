#pragma once

#include "Engine/Base/Ref.h"
#include "Runtime/Game.h"

#include <string>

namespace Engine
{
class Transform;
}

namespace Game
{
/// What a flying reward needs of the row of currency views.
class IMoneyViews
{
public:
    /// Makes sure that the currency has a view.
    virtual void ShowCurrency(const std::string& moneyCode) = 0;
    /// Where its icon is.
    virtual Ref<Transform> GetTransformCurrency(const std::string& moneyCode) const = 0;

protected:
    ~IMoneyViews() = default;
};
}
