#pragma once

#include "Client/UI/Lists/SelectableItemSlotViewBase.h"
#include "Client/UI/Windows/TypedWindow.h"

namespace Game
{
struct LanguageChoice
{
    std::string Code;
    /// In that language.
    std::string Name;
};

struct LanguageItem final : DtoBase
{
    explicit LanguageItem(LanguageChoice language) : Language(std::move(language)) {}

    LanguageChoice Language;
};

class LanguageSlot final : public SelectableItemSlotViewBase<LanguageItem>
{
    OBJECT_TYPE(LanguageSlot)

private:
    void Init() override { _title->SetPlainText(Data()->Language.Name); }

    Ref<Label> _title;
};

struct LanguageSettingsWindowParams
{
    /// A phrase key.
    std::string TitleKey;
    std::vector<LanguageChoice> Languages;
    std::string CurrentCode;
};

/// A choice of languages: for the interface, or for the rooms that are listed.
class LanguageSettingsWindow final : public TypedWindow<LanguageSettingsWindow, LanguageSettingsWindowParams>
{
    OBJECT_TYPE(LanguageSettingsWindow)

    WindowTypes WindowType() const override { return WindowTypes::CommonWindow; }
    bool IsFullScreen() const override { return false; }

    /// The code that was confirmed, just before the window closes.
    Observable<std::string> LanguageSelected() const { return ForThisShowing<std::string>(_languageSelected); }

private:
    void Init() override;
    void Choose(const std::string& code);

    Ref<Label> _titleText;
    GenericScroller<LanguageSlot> _languages;
    Ref<Button> _confirmButton;
    Ref<Button> _cancelButton;
    // The looks of the confirming button: with the language that the game speaks already, and with any other.
    Ref<TweenAnimation> _buttonSelectedTween;
    Ref<TweenAnimation> _buttonChooseTween;

    std::string _selectedLanguageCode;
    ReactiveCommand<std::string> _languageSelected;
};
}
