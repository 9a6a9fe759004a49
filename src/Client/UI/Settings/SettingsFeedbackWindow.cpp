#include "Client/UI/Settings/SettingsFeedbackWindow.h"

#include "Client/AuthSystem/EnvironmentData.h"
#include "Client/UI/Widgets/LoaderView.h"
#include "Engine/Canvas/InputField.h"
#include "Engine/Net/Mail.h"
#include "Engine/Scene/Catalogue.h"
#include "Engine/Tasks/CompletionSource.h"
#include "Runtime/Log.h"
#include "Shared/User/User.h"

namespace Game
{
DESCRIBE_TYPE(SettingsFeedbackWindow, Window, FIELD(_messageInputField), FIELD(_warningText), FIELD(_confirmButton),
              FIELD(_cancelButton));

namespace
{
std::optional<FeedbackMailbox> Mailbox()
{
    return Catalogue::Get<EnvironmentData>("settings/EnvironmentData")->Feedback;
}

/// Gives what went wrong; empty if the server has taken the mail.
Task<std::string> SendMail(const FeedbackMailbox& mailbox, const User& user, const std::string& text)
{
    const char* const password = std::getenv(FeedbackMailbox::PasswordVariable);
    const std::string& name = user.Username().Value();
    const CompletionSource<std::string> outcome;
    try
    {
        Mail::Send({.Host = mailbox.Host,
                    .Port = mailbox.Port,
                    .UserName = mailbox.Address,
                    .Password = password ? password : "",
                    .TrustedCertificates = mailbox.TrustedCertificates},
                   {.FromAddress = mailbox.Address,
                    .FromName = name,
                    .ToAddress = mailbox.Address,
                    .Subject = "Feedback",
                    .Body = Format("Feedback: {0} {1} User Name = {2} {3} User id = {4}", text, "\n", name, "\n",
                                   user.UserId())},
                   [outcome](const std::string& error) { outcome.SetResult(error); });
    }
    catch (const std::invalid_argument& error)
    {
        outcome.SetResult(error.what());
    }
    return outcome.GetTask();
}
}

void SettingsFeedbackWindow::Init()
{
    _isSending = false;
    _messageInputField->SetText({});
    _messageInputField->SetInteractable(Mailbox().has_value());
    _messageInputField->Changed().Subscribe([this] { RefreshConfirmButton(); }).AddTo(Disposables());
    RefreshConfirmButton();
    Warn(Mailbox() ? "" : "settings_main_feedbackwindow_noserver");

    OnClick(_confirmButton, [this] { Send().AddTo(Disposables()); });
    OnClick(_cancelButton, [this] { Close(); });
}

void SettingsFeedbackWindow::RefreshConfirmButton() const
{
    _confirmButton->SetInteractable(!_messageInputField->GetText().empty() && !_isSending);
}

void SettingsFeedbackWindow::Warn(std::string_view key)
{
    _warningText->GetSceneObject().SetActive(!key.empty());
    Localize(_warningText, key);
}

Task<> SettingsFeedbackWindow::Send()
{
    _isSending = true;
    RefreshConfirmButton();
    DisposableGroup loader;
    LoaderView::Cover(_confirmButton->GetSceneObject()).AddTo(loader);
    const Task<std::string> sending = SendMail(Mailbox().value(), *Client().User, _messageInputField->GetText());
    const std::string error = co_await sending;

    if (error.empty())
    {
        _onSentFeedback.Execute();
        Close();
        co_return;
    }
    Log::Info("The feedback could not be sent: " + error);
    Warn("settings_main_feedbackwindow_failed");
    _isSending = false;
    RefreshConfirmButton();
}
}
