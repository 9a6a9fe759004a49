#include "Client/UI/Settings/SettingsUIMainWindow.h"

#include "Client/AuthSystem/LegalLinks.h"
#include "Client/LocalStorage/LocalDataStorage.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/Notices/NotificationWindow.h"
#include "Client/UI/Settings/AnimatedToggleView.h"
#include "Client/UI/Settings/LanguageSettingsWindow.h"
#include "Client/UI/Settings/SettingsFeedbackWindow.h"
#include "Engine/Device/Device.h"
#include "Engine/Input/Input.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(SettingsUIMainWindow, Window, FIELD(_musicToggle), FIELD(_ambientToggle), FIELD(_bikeSoundsToggle),
              FIELD(_graphicButton), FIELD(_graphicButtonText), FIELD(_graphicLooks), FIELD(_localizationButton),
              FIELD(_localizationButtonText), FIELD(_privatePolicyButton), FIELD(_termsOfUseButton),
              FIELD(_feedbackButton));

namespace
{
/// Empty while no preset is chosen.
std::string_view PhraseOf(GraphicSettingsType preset)
{
    switch (preset)
    {
    case GraphicSettingsType::Low: return "settings_main_video_low_btn";
    case GraphicSettingsType::Medium: return "settings_main_video_medium_btn";
    case GraphicSettingsType::High: return "settings_main_video_high_btn";
    default: return {};
    }
}

Task<> ShowPage(std::string address)
{
    const Task<bool> opening = Device::OpenUrl(address);
    if (co_await opening)
        co_return;
    Input::SetClipboard(address);
    GetNotificationWindow()->ErrorNotifier("settings_err_nobrowser", {address});
}
}

void SettingsUIMainWindow::Init()
{
    const auto bind = [this](AnimatedToggleView& toggle, SavableValue<bool>& setting) {
        toggle.Init(setting.Value(), [&setting](bool isOn) { setting.SetValue(isOn); }).AddTo(Disposables());
    };
    LocalDataSettings& settings = Client().LocalDataStorage->Settings;
    bind(*_musicToggle, settings.MusicEnabled);
    bind(*_ambientToggle, settings.AmbientEnabled);
    bind(*_bikeSoundsToggle, settings.BikeSfxEnabled);

    SetGraphicButtonText();
    OnClick(_graphicButton, [this] { StepGraphics(); });
    LocalizationSystem::LanguageChanged()
        .StartWith()
        .Subscribe([this] { SetLocalizationLanguage(); })
        .AddTo(Disposables());
    OnClick(_localizationButton, [this] { ChooseLanguage(); });

    const LegalLinks links = LegalLinks::Of(*Client().Content, *Client().AuthResponse);
    OnClick(_privatePolicyButton, [this, links] { ShowPage(links.PrivatePolicy).AddTo(Disposables()); });
    OnClick(_termsOfUseButton, [this, links] { ShowPage(links.TermsOfUse).AddTo(Disposables()); });
    OnClick(_feedbackButton, [this] { OpenFeedback(); });
}

void SettingsUIMainWindow::StepGraphics()
{
    using enum GraphicSettingsType;
    LocalDataSettings& settings = Client().LocalDataStorage->Settings;
    const GraphicSettingsType stored = settings.GraphicSettings.Value().SettingsType;
    const bool goesUp = settings.EnableHighGraphicPreset.Value() && !_isSteppingDown;
    settings.GraphicSettings.SetValue({stored != Medium ? Medium : goesUp ? High : Low});
    _isSteppingDown = stored == High;
    SetGraphicButtonText();
}

void SettingsUIMainWindow::SetGraphicButtonText()
{
    const GraphicSettingsType preset = Client().LocalDataStorage->Settings.GraphicSettings.Value().SettingsType;
    _graphicLooks.Show(preset);
    _graphicText.Dispose();
    _graphicText = Client().LocalizationSystem->Localize(_graphicButtonText, PhraseOf(preset)).AddTo(Disposables());
}

void SettingsUIMainWindow::SetLocalizationLanguage()
{
    if (const WebContent::Language* language = Client().Content->Languages.Find(LocalizationSystem::Code()))
        _localizationButtonText->SetPlainText(language->Name);
}

void SettingsUIMainWindow::ChooseLanguage()
{
    LanguageSettingsWindowParams choice{.TitleKey = "settings_main_language",
                                        .CurrentCode = LocalizationSystem::Code()};
    for (const WebContent::Language* language : Client().LocalizationSystem->Languages())
        choice.Languages.push_back({std::string(language->Code), std::string(language->Name)});

    const auto window = Client().WindowManager->Show<LanguageSettingsWindow>(std::move(choice)).AddTo(Disposables());
    window->LanguageSelected()
        .Subscribe([](const std::string& code) { Client().LocalizationSystem->ChangeLanguage(code); })
        .AddTo(Disposables());
}

void SettingsUIMainWindow::OpenFeedback()
{
    const auto window = Client().WindowManager->Show<SettingsFeedbackWindow>().AddTo(Disposables());
    window->OnSentFeedback()
        .Subscribe([] { GetNotificationWindow()->RedesignBigNotifier("settings_main_feedbackwindow_sended", true); })
        .AddTo(Disposables());
}
}
