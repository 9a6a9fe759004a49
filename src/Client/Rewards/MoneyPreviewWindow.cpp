/*
 * Hands the window's amount to the money view, and ties that view to the window's `Disposables()`.
 */
#include "Client/Rewards/MoneyPreviewWindow.h"

#include "Client/UI/Currency/MoneyView.h"

namespace Game
{
DESCRIBE_TYPE(MoneyPreviewWindow, Window, FIELD(_moneyView));

void MoneyPreviewWindow::Init()
{
    _moneyView->Init(InputParams()).AddTo(Disposables());
}
}
