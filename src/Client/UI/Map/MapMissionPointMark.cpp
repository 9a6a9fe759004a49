/*
 * Shows a place of a mission, with its type and tracking rule set by the template and its position
 * and number by the record. The base is initialised first, then the looks that follow a running
 * mission and the optional label are attached.
 */
#include "Client/UI/Map/MapMissionPointMark.h"

#include "Client/ClientDependenciesAsset.h"
#include "Client/Missions/IMission.h"
#include "Client/UI/Localization/TextLabelExtensions.h"
#include "Client/UI/TweenKit/TweenAnimation.h"

namespace Game
{
DESCRIBE_TYPE(MapMissionPointMark, Component, FIELD(_markType), FIELD(_tracking), FIELD(_label), FIELD(_deactiveTween),
              FIELD(_normalTween));

void MapMissionPointMark::Init()
{
    MapMarkBase::Init();
    FollowActiveMission(_deactiveTween, _normalTween);
    if (_label)
        TextLabelExtensions::Localize(_label, ClientDependenciesAsset::Instance().Content, "quest_maptarget",
                                      {InputParams().Number})
            .AddTo(Disposables());
}

Vector3 MapMissionPointMark::Position() const
{
    return InputParams().Target ? InputParams().Target->GpsArrowTargetPosition() : InputParams().Position;
}

bool MapMissionPointMark::Matches(const std::optional<std::string>& trackedCode) const
{
    // The code is compared only for `Picked`; `Always` counts as tracked even when nothing is, and
    // `Never` ignores a match.
    return _tracking == Tracking::Always || (_tracking == Tracking::Picked && MapMarkBase::Matches(trackedCode));
}
}
