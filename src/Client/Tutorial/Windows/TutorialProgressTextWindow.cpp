#include "Client/Tutorial/Windows/TutorialProgressTextWindow.h"

#include "Client/UI/Localization/TextLabelExtensions.h"
#include "Client/UI/Windows/ButtonKey.h"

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
    const std::string progress = Format(_progressFormat, currentAmount, targetAmount);
    PhraseValues keys;
    for (const std::string_view key : InputParams().Keys)
        keys.emplace_back(ButtonKey::CapOf(key));
    const auto fill = [progress, keys](const std::string& text) { return keys.Fill(text) + progress; };
    _text = TextLabelExtensions::LocalizeThrough(_messageLabel, Client().Content, InputParams().Message, fill);
}
}
