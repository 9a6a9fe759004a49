/*
 * Shows the emoticon button while initialised and lets each click toggle a picker window. A pick
 * goes to the local player as the emoticon's address, and the picker then closes.
 */
#include "Client/UI/BikeControls/BikeEmoticonsUi.h"

#include "Client/Player/Bike/IPlayer.h"
#include "Client/UI/BikeControls/EmoticonsWindow.h"
#include "Runtime/Extensions/SceneObjectExtensions.h"

namespace Game
{
DESCRIBE_TYPE(BikeEmoticonsUi, Component, FIELD(_emoticonsButton));

void BikeEmoticonsUi::Init()
{
    ActivateUntilDisposed(GetSceneObject()).AddTo(Disposables());
    _emoticonsButton->Clicked().Subscribe([this] { TogglePicker(); }).AddTo(Disposables());
}

void BikeEmoticonsUi::TogglePicker()
{
    // A picker that has reached Closing counts as shut, so a click during its way out opens a new
    // one.
    if (_emoticonsWindow && _emoticonsWindow->State().Value() < WindowState::Closing)
    {
        _emoticonsWindow.Close();
        return;
    }
    const auto picker = Client().WindowManager->Show<EmoticonsWindow>().AddTo(Disposables());
    _emoticonsWindow = picker;
    picker->OnEmoticonClick()
        .Subscribe([this, picker](const std::string& address) {
            InputParams().LocalPlayer->ShowEmoticon(address);
            picker.Close();
        })
        .AddTo(Disposables());
}
}
