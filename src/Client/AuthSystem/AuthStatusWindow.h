#pragma once

#include "Engine/Reactive/ReactiveCommand.h"
#include "Engine/Reactive/ReactiveProperty.h"
#include "Engine/Scene/Component.h"
#include "Engine/Tasks/Task.h"
#include "Shared/Link/ClientError.h"

namespace Game
{
/// Tells the player what went wrong with a server link, and offers one action. It works before the game data and the
/// window framework exist, and is visible while its object is active. Its looks are another component's: that one
/// shows `Texts`, and calls `Press` for the captioned button and `Dismiss` for the other ways out.
class AuthStatusWindow : public Engine::Component
{
    OBJECT_TYPE(AuthStatusWindow)

    struct ShownTexts
    {
        std::string Title;
        /// May hold a server's words, so it is shown without mark-up.
        std::string Message;
        std::string Button;
        /// False where the button does what cannot be undone.
        bool CanBeDismissed = true;
    };

    using Localizer = std::function<std::string(std::string_view phraseKey)>;

    static ShownTexts TextsOf(const ClientError& error, const Localizer& localize);

    /// Asked at each showing. Without one, the keys themselves are shown.
    void SetLocalizer(Localizer localize) { _localize = std::move(localize); }

    /// Ends after the next press, which first runs `callback`. A second error replaces the texts, and one press then
    /// answers both; but texts that cannot be dismissed stay, so that the button always says what it does.
    Engine::Task<> Show(ClientError error, std::function<void()> callback = nullptr);
    void Press() { _pressed.Execute(); }
    /// Does what `Press` does, if the texts allow it.
    void Dismiss();

    bool IsShown() const { return _waitingCount > 0; }
    const Engine::ReadOnlyProperty<ShownTexts>& Texts() const { return _texts; }
    Engine::Observable<ClientError> Shown() const { return _shown; }
    Engine::Observable<ClientError> RetryButtonClicked() const { return _retryButtonClicked; }

private:
    class Showing;

    Localizer _localize = [](std::string_view key) { return std::string(key); };
    /// After so many seconds an error that may pass by itself, such as a server out of reach, ends as if the button had
    /// been pressed. None leaves every error to the player.
    std::optional<float> _autoRetrySeconds;
    int _waitingCount = 0;
    Engine::ReactiveProperty<ShownTexts> _texts;
    Engine::ReactiveCommand<> _pressed;
    Engine::ReactiveCommand<ClientError> _shown;
    Engine::ReactiveCommand<ClientError> _retryButtonClicked;
};
}
