/*
 * Shows the bought look on a card, with an effect tied to the window's own lifetime, and closes at
 * the confirm button; one object is hidden when the look is for nitro.
 */
#include "Client/UI/Garage/Customization/NewCustomizationItemBoughtWindow.h"

#include "Client/Looks/LookCard.h"
#include "Client/UI/Widgets/UIVfxEffect.h"

namespace Game
{
DESCRIBE_TYPE(NewCustomizationItemBoughtWindow, Window, FIELD(_card), FIELD(_hiddenForNitro), FIELD(_confirmButton),
              FIELD(_rewardEffect));

void NewCustomizationItemBoughtWindow::Init()
{
    _card->Init(InputParams()).AddTo(Disposables());
    _hiddenForNitro->SetActive(!IsNitroType(InputParams().CustomizationSlot()));
    _rewardEffect->PlayAsDisposable().AddTo(Disposables());
    OnClick(_confirmButton, [this] { Close(); });
}
}
