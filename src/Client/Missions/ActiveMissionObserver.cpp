#include "Client/Missions/ActiveMissionObserver.h"

#include "Client/Missions/IMission.h"
#include "Client/Missions/Windows/MissionFailureWindow.h"

namespace Game
{
Disposable ActiveMissionObserver::SetActiveMission(std::shared_ptr<IMission> mission, std::function<void()> drop)
{
    const int registration = _registration.Value() + 1;
    Register(std::move(mission), std::move(drop));
    return Disposable::FromAction([self = Ref(this), registration] {
        if (self && self->_registration.Value() == registration)
            self->Register(nullptr, nullptr);
    });
}

void ActiveMissionObserver::Register(std::shared_ptr<IMission> mission, std::function<void()> drop)
{
    _mission = std::move(mission);
    _drop = std::move(drop);
    _registration.SetValue(_registration.Value() + 1);
    _hasActiveMission.SetValue(_mission != nullptr);
}

void ActiveMissionObserver::DropActiveMission() const
{
    // A copy, because dropping unregisters.
    if (const std::function<void()> drop = _drop)
        drop();
}

bool ActiveMissionObserver::HasActiveMission() const
{
    const auto isFailure = [](const ReadOnlyProperty<Ref<Window>>& top) {
        return top.Value() && top.Value()->WindowName() == MissionFailureWindow::Desc.Name;
    };
    return _mission || _isSelectingCampaignMission || isFailure(_windows->TopModalWindow()) ||
           isFailure(_windows->TopFullScreenWindow()) || isFailure(_windows->TopWindow());
}

const char* ActiveMissionObserver::RefusalPhrase() const
{
    // Behind the window of a failure nothing is left to finish.
    if (!_mission && !_isSelectingCampaignMission)
        return "hud_err_stop_again";
    return _mission && _mission->Type() == MissionType::BikeDelivery ? "hud_err_bike_not_owned"
                                                                     : "hud_err_anotheractivity";
}

Observable<bool> ActiveMissionObserver::IsBusyWithOtherThan(std::string missionId) const
{
    return _registration.Map([this, missionId] { return _mission && _mission->ID() != missionId; }).SkipRepeats();
}
}
