/*
 * Looks up the bought bike by its id, puts its title on a label and plays an effect for as long as
 * the window lives.
 */
#include "Client/UI/Garage/PurchasedBikeWindow.h"

#include "Client/UI/Widgets/UIVfxEffect.h"
#include "Engine/Canvas/Label.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(PurchasedBikeWindow, Window, FIELD(_nameBikeLabel), FIELD(_confirmButton), FIELD(_rewardEffect));

void PurchasedBikeWindow::Init()
{
    _nameBikeLabel->SetPlainText(std::string(Client().Content->Bikes.At(InputParams().BikeId).Title));
    _rewardEffect->PlayAsDisposable().AddTo(Disposables());
}
}
