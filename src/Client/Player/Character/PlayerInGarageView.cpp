#include "Client/Player/Character/PlayerInGarageView.h"

#include "Client/Player/Bike/Skin/AnimatorParameters.h"
#include "Client/Player/Character/PlayerCharacterSkin.h"
#include "Engine/Animation/Animator.h"
#include "Shared/User/Parts/UserProfileSettings.h"

namespace Game
{
DESCRIBE_TYPE(PlayerInGarageView, Component, FIELD(_genderType));

void PlayerInGarageView::OnStarted()
{
    PlayerCharacterSkin& skin = *Ref(GetSceneObject().Find<PlayerCharacterSkin>());
    skin.Init({});
    skin.SetOnBike(false);
    skin.CharacterAnimator().SetBool(AnimatorParameters::IsIdle, true);
}
}
