#include "Client/Garages/BackToTheGarageWindow.h"

#include "Client/Missions/ActiveMissionObserver.h"

namespace Game
{
DESCRIBE_TYPE(BackToTheGarageWindow, Window, FIELD(_cancelButton), FIELD(_returnToGarageButton),
              FIELD(_missionWarning));

void BackToTheGarageWindow::Init()
{
    _missionWarning->SetActive(InputParams().ActiveMissionObserver->HasActiveMission());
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
