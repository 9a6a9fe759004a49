#include "Client/UI/Settings/Notifications/AllowedHours.h"

namespace Game
{
AllowedHours AllowedHours::Corrected() const
{
    const int to = To < From ? LastHour : To;
    if (From != to)
        return {From, to};
    return From < Hour ? AllowedHours{From, to + Hour} : AllowedHours{From - Hour, to};
}
}
