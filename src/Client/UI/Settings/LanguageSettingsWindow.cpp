#include "Client/UI/Settings/LanguageSettingsWindow.h"

namespace Game
{
DESCRIBE_TYPE(LanguageSlot, SelectableItemSlot, FIELD(_title));
DESCRIBE_TYPE(LanguageSettingsWindow, Window, FIELD(_titleText), FIELD(_scroller), FIELD(_languageTemplate),
              FIELD(_confirmButton), FIELD(_cancelButton));

void LanguageSlot::SetData(std::shared_ptr<LanguageItem> item)
{
    SelectableItemSlotViewBase::SetData(std::move(item));
    _title->SetPlainText(Data()->Language.Name);
}

void LanguageSettingsWindow::Init()
{
    const auto& [title, languages, currentCode] = InputParams();
    Localize(_titleText, title);

    SelectableSlotList<LanguageItem>::Items items;
    for (const LanguageChoice& language : languages)
        items.emplace_back(std::make_shared<LanguageItem>(language))->SetCurrent(language.Code == currentCode);
    _rows.Show(*_scroller, *_languageTemplate, std::move(items));
    _rows.Clicked().Subscribe([this](const auto& item) { Choose(item->Language.Code); }).AddTo(Disposables());

    Choose(currentCode);
    if (const auto current = std::ranges::find(languages, currentCode, &LanguageChoice::Code);
        current != languages.end())
        _scroller->JumpTo({.DataIndex = static_cast<int>(current - languages.begin())});

    OnClick(_confirmButton, [this] {
        _languageSelected.Execute(_selectedLanguageCode);
        Close();
    });
    OnClick(_cancelButton, [this] { Close(); });
}

void LanguageSettingsWindow::Choose(const std::string& code)
{
    _selectedLanguageCode = code;
    for (const std::shared_ptr<LanguageItem>& item : _rows.All())
        item->SetSelected(item->Language.Code == code);
}
}
