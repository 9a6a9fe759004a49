/*
 * Shows a check's progress text and hides or shows its container as the check becomes active or
 * not.
 */
#include "Client/UI/Map/MapCheckMark.h"

#include "Engine/Canvas/Label.h"

namespace Game
{
DESCRIBE_TYPE(MapCheckMark, Component, FIELD(_container), FIELD(_progressText));

void MapCheckMark::Init()
{
    const Params& check = InputParams();
    // Made before the base's Init, whose tracking callback compares codes through `Activity()`.
    // Without an expiry there is no activity.
    if (check.Expired)
        _mapActivity.emplace(check.Code, check.Position, 0, *check.Expired);
    AtDispose([this] { _mapActivity.reset(); });
    MapMarkBase::Init();

    _progressText->SetPlainText(check.Progress);
    _container->SetActive(true);
    check.Active.Subscribe([this](bool isActive) { _container->SetActive(isActive); }).AddTo(Disposables());
}
}
