#include "Client/Tutorial/Windows/TutorialProgressTextWindow.h"

#include "Client/UI/Localization/TextLabelExtensions.h"

namespace Game
{
DESCRIBE_TYPE(TutorialProgressTextWindow, Window, FIELD(_messageLabel), FIELD(_progressFormat), FIELD(_showTween),
              FIELD(_hideTween));

void TutorialProgressTextWindow::Init()
{
    const auto show = [this](bool isMissionActive) { RestartEither(isMissionActive, _hideTween, _showTween); };
    show(InputParams().IsAnyMissionActive);
    InputParams().AnyMissionActiveChanged.Subscribe(show).AddTo(Disposables());
    UpdateProgress(InputParams().CurrentAmount, InputParams().TargetAmount);
    AtDispose([this] { _text.Clear(); });
}

void TutorialProgressTextWindow::UpdateProgress(int currentAmount, int targetAmount)
{
    const auto progress = [=, format = _progressFormat] { return Format(format, currentAmount, targetAmount); };
    _text = TextLabelExtensions::Localize(_messageLabel, Client().Content, InputParams().Message,
                                          LocalizationPostfixFormatter{progress});
}
}
