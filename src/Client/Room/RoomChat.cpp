/*
 * Runs the chat corner of a room: the status, the latest lines and the entry field. Client events
 * refresh the status, and chat changes rebuild the lines. Both a rebuild and typing set
 * `_lastUseTime`, from which each late frame works out how far the lines have faded. The client
 * must hold a room object from `Init` on, since `Chat` dereferences it without a check.
 */
#include "Client/Room/RoomChat.h"

#include "Engine/Base/Format.h"
#include "Engine/Base/Text.h"
#include "Engine/Base/Time.h"
#include "Engine/Canvas/Canvas.h"
#include "Engine/Canvas/InputField.h"
#include "Engine/Input/Input.h"
#include "Engine/Reactive/Streams.h"
#include "RealtimeNetwork/RealtimeClient.h"
#include "RealtimeNetwork/Tree/NetworkPlayer.h"
#include "RealtimeNetwork/Tree/NetworkRoom.h"
#include "Runtime/Log.h"

namespace Game
{
DESCRIBE_TYPE(RoomChat, Component, FIELD(_status), FIELD(_lines), FIELD(_linesFade), FIELD(_field), FIELD(_shownLines),
              FIELD(_linesFadeAfter));

namespace
{
// Server messages stand without a nickname. Line breaks become spaces, so that one message cannot
// pose as several.
std::string LineOf(const ChatMessage& message)
{
    const std::string line = message.IsFromServer() ? message.Message : message.Nickname + ": " + message.Message;
    return Text::Replace(line, "\n", " ");
}
}

void RoomChat::Init()
{
    _field->SetCharacterLimit(ChatMessage::MaxMessageLength);
    _field->Submitted().Subscribe([this](const std::string& text) { Say(text); }).AddTo(Disposables());

    ShowLines();
    Chat().Changed().Subscribe([this] { ShowLines(); }).AddTo(Disposables());
    // Quoted, so that a stranger's control characters do not reach a terminal.
    const auto log = [](const ChatMessage& line) { Log::Info("Chat " + Json(LineOf(line)).ToText()); };
    Chat().NewMessageReceived().Subscribe(log).AddTo(Disposables());

    const RealtimeClient& client = *InputParams().Client;
    Streams::Merge(client.Ready(), client.PlayerConnectedToRoom(), client.OnPlayerCreated(), client.OnPlayerDestroyed())
        .Subscribe([this] { ShowStatus(); })
        .AddTo(Disposables());
}

void RoomChat::OnLateFrame()
{
    // Late, or the field would take the press that opens it. The press that sends finds it still shown.
    SceneObject& field = _field->GetSceneObject();
    // A press while some other field is being typed in must not open this one.
    if (Input::WasPressed("Chat") && !field.IsActive() && !Input::IsEnteringText())
    {
        field.SetActive(true);
        _field->BeginEdit();
    }
    // Hides the field as soon as editing ends, whether the text was sent or not.
    field.SetActive(_field->IsEditing());

    if (_field->IsEditing())
        _lastUseTime = Time::RealNow();
    // Subtracted as doubles and only then narrowed, since a large clock value would lose its
    // fractions as a float. With the default 12 and 13, the lines are at half strength after 12.5
    // s.
    const auto unused = static_cast<float>(Time::RealNow() - _lastUseTime);
    _linesFade->SetAlpha(1 - Math::InverseLerp(_linesFadeAfter.X, _linesFadeAfter.Y, unused));
}

SyncChat& RoomChat::Chat() const
{
    return InputParams().Client->Room().Value()->SyncChat();
}

void RoomChat::Say(const std::string& text)
{
    const RealtimeClient& client = *InputParams().Client;
    if (!client.IsInRoom())
        return; // the text stays in the field for another try
    // The room check above has to come first, as the player is dereferenced here.
    NetworkPlayer& me = *client.MyNetworkPlayer().Value();
    if (!Text::IsBlank(text))
        Chat().SendMessage(me.PlayerCustomization().CustomizationParams().Username().Value(), text);
    // Reached for blank text too: nothing is sent, but the field is emptied.
    _field->SetText({});
}

void RoomChat::ShowLines()
{
    const std::span<const ChatMessage> all = Chat().Messages();
    std::vector<std::string> lines;
    // `last` must not be asked for more than there is, hence the minimum: with 6 lines to show, 10
    // messages give the fifth to the tenth, and 4 give all four.
    for (const ChatMessage& message : all.last(std::min<size_t>(all.size(), _shownLines)))
        lines.push_back(LineOf(message));
    _lines->SetPlainText(Text::Join(lines, "\n"));
    // Any change of the chat brings faded lines back to full strength.
    _lastUseTime = Time::RealNow();
}

void RoomChat::ShowStatus()
{
    const RealtimeClient& client = *InputParams().Client;
    // The room's name is read further down only once the player is in a room.
    if (!client.IsInRoom())
        return _status->SetPlainText("Riding alone, looking for the room…");
    const int count = client.NetworkPlayers().Count();
    _status->SetPlainText(Format("{0}  ·  {1} {2}  ·  Enter to chat", client.Room().Value()->RoomInfo().RoomName, count,
                                 count == 1 ? "rider" : "riders"));
}
}
