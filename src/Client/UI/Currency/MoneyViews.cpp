/*
 * Builds one pooled balance view for each currency code and finds them again by code. A currency
 * outside the row borrows the single extra view, whose activation and use are held in a group of
 * their own, so that it can change currency while the row stays.
 */
#include "Client/UI/Currency/MoneyViews.h"

#include "Client/UI/Currency/MetaMoneyView.h"
#include "Runtime/Extensions/SceneObjectExtensions.h"
#include "Runtime/TemplatePool.h"

namespace Game
{
DESCRIBE_TYPE(MoneyViews, Component, FIELD(_viewTemplate), FIELD(_defaultMetaMoneyView), FIELD(_viewAnchor));

void MoneyViews::Init()
{
    for (const std::string& code : InputParams().MoneyCodes)
        _views[code] = &Client().TemplatePool->Get(_viewTemplate, {code}, _viewAnchor.Get()).AddTo(Disposables());
    AtDispose([this] {
        _views.Clear();
        _extraView.Clear();
    });
}

Disposable MoneyViews::Lock()
{
    // One handle ends the locks of all the views together. It is also tied to the row, so no lock
    // outlasts it.
    const auto locks = std::make_shared<DisposableGroup>();
    for (const auto& [code, view] : _views)
        view->Lock().AddTo(*locks);
    _defaultMetaMoneyView->Lock().AddTo(*locks);
    return Disposable::Owning(locks).AddTo(Disposables());
}

Ref<MetaMoneyView> MoneyViews::GetMoneyViewOfCode(std::string_view moneyCode) const
{
    const Ref<MetaMoneyView>* view = _views.Find(moneyCode);
    return view ? *view : nullptr;
}

void MoneyViews::ShowCurrency(const std::string& moneyCode)
{
    // Initialised anew, it would lose its locks and jump to the real balance.
    if (_defaultMetaMoneyView->MoneyCode() == moneyCode)
        return;
    // Ends the extra view's former use before it is initialised for another currency, or left off
    // because the row has this one.
    _extraView.Clear();
    if (GetMoneyViewOfCode(moneyCode))
        return;
    ActivateUntilDisposed(_defaultMetaMoneyView->GetSceneObject()).AddTo(_extraView);
    _defaultMetaMoneyView->Init({moneyCode}).AddTo(_extraView);
    _defaultMetaMoneyView->PlaySmoothAppearanceTween();
}

Ref<Transform> MoneyViews::GetTransformCurrency(const std::string& moneyCode) const
{
    const Ref<MetaMoneyView> view = GetMoneyViewOfCode(moneyCode);
    // A code missing from the row falls back to the extra view, so ShowCurrency has to come first
    // for the icon to be the right one.
    return (view ? view : _defaultMetaMoneyView)->IconTransform();
}
}
