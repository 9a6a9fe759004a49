/*
 * Shows the figures of one stunt and readies that same stunt to be played on the stage.
 */
#include "Client/UI/Garage/Stunts/GarageStuntDemoWindow.h"

#include "Client/UI/Garage/Stunts/GarageStuntDemo.h"
#include "Client/UI/Garage/Stunts/GarageStuntInfo.h"
#include "Shared/User/Parts/UserStunts.h"
#include "Shared/User/User.h"

namespace Game
{
DESCRIBE_TYPE(GarageStuntDemoWindow, Window, FIELD(_stuntInfo), FIELD(_stuntDemo));

void GarageStuntDemoWindow::Init()
{
    const auto& [bikeId, code, stage] = InputParams();
    const auto& equipped = Client().User->Stunts().EquippedStunts();
    // The first equipped stunt is the one compared with; when none is equipped, the stunt stands
    // against itself.
    _stuntInfo->Init({equipped.empty() ? code : equipped.front().Code, code}).AddTo(Disposables());
    _stuntDemo->Init({stage, bikeId}).AddTo(Disposables());
    _stuntDemo->SetStuntCode(code);
}
}
