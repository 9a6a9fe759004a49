#include "Client/Player/Character/PlayerInGarageView.h"

#include "Shared/User/Parts/UserProfileSettings.h"

namespace Game
{
DESCRIBE_TYPE(PlayerInGarageView, Component, FIELD(_genderType));
}
