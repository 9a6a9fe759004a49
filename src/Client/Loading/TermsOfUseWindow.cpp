/*
 * Asks for consent once per device and lets the caller wait for it. `Ask` creates the window,
 * hands it the links and sleeps until the accept button fires `OnAccepted`; only then is the
 * answer stored, so a game closed earlier asks again.
 */
#include "Client/Loading/TermsOfUseWindow.h"

#include "Client/Loading/CachedLocalization.h"
#include "Engine/Canvas/Button.h"
#include "Engine/Canvas/Label.h"
#include "Engine/Device/Device.h"
#include "Engine/Device/Preferences.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Scene/Instantiate.h"
#include "Engine/Tasks/Waits.h"

namespace Game
{
DESCRIBE_TYPE(TermsOfUseWindow, Component, FIELD(_titleLabel), FIELD(_descriptionFirstLabel),
              FIELD(_descriptionSecondLabel), FIELD(_termsOfUseLabel), FIELD(_privatePolicyLabel), FIELD(_acceptLabel),
              FIELD(_privatePolicyButton), FIELD(_termsOfUseButton), FIELD(_acceptButton));

Task<> TermsOfUseWindow::Ask(LegalLinks links)
{
    if (Accepted())
        co_return;
    const Ref<TermsOfUseWindow> window =
        &Instantiate(*Catalogue::Get<TermsOfUseWindow>("templates/ui/TermsOfUseWindow"));
    // Ties the removal of the window to the end of this coroutine, so that it also goes when the
    // wait ends in an exception.
    DisposableSlot shown;
    shown = Disposable::FromAction([window] {
        if (window)
            window->GetSceneObject().Destroy();
    });
    window->SetLinks(std::move(links));
    co_await FirstValue(window->OnAccepted());
    SetAccepted(true);
}

bool TermsOfUseWindow::Accepted()
{
    return Preferences::GetInt(TermsOfUseAcceptedKey) == 1;
}

void TermsOfUseWindow::SetAccepted(bool isAccepted)
{
    Preferences::SetInt(TermsOfUseAcceptedKey, isAccepted ? 1 : 0);
    Preferences::Save();
}

void TermsOfUseWindow::OnEnabled()
{
    // These last until `OnDisabled` clears the group. Without that, a window switched on again
    // would react twice to a click.
    _acceptButton->Clicked().Subscribe([this] { AcceptReceived(); }).AddTo(_disposables);
    _privatePolicyButton->Clicked().Subscribe([this] { OpenPrivatePolicy(); }).AddTo(_disposables);
    _termsOfUseButton->Clicked().Subscribe([this] { OpenTermsOfUse(); }).AddTo(_disposables);

    _titleLabel->SetText(CachedLocalization::Localize("gdpr_title"));
    _descriptionFirstLabel->SetText(CachedLocalization::Localize("gdpr_text_1"));
    _descriptionSecondLabel->SetText(CachedLocalization::Localize("gdpr_text_2"));
    _termsOfUseLabel->SetText(CachedLocalization::Localize("gdpr_link_terms"));
    _privatePolicyLabel->SetText(CachedLocalization::Localize("gdpr_link_policy"));
    _acceptLabel->SetText(CachedLocalization::Localize("gdpr_ok_btn"));
}

void TermsOfUseWindow::OpenPrivatePolicy() const
{
    // Nobody waits for the task. The address is passed by value, so the coroutine has its own
    // copy.
    ShowPage(_links.PrivatePolicy);
}

void TermsOfUseWindow::OpenTermsOfUse() const
{
    ShowPage(_links.TermsOfUse);
}

/// Without a browser the address can at least be read.
Task<> TermsOfUseWindow::ShowPage(std::string address) const
{
    const Task<bool> opening = Device::OpenUrl(address);
    if (!co_await opening)
        _descriptionSecondLabel->SetPlainText(address);
}

void TermsOfUseWindow::AcceptReceived()
{
    // The event may wake `Ask`, which destroys this window. The reference is therefore taken
    // beforehand and tested afterwards, and no member is touched after the call.
    const Ref<SceneObject> window = &GetSceneObject();
    _onAccepted.Execute();
    if (window)
        window->SetActive(false);
}
}
