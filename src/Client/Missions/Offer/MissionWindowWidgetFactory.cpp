/*
 * Turns a fact of an offer into a widget on the screen. Create picks the anchor, then visits the
 * variant so that CreateBelow is called with the concrete record type; that type alone selects the
 * template, and the pool supplies the copy. Disposing the returned handle gives the widget up.
 */
#include "Client/Missions/Offer/MissionWindowWidgetFactory.h"

#include "Client/ClientDependenciesAsset.h"
#include "Runtime/TemplatePool.h"

namespace Game
{
DESCRIBE_TYPE(MissionWindowWidgetFactory, Component, FIELD(_widgets), FIELD(_customWidgetsAnchor),
              FIELD(_rewardAnchor));

template <class Record>
Disposable MissionWindowWidgetFactory::CreateBelow(SceneObject& anchor, const Record& record) const
{
    // The first template that takes this record type wins, so a second one for the same type is
    // never used. A new kind of fact needs its template in this list, or creating it throws.
    for (const Ref<InitializableComponentBase>& widget : _widgets)
        if (const auto* original = dynamic_cast<const InitializableComponent<Record>*>(widget.Get()))
            return ClientDependenciesAsset::Instance().TemplatePool->Get(*original, record, &anchor).AsDisposable();
    throw std::logic_error(std::string("expected a widget among the offer's templates for ") + typeid(Record).name());
}

Disposable MissionWindowWidgetFactory::Create(const MissionWindowWidget& widget) const
{
    SceneObject& anchor =
        std::holds_alternative<BonusRewardWidgetParams>(widget) ? *_rewardAnchor : *_customWidgetsAnchor;
    return std::visit([&](const auto& record) { return CreateBelow(anchor, record); }, widget);
}
}
