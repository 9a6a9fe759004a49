/*
 * Reads the movement axes every frame and passes them to the player's rider, and puts the rider
 * back on the bike by button or by the "Use" key.
 */
#include "Client/UI/BikeControls/CharacterInput.h"

#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Character/PlayerCharacter.h"
#include "Client/UI/Buttons/PressableButton.h"
#include "Engine/Input/Input.h"

namespace Game
{
DESCRIBE_TYPE(CharacterInput, Component, FIELD(_useBike));

void CharacterInput::Init()
{
    _useBike->Clicked().Subscribe([this] { Mount(); }).AddTo(Disposables());
}

void CharacterInput::OnFrame()
{
    const IPlayer& player = *InputParams();
    const Ref<PlayerCharacter> rider = player.Character().Value();
    // All three must hold, so a crash hides the button and blocks the key even when the rider is
    // off the bike.
    const bool isOnFoot = rider && !rider->IsOnBike().Value() && !player.IsCrashed().Value();
    _useBike->GetSceneObject().SetActive(isOnFoot);
    if (isOnFoot && Input::WasPressed("Use"))
        Mount();
    // However little a stick is pushed, the rider walks at full pace.
    if (rider)
        rider->SetInput(Vector3{Input::Axis("Horizontal"), 0, Input::Axis("Vertical")}.Normalized());
}

void CharacterInput::Mount() const
{
    // A click arrives outside the frame check, so the rider is looked up again and may be gone.
    if (const Ref<PlayerCharacter> rider = InputParams()->Character().Value())
        rider->SetOnBike(true);
}
}
