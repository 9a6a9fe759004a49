/*
 * Declares a window that is given a currency and a missing amount, and that only informs: it hands
 * no result back.
 */
#pragma once

#include "Client/UI/Windows/TypedWindow.h"

namespace Engine
{
class Image;
}

namespace Game
{
struct BankMiningWindowParams
{
    // The amount comes first here but second in `BankExchangeWindowParams`, which matters when the
    // fields are initialized by position.
    int MoneyDeficitAmount = 0;
    std::string MoneyCode;
};

/// Tells how a missing currency is earned.
class BankMiningWindow final : public TypedWindow<BankMiningWindow, BankMiningWindowParams>
{
    OBJECT_TYPE(BankMiningWindow)

    WindowTypes WindowType() const override { return WindowTypes::CommonWindow; }
    bool IsFullScreen() const override { return false; }

private:
    void Init() override;

    Ref<Button> _continueButton;
    Ref<Image> _iconCurrency;
    Ref<Label> _countLabel;
    Ref<Label> _headerText;
    Ref<Label> _descriptionText;
    std::string _headerFormatCode;
};
}
