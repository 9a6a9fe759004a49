/*
 * Fills the chat text from the provider's last messages, then appends each new one as it comes in.
 * The input field's streams drive the rest: a change redraws the character count, Enter goes
 * through OnSubmitted to the send button and on to SendMessageToChat, and the beginning and end of
 * an edit decide whether the profile opens, the window closes or writing goes on. HasNickname
 * gates both sending and writing, and the lease on the profile window keeps the two edit handlers
 * quiet while that window is open.
 */
#include "Client/UI/Chat/ChatWindow.h"

#include "Analytics/IAnalytics.h"
#include "Client/UI/Buttons/ButtonAnimation.h"
#include "Client/UI/Chat/Censurer.h"
#include "Client/UI/Lists/CustomScrollView.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/Localization/LocalizedText.h"
#include "Client/UI/Settings/Profile/UserProfileWindow.h"
#include "Engine/Base/Text.h"
#include "Engine/Canvas/InputField.h"
#include "Engine/Input/Input.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Shared/User/Parts/UserProfileSettings.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(ChatWindow, Window, FIELD(_scrollRect), FIELD(_chatText), FIELD(_emptyHint), FIELD(_audienceLabel),
              FIELD(_inputField), FIELD(_placeholder), FIELD(_inputCountLimitLabel), FIELD(_sendButton),
              FIELD(_appearTween));

namespace
{
// Returns the property itself, so that callers can read it now or subscribe to it.
const ReadOnlyProperty<bool>& HasNickname()
{
    return Window::Client().User->ProfileSettings().HasNickBeenChanged();
}

Censurer CensurerOf(const WebContent::ChatSettings& settings)
{
    std::vector<std::string> words;
    for (const auto& entry : settings.CensuredWords)
        words.emplace_back(entry.Word);
    return {words, U'*'};
}
}

void ChatWindow::Init()
{
    // The content is read through a reference, so the limit below comes from the settings as they
    // are when the window opens.
    const WebContent::ChatSettings& settings = *Client().Content->ChatSettings;
    const ChatProvider chat(Client().RealtimeClient);
    RestartSafe(_appearTween);

    DisplayLastMessages();
    // The history may come after the window has opened. DisplayLastMessages clears the text first,
    // so nothing is shown twice.
    chat.HistoryReceived().Subscribe([this] { DisplayLastMessages(); }).AddTo(Disposables());
    chat.NewMessageReceived().Subscribe([this](const ChatMessage& sent) { DisplayMessage(sent); }).AddTo(Disposables());
    chat.CurrentAudience().Subscribe([this](const auto& audience) { ShowAudience(audience); }).AddTo(Disposables());

    _inputField->SetCharacterLimit(settings.MessageLenghtLimit);
    // Comes after the limit is set, because ShowCount reads it back from the field: an empty field
    // with a limit of 100 gives "0/100".
    ShowCount(_inputField->GetText());
    _inputField->Changed().Subscribe([this](const std::string& text) { ShowCount(text); }).AddTo(Disposables());
    _inputField->Submitted().Subscribe([this](const std::string& text) { OnSubmitted(text); }).AddTo(Disposables());
    _inputField->EditEnded().Subscribe([this] { OnEndEdit(); }).AddTo(Disposables());
    // Editing begins again whether or not anything was sent. Without a nickname nothing is sent,
    // and it is this new edit that leads to the profile.
    OnClick(_sendButton, [this] {
        SendMessageToChat(_inputField->GetText());
        _inputField->BeginEdit();
    });
    HasNickname()
        .Subscribe([this](bool has) { _placeholder->SetKey(has ? "chat_placeholder" : "chat_choose_nickname"); })
        .AddTo(Disposables());
    // Without a nickname too: whoever types at once is asked for one only after that, and finds the text again.
    _inputField->BeginEdit();
    // Subscribed after the first BeginEdit, so that an edit reported during that call does not
    // open the profile.
    _inputField->EditBegun().Subscribe([this] { OnStartEdit(); }).AddTo(Disposables());

    Client().Analytics->SendChatStateChange(true);
    AtDispose([] { Client().Analytics->SendChatStateChange(false); });
}

void ChatWindow::ShowAudience(const std::optional<ChatProvider::Audience>& audience)
{
    const LocalizationSystem& phrases = *Client().LocalizationSystem;
    // The former phrase must let go of the label before another is bound to it.
    _audienceText.Dispose();
    _audienceText = audience ? phrases.Localize(_audienceLabel, "chat_room", {audience->RoomName, audience->RiderCount})
                             : phrases.Localize(_audienceLabel, "chat_no_room");
    _audienceText.AddTo(Disposables());
}

void ChatWindow::DisplayLastMessages()
{
    _chatText->SetText({});
    // DisplayMessage switches the hint off again, so it stays only if the loop finds no message.
    _emptyHint->SetActive(true);
    const int limit = Client().Content->ChatSettings->StoredMessagesLimit;
    for (const ChatMessage& message : ChatProvider(Client().RealtimeClient).LastMessages(limit))
        DisplayMessage(message);
}

void ChatWindow::DisplayMessage(const ChatMessage& message)
{
    const std::string& before = _chatText->GetText();
    // The line break goes between messages only: "a" is followed by "a\nb". The whole string is
    // built before SetText replaces the text that `before` refers to.
    _chatText->SetText(before + (before.empty() ? "" : "\n") + ChatProvider::Formatted(message));
    _emptyHint->SetActive(false);
    _scrollRect->ScrollToBottom();
}

void ChatWindow::ShowCount(std::string_view text) const
{
    _inputCountLimitLabel->SetText(Format("{0}/{1}", Text::CharacterCount(text), _inputField->CharacterLimit()));
}

void ChatWindow::OnSubmitted(std::string_view text)
{
    // Checked before the blank text, so that Enter in an empty field does not close the window on
    // a player without a nickname.
    if (!HasNickname().Value())
        return; // the end of the edit asks for one
    if (Text::IsBlank(text))
        OnHardwareCloseButtonClicked();
    else
        ClickByKey(*_sendButton);
}

void ChatWindow::OnStartEdit()
{
    // The lease also stops a second profile from opening over the first.
    if (HasNickname().Value() || _profileWindow)
        return;
    const auto profile = Client().WindowManager->Show<UserProfileWindow>(InputParams()).AddTo(Disposables());
    _profileWindow = profile;
    // A frame later, or the field would take the key that has closed the profile.
    profile.OnClosed()
        .SwitchToLatest([] { return Streams::FrameTimer(1); })
        .Subscribe([this] { WriteIfNamed(); })
        .AddTo(Disposables());
    profile->OpenChangeNickNameWindow();
}

void ChatWindow::WriteIfNamed() const
{
    // Without this check, closing the profile with no nickname chosen would begin an edit, and
    // OnStartEdit would open the profile again.
    if (HasNickname().Value())
        _inputField->BeginEdit();
}

void ChatWindow::OnEndEdit()
{
    // Enter and Escape belong to the profile while it is open, and must not close the chat or take
    // the keyboard back.
    if (_profileWindow)
        return;
    // The end of an edit comes without its cause, so the keystrokes are searched for it. If
    // neither key is among them, the field is left alone.
    const auto wasTyped = [](Key key) { return std::ranges::count(Input::Keystrokes(), key, &Keystroke::Key) > 0; };
    if (wasTyped(Key::Escape))
        OnHardwareCloseButtonClicked();
    else if (wasTyped(Key::Enter))
        _inputField->BeginEdit();
}

void ChatWindow::SendMessageToChat(std::string_view text) const
{
    // Checked here as well, because a click on the button does not pass through OnSubmitted.
    if (Text::IsBlank(text) || !HasNickname().Value())
        return;
    const std::string message = CensurerOf(*Client().Content->ChatSettings).Censure(Text::Trim(text));
    // Outside a room the text stays in the field for another try.
    if (ChatProvider(Client().RealtimeClient).SendMessage(Client().User->Username().Value(), message))
        _inputField->SetText({});
}
}
