#include "Client/UI/Settings/LanguageSettingsWindow.h"

#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/TweenKit/TweenAnimation.h"

namespace Game
{
DESCRIBE_TYPE(LanguageSlot, SelectableItemSlot, FIELD(_title));
DESCRIBE_TYPE(LanguageSettingsWindow, Window, FIELD(_titleText), FIELD(_languages), FIELD(_confirmButton),
              FIELD(_cancelButton), FIELD(_buttonSelectedTween), FIELD(_buttonChooseTween));

void LanguageSettingsWindow::Init()
{
    const auto& [title, languages, currentCode] = InputParams();
    Localize(_titleText, title);

    std::vector<std::shared_ptr<LanguageItem>> items;
    for (const LanguageChoice& language : languages)
        items.emplace_back(std::make_shared<LanguageItem>(language))->SetCurrent(language.Code == currentCode);
    _languages.Init(std::move(items)).AddTo(Disposables());
    _languages.Clicked().Subscribe([this](const auto& item) { Choose(item->Language.Code); }).AddTo(Disposables());

    Choose(currentCode);
    if (const auto current = std::ranges::find(languages, currentCode, &LanguageChoice::Code);
        current != languages.end())
        _languages.RushTo(static_cast<int>(current - languages.begin()));

    OnClick(_confirmButton, [this] {
        _languageSelected.Execute(_selectedLanguageCode);
        Close();
    });
    OnClick(_cancelButton, [this] { Close(); });
}

void LanguageSettingsWindow::Choose(const std::string& code)
{
    _selectedLanguageCode = code;
    for (const std::shared_ptr<LanguageItem>& item : _languages.Models())
        item->SetSelected(item->Language.Code == code);
    RestartEither(code == LocalizationSystem::Code(), _buttonSelectedTween, _buttonChooseTween);
}
}
