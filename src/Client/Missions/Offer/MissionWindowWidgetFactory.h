#pragma once

#include "Client/Missions/Widgets/MissionWidgetParams.h"
#include "Runtime/InitializableComponent.h"

namespace Game
{
/// Makes the widgets of an offer and puts each where its kind belongs. A new kind is an alternative of
/// `MissionWindowWidget`, and a template in `_widgets` whose component takes that record.
class MissionWindowWidgetFactory final : public Component
{
    OBJECT_TYPE(MissionWindowWidgetFactory)

    /// It lines up after those that are there, and goes back to the pool with the handle.
    [[nodiscard]] Disposable Create(const MissionWindowWidget& widget) const;

private:
    template <class Record>
    Disposable CreateBelow(SceneObject& anchor, const Record& record) const;

    std::vector<Ref<InitializableComponentBase>> _widgets;
    Ref<SceneObject> _customWidgetsAnchor;
    Ref<SceneObject> _rewardAnchor;
};
}
