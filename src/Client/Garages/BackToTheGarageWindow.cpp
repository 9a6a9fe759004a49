/*
 * Asks the rider to confirm the return to the garage, and carries out a yes in a fixed order: drop
 * the mission, tell the listener, close.
 */
#include "Client/Garages/BackToTheGarageWindow.h"

#include "Client/Missions/ActiveMissionObserver.h"
#include "Client/Missions/IMission.h"

namespace Game
{
DESCRIBE_TYPE(BackToTheGarageWindow, Window, FIELD(_cancelButton), FIELD(_returnToGarageButton),
              FIELD(_missionWarning));

namespace
{
/// An event goes on without its rider.
bool IsEvent(MissionType type)
{
    using enum MissionType;
    return type == EventMastery || type == EventMassDelivery || type == EventRaceCity || type == EventRaceTrack;
}
}

void BackToTheGarageWindow::Init()
{
    const ActiveMissionObserver& missions = *InputParams().ActiveMissionObserver;
    const std::shared_ptr<IMission>& mission = missions.CurrentActiveMission();
    // An active mission without a mission object still gets the warning, since it can't be known
    // to be an event.
    _missionWarning->SetActive(missions.HasActiveMission() && !(mission && IsEvent(mission->Type())));
    OnClick(_returnToGarageButton, [this] { ReturnToGarage(); });
    OnClick(_cancelButton, [this] { Close(); });
}

void BackToTheGarageWindow::ReturnToGarage()
{
    // The listener may end this window while it is being told, so the lease is taken first and
    // closed last.
    const WindowLease<> showing(this);
    InputParams().ActiveMissionObserver->DropActiveMission();
    _enterInGarage.Execute();
    showing.Close();
}
}
