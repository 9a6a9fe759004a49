#include "Client/Garages/BackToTheGarageWindow.h"

#include "Client/Missions/ActiveMissionObserver.h"
#include "Client/Missions/IMission.h"

namespace Game
{
DESCRIBE_TYPE(BackToTheGarageWindow, Window, FIELD(_cancelButton), FIELD(_returnToGarageButton),
              FIELD(_missionWarning));

void BackToTheGarageWindow::Init()
{
    const ActiveMissionObserver& missions = *InputParams().ActiveMissionObserver;
    const std::shared_ptr<IMission>& mission = missions.CurrentActiveMission();
    const bool goesOn = mission && mission->Type() == MissionType::EventMassDelivery;
    _missionWarning->SetActive(missions.HasActiveMission() && !goesOn);
    OnClick(_returnToGarageButton, [this] { ReturnToGarage(); });
    OnClick(_cancelButton, [this] { Close(); });
}

void BackToTheGarageWindow::ReturnToGarage()
{
    const WindowLease<> showing(this);
    InputParams().ActiveMissionObserver->DropActiveMission();
    _enterInGarage.Execute();
    showing.Close();
}
}
