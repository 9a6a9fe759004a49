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
    AtDispose([this] {
        _keys.Clear();
        _text.Clear();
    });
}

void TutorialProgressTextWindow::UpdateProgress(int currentAmount, int targetAmount)
{
    const std::string progress = Format(_progressFormat, currentAmount, targetAmount);
    const auto show = [this, progress](const PhraseValues& keys) {
        const auto fill = [progress, keys](const std::string& text) { return keys.Fill(text) + progress; };
        _text = TextLabelExtensions::LocalizeThrough(_messageLabel, Client().Content, InputParams().Message, fill);
    };
    _keys = ButtonKey::CapsOf(InputParams().Keys).Subscribe(show);
}
}
