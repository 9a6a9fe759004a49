/*
 * Binds the point of a zone in the city to the mission offered there. Init connects the mission's
 * state, the tracked marker and the running mission to what the point shows, and all of these
 * connections end with its disposal, which also hides the object.
 */
#include "Client/StuntMissionSystem/StuntMissionPointView.h"

#include "Client/Missions/ActiveMissionObserver.h"
#include "Client/Missions/MarkerPointTracker.h"
#include "Client/StuntMissionSystem/SceneStuntMissionData.h"
#include "Client/StuntMissionSystem/StuntMissionWrapper.h"
#include "Client/UI/Icons/IconBinding.h"
#include "Client/UI/Localization/TextLabelExtensions.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Canvas/Label.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(StuntMissionPointView, PointInCityBase, FIELD(_missionData), FIELD(_bikeType), FIELD(_stuntType),
              FIELD(_trackedTween), FIELD(_nottrackedTween));

void StuntMissionPointView::Init()
{
    PointInCityBase::Init();
    const auto& [mission, tracker, content, observer] = InputParams();
    const UserStuntMissions::StuntMission& offer = mission->MetaModel();
    // StartWith runs the handler once at the start, so that the object is right before the first
    // change. Update and expiry share a handler, as it reads the state anew.
    offer.Updated().Merge(offer.Expired()).StartWith().Subscribe([this] { OnStateChanged(); }).AddTo(Disposables());
    AtDispose([this] { GetSceneObject().SetActive(false); });

    TextLabelExtensions::Localize(_bikeType, content, offer.MissionData().bikeType).AddTo(Disposables());
    IconBinding::Show(*_stuntType, content->StuntCategories, offer.MissionData().stuntCategory).AddTo(Disposables());
    tracker->TrackedPointCode()
        .Subscribe([this, id = mission->ID()](const std::optional<std::string>& code) {
            // An empty code, when nothing is tracked, equals no id and so plays the tween for the
            // untracked point.
            RestartEither(code == id, _trackedTween, _nottrackedTween);
        })
        .AddTo(Disposables());
    observer->HasActiveMissionReactive()
        .Subscribe([this](bool isBusy) { ChangeStatePoint(isBusy); })
        .AddTo(Disposables());
}

void StuntMissionPointView::OnStateChanged()
{
    GetSceneObject().SetActive(InputParams().Mission->MetaModel().State() == StuntMissionState::STATE_AVAILABLE);
}
}
