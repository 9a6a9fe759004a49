#pragma once

#include "Client/ClientInitializableComponent.h"
#include "Client/UI/Currency/IMoneyViews.h"
#include "Engine/Base/OrderedMap.h"

namespace Game
{
class MetaMoneyView;

struct MoneyViewsParams
{
    /// In the order of the row; each at most once.
    std::vector<std::string> MoneyCodes;
};

/// A row of balances, and one extra view for a currency that a reward brings and the row lacks.
class MoneyViews final : public ClientInitializableComponent<MoneyViewsParams>, public IMoneyViews
{
    GAME_COMPONENT(MoneyViews, MoneyViewsParams)

    /// Holds all balances back, as `MetaMoneyView::Lock` does with one.
    [[nodiscard]] Disposable Lock();
    /// None if the row has no such view.
    Ref<MetaMoneyView> GetMoneyViewOfCode(std::string_view moneyCode) const;

    /// The extra view goes on showing it until the next call.
    void ShowCurrency(const std::string& moneyCode) override;
    Ref<Transform> GetTransformCurrency(const std::string& moneyCode) const override;

private:
    void Init() override;

    Ref<MetaMoneyView> _viewTemplate;
    /// Switched off while it shows nothing.
    Ref<MetaMoneyView> _defaultMetaMoneyView;
    Ref<SceneObject> _viewAnchor;

    OrderedMap<std::string, Ref<MetaMoneyView>> _views;
    DisposableGroup _extraView;
};
}
