#include "Client/Tutorial/Windows/TutorialHintWindow.h"

#include "Client/Tutorial/Windows/TutorialUIPointerWindow.h"
#include "Client/UI/Garage/ChangingBikeInGarageWindow.h"
#include "Client/UI/Garage/GarageMainWindow.h"
#include "Client/UI/Garage/UpgradeBikeInGarageWindow.h"
#include "Client/UI/Localization/KoreanTextCorrector.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/Windows/ButtonKey.h"
#include "Client/UI/Windows/IWindowManager.h"
#include "Engine/Reactive/ClockStreams.h"

namespace Game
{
DESCRIBE_TYPE(TutorialHintWindow, Window, FIELD(_cityPlace), FIELD(_autoHidePlace), FIELD(_garagePlace),
              FIELD(_duration), FIELD(_container), FIELD(_messageLabel));

namespace
{
bool IsGarageWindow(const Ref<Window>& window)
{
    const std::string_view names[] = {GarageMainWindow::Desc.Name, ChangingBikeInGarageWindow::Desc.Name,
                                      UpgradeBikeInGarageWindow::Desc.Name};
    return window && std::ranges::count(names, window->WindowName()) > 0;
}

bool IsDialog(const Ref<Window>& window)
{
    return window && window->WindowName() != TutorialUIPointerWindow::Desc.Name;
}
}

void TutorialHintWindow::Init()
{
    const auto& [_, keys, autoHide] = InputParams();
    _isForRoad = !IsGarageWindow(Client().WindowManager->TopFullScreenWindow().Value());
    const auto place = [this, inCity = autoHide ? _autoHidePlace : _cityPlace](const Ref<Window>& top) {
        const bool isInGarage = IsGarageWindow(top) && !_isForRoad;
        _container->SetParent((isInGarage ? _garagePlace : inCity).Get(), Keep::LocalPlacement);
        if (!top)
            SetVisible(true);
    };
    Client().WindowManager->TopFullScreenWindow().Subscribe(place).AddTo(Disposables());
    if (!autoHide)
        Client().WindowManager->TopModalWindow().Subscribe([this] { SetVisible(true); }).AddTo(Disposables());

    const auto show = [label = _messageLabel](const std::string& text) {
        label->SetText(text);
        label->SetText(KoreanTextCorrector::CorrectorText(label, LocalizationSystem::Code()));
    };
    const auto fill = [this, show](const PhraseValues& caps) {
        _text = LocalizationSystem::Localize(Client().Content, InputParams().Message, show, caps);
    };
    ButtonKey::CapsOf(keys).Subscribe(fill).AddTo(Disposables());
    AtDispose([this] { _text.Clear(); });
    if (autoHide)
        Streams::Timer(_duration).Subscribe([this] { Close(); }).AddTo(Disposables());
}

void TutorialHintWindow::SetVisible(bool isVisible)
{
    const Ref<Window> top = Client().WindowManager->TopFullScreenWindow().Value();
    const bool coversDialog = !InputParams().AutoHide && IsDialog(Client().WindowManager->TopModalWindow().Value());
    if (_isForRoad || !IsGarageWindow(top))
        Window::SetVisible(isVisible && !top && !coversDialog);
    else if (isVisible || InputParams().AutoHide)
        Window::SetVisible(isVisible);
}
}
