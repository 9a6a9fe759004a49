/*
 * Fills a window that names the missing amount of a currency and tells how to earn it, with the
 * text looked up in the game data by the currency's code.
 */
#include "Client/Bank/BankMiningWindow.h"

#include "Client/UI/Currency/MoneyView.h"
#include "Client/UI/Localization/AmountText.h"
#include "Engine/Canvas/Image.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(BankMiningWindow, Window, FIELD(_continueButton), FIELD(_iconCurrency), FIELD(_countLabel),
              FIELD(_headerText), FIELD(_descriptionText), FIELD(_headerFormatCode));

void BankMiningWindow::Init()
{
    const WebContent::Money* money = Client().Content->Money.Find(InputParams().MoneyCode);
    LoadMoneyIcon(*_iconCurrency, InputParams().MoneyCode).AddTo(Disposables());
    Localize(_headerText, _headerFormatCode);
    _countLabel->SetText(AmountText(InputParams().MoneyDeficitAmount));
    // A currency that the game data lacks is passed on as an empty code, so the null record is not
    // read.
    Localize(_descriptionText, money ? std::string_view(money->MiningDescriptionCode) : std::string_view());
    OnClick(_continueButton, [this] { Close(); });
}
}
