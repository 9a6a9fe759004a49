#include "Client/Events/Tournaments/EventTournamentMissionPoint.h"

namespace Game
{
DESCRIBE_TYPE(EventTournamentMissionPoint, PointInCityBase, FIELD(_mechanicName));

Disposable EventTournamentMissionPoint::Show()
{
    if (++_tournamentCount == 1)
    {
        GetSceneObject().SetActive(true);
        Init({});
    }
    return Disposable::FromAction([self = Ref(this)] {
        if (!self || --self->_tournamentCount > 0)
            return;
        self->Dispose();
        self->GetSceneObject().SetActive(false);
    });
}
}
