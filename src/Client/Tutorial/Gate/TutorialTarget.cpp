/*
 * Pairs a place on the screen with the action of pressing it; a null button gives a target without
 * a place, whose Press does nothing.
 */
#include "Client/Tutorial/Gate/TutorialTarget.h"

#include "Engine/Canvas/Button.h"
#include "Engine/Canvas/UiRect.h"

namespace Game
{
TutorialTarget::TutorialTarget(const Ref<Button>& button)
    : TutorialTarget(button ? &UiRect::Of(*button) : nullptr, [button] { button->Click(); })
{
}

TutorialTarget::TutorialTarget(Ref<UiRect> place, std::function<void()> press) : _place(place), _press(std::move(press))
{
}

void TutorialTarget::Press() const
{
    if (_place && _press)
        _press();
}
}
