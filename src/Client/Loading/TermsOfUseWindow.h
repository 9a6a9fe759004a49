#pragma once

#include "Client/AuthSystem/LegalLinks.h"
#include "Engine/Reactive/ReactiveCommand.h"
#include "Engine/Scene/Component.h"
#include "Engine/Tasks/Task.h"
#include "Runtime/Game.h"

namespace Engine
{
class Button;
class Label;
}

namespace Game
{
/// Asks the player to accept the terms of use and the privacy policy. It lies over the loading screen, and so needs
/// neither the window manager nor the phrases of the game data.
class TermsOfUseWindow final : public Component
{
    OBJECT_TYPE(TermsOfUseWindow)

    static constexpr std::string_view TermsOfUseAcceptedKey = "TermsOfUse_accepted";

    /// Shows one until the player accepts, and stores that. Ends at once if this device has accepted before.
    static Task<> Ask(LegalLinks links);

    static bool Accepted();
    static void SetAccepted(bool isAccepted);

    void SetLinks(LegalLinks links) { _links = std::move(links); }
    /// Fires when the player agrees; then the window switches itself off. Storing the answer is the listener's
    /// business.
    Observable<> OnAccepted() const { return _onAccepted; }

    void OpenPrivatePolicy() const;
    void OpenTermsOfUse() const;
    void AcceptReceived();

private:
    void OnEnabled() override;
    void OnDisabled() override { _disposables.Clear(); }
    Task<> ShowPage(std::string address) const;

    Ref<Label> _titleLabel;
    Ref<Label> _descriptionFirstLabel;
    Ref<Label> _descriptionSecondLabel;
    Ref<Label> _termsOfUseLabel;
    Ref<Label> _privatePolicyLabel;
    Ref<Label> _acceptLabel;
    Ref<Button> _privatePolicyButton;
    Ref<Button> _termsOfUseButton;
    Ref<Button> _acceptButton;

    LegalLinks _links;
    ReactiveCommand<> _onAccepted;
    DisposableGroup _disposables;
};
}
