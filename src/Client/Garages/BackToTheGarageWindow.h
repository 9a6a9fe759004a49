/*
 * Declares a small city window with two buttons. Its opener passes in the mission observer and
 * subscribes to EnterInGarage after each showing; a yes arrives there, while a cancel only closes
 * the window and fires nothing on that stream.
 */
#pragma once

#include "Client/UI/Windows/TypedWindow.h"

namespace Game
{
class ActiveMissionObserver;

struct BackToTheGarageWindowParams
{
    Ref<Game::ActiveMissionObserver> ActiveMissionObserver;
};

/// Asks whether to end the ride. A yes drops the mission that is running.
class BackToTheGarageWindow final : public TypedWindow<BackToTheGarageWindow, BackToTheGarageWindowParams>
{
    OBJECT_TYPE(BackToTheGarageWindow)

    WindowTypes WindowType() const override { return WindowTypes::CityWindow; }
    bool IsFullScreen() const override { return false; }

    Observable<> EnterInGarage() const { return ForThisShowing<Unit>(_enterInGarage); }

private:
    void Init() override;
    void ReturnToGarage();

    Ref<Button> _cancelButton;
    Ref<Button> _returnToGarageButton;
    Ref<SceneObject> _missionWarning;

    ReactiveCommand<> _enterInGarage;
};
}
