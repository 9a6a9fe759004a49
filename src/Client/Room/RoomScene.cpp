// What brings the scene "Room" to life: a street to ride in with whoever else is there, without sign-in or game data.

#include "Client/AuthSystem/BuildInfoSettings.h"
#include "Client/Room/OwnRiderSender.h"
#include "Client/Room/RemoteRiders.h"
#include "Client/Room/ShapeBike.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Random.h"
#include "Engine/Base/Text.h"
#include "Engine/Base/Time.h"
#include "Engine/Canvas/InputField.h"
#include "Engine/Host/CommandLine.h"
#include "Engine/Input/Input.h"
#include "Engine/Net/Http.h"
#include "Engine/Net/SecureRandom.h"
#include "Engine/Tasks/Waits.h"
#include "MetaNetwork/AuthResponses.h"
#include "RealtimeNetwork/RealtimeClient.h"
#include "RealtimeNetwork/Tree/NetworkRoom.h"
#include "Runtime/Log.h"

namespace Game
{
namespace
{
// Optional; without it the scene makes up a name with a random number.
const CommandLineOption nameOption("--name", "NAME", "what the others read over your bike in the scene Room");

/// Rides on the flat by the keys, with the camera behind it.
class RoomRider final : public Component
{
    OBJECT_TYPE(RoomRider)

    ShapeBike& Bike() const { return *_bike; }

private:
    void OnFrame() override
    {
        const float throttle = Input::Axis("Vertical");
        // Forward and reverse have their own top speeds: half throttle ahead asks for 8 m/s, and
        // full reverse for -3 m/s.
        const float wanted = throttle * (throttle > 0 ? _topSpeed : _reverseSpeed);
        // Speed changes by at most 9 m/s each second, so reaching 16 m/s from a stand takes about
        // 1.8 s.
        _speed = Math::MoveTowards(_speed, wanted, _acceleration * Time::Delta());
        // Steering grows with speed, so a bike that stands cannot turn on the spot. At 1.5 m/s it
        // has half its effect, from 3 m/s on all of it, and in reverse the sign flips.
        const float steering = Input::Axis("Horizontal") * std::clamp(_speed / _reverseSpeed, -1.f, 1.f);
        // The lean also grows with speed: full steering at 8 m/s aims for 20 degrees, which takes
        // a quarter of a second at the turn rate.
        _lean = Math::MoveTowards(_lean, steering * _steepestLean * _speed / _topSpeed, _turnRate * Time::Delta());

        Transform& own = GetTransform();
        // Turned before it is moved, so that the step below already follows the new heading.
        own.SetRotation(own.Rotation() * Quaternion::FromEuler(0, steering * _turnRate * Time::Delta(), 0));
        own.SetPosition(own.Position() + own.Forward() * _speed * Time::Delta());
        // The lean goes to the bike's transform and stays out of the heading, which is built up
        // from turns about the vertical axis only.
        _bike->GetTransform().SetLocalRotation(Quaternion::FromEuler(0, 0, -_lean));
        _bike->Roll(_speed);
    }

    Ref<ShapeBike> _bike;
    // Metres, degrees and seconds.
    float _topSpeed = 16;
    float _reverseSpeed = 3;
    float _acceleration = 9;
    // Degrees per second, used both for turning and for how quickly the lean changes.
    float _turnRate = 80;
    float _steepestLean = 40;

    float _speed = 0;
    float _lean = 0;
};
DESCRIBE_TYPE(RoomRider, Component, FIELD(_bike), FIELD(_topSpeed), FIELD(_reverseSpeed), FIELD(_acceleration),
              FIELD(_turnRate), FIELD(_steepestLean));

// Ties the parts of the scene together: it names and places the local rider, starts the helpers,
// connects the chat and then looks for a room. `OnLateFrame` handles the chat key and the status,
// and riding goes on whether or not a room is found.
class RoomScene final : public Component
{
    OBJECT_TYPE(RoomScene)

private:
    void OnStarted() override
    {
        // Chosen first, since the paint, the sender and the chat below all use it.
        _name = nameOption.Value().value_or(Format("Rider {0}", Random::Shared().Range(10, 100)));
        // Each axis is drawn from -1 to 1 and then stretched: -0.5 and 0.25 become 1.5 m to one
        // side and 2 m along the street.
        const Vector2 spot =
            Scale(Vector2{Random::Shared().Range(-1.f, 1.f), Random::Shared().Range(-1.f, 1.f)}, _startArea);
        _rider->GetTransform().SetPosition(_rider->GetTransform().Position() + Vector3::FromXZ(spot));
        // Remote views paint from the synchronised name in the same way, so the paint follows from
        // the name on both sides.
        _rider->Bike().PaintFor(_name);

        _others->Init({.Client = _client}).AddTo(_parts);
        _sender->Init({.Client = _client, .Rider = &_rider->Bike().GetTransform(), .Name = _name}).AddTo(_parts);

        _chatLine->SetCharacterLimit(ChatMessage::MaxMessageLength);
        _chatLine->Submitted().Subscribe([this](const std::string& text) { Say(text); }).AddTo(_parts);
        Chat().Changed().Subscribe([this] { ShowChat(); }).AddTo(_parts);
        Chat()
            .NewMessageReceived()
            .Subscribe([](const ChatMessage& line) { Log::Info("Chat " + Json(LineOf(line)).ToText()); })
            .AddTo(_parts);
        const Ref<BuildInfoSettings> servers = BuildInfoSettings::LoadInstance();
        // The first configured address wins; a local realm is started only if there is none.
        Join(servers->AuthUrls.empty() ? servers->StartLocalRealm() : servers->AuthUrls.front()).AddTo(_parts);
    }

    void OnLateFrame() override
    {
        // Late, or the field would take the press that opens it; and the press that sends must not open it again.
        if (Input::WasPressed(Key::Enter) && !_wasTyping)
            _chatLine->BeginEdit();
        // Stored last, so that the check above sees the state of the previous frame.
        _wasTyping = _chatLine->IsEditing();

        const int count = _client->NetworkPlayers().Count();
        // Both are needed before the name of the room is read.
        const bool isInRoom = _client->Ready().Value() && _client->PlayerConnectedToRoom().Value();
        _status->SetPlainText(isInRoom ? Format("{0}  ·  {1} {2}", _client->Room().Value()->RoomInfo().RoomName, count,
                                                count == 1 ? "rider" : "riders")
                                       : "Riding alone, looking for the room…");
    }

    // Asks the realm for its rooms until it offers one, then joins the first. The address is taken
    // by value because the coroutine goes on after the caller's expression has ended.
    Task<> Join(std::string realm)
    {
        // Nothing is put between the two, so the address must end with a slash.
        const HttpRequest request{.Url = realm + "getRealmList.php"};
        while (true)
        {
            const HttpResponse answer = co_await Http::Fetch(request);
            // A failed request and an unreadable body both end as an empty optional, and so as
            // another try.
            const auto list =
                answer.IsSuccess() ? Realtime::TryFromJson<RealtimeRoomsConfigResponse>(answer.Body) : std::nullopt;
            if (list && list->IsValid())
            {
                // Checked as valid above, before the front of the list is taken. Each join uses a
                // fresh random id.
                _client->JoinRoom(list->RealmList.front(), SecureRandom::Guid());
                co_return _client->StartDoReconnect();
            }
            Log::Info(Format("No room is on offer at {0}", realm));
            // The pause starts after the answer, so a slow server is asked less often than every
            // two seconds.
            co_await RealDelay(_askAgainSeconds);
        }
    }

    // `OnStarted` calls this before any room is joined, so the client must already hold a room
    // object by then.
    SyncChat& Chat() const { return _client->Room().Value()->SyncChat(); }

    void Say(const std::string& text)
    {
        // Blank text is not sent, but the field is cleared all the same.
        if (!Text::IsBlank(text))
            Chat().SendMessage(_name, text);
        _chatLine->SetText({});
    }

    static std::string LineOf(const ChatMessage& message)
    {
        const std::string line = message.IsFromServer() ? message.Message : message.Nickname + ": " + message.Message;
        return Text::Replace(line, "\n", " ");
    }

    void ShowChat()
    {
        const std::span<const ChatMessage> all = Chat().Messages();
        std::vector<std::string> lines;
        // Capped by the number of messages, since `last` must not go beyond the span: of 9
        // messages, the third to the ninth are shown.
        for (const ChatMessage& message : all.last(std::min<size_t>(all.size(), _shownLines)))
            lines.push_back(LineOf(message));
        _chat->SetPlainText(Text::Join(lines, "\n"));
    }

    Ref<RealtimeClient> _client;
    Ref<RoomRider> _rider;
    Ref<RemoteRiders> _others;
    Ref<OwnRiderSender> _sender;
    Ref<Label> _status;
    Ref<Label> _chat;
    Ref<InputField> _chatLine;
    float _askAgainSeconds = 2;
    int _shownLines = 7;
    /// Metres to either side, and ahead or behind, so that players do not start inside each other.
    Vector2 _startArea{3, 8};

    std::string _name;
    bool _wasTyping = false;
    // Holds the helpers, the subscriptions and the search for a room. Declared last, it is
    // destroyed before the other members, which the callbacks use.
    DisposableGroup _parts;
};
// The name, the typing flag and the group are left out, being the state of a run and not settings.
DESCRIBE_TYPE(RoomScene, Component, FIELD(_client), FIELD(_rider), FIELD(_others), FIELD(_sender), FIELD(_status),
              FIELD(_chat), FIELD(_chatLine), FIELD(_askAgainSeconds), FIELD(_shownLines),
              FIELD(_startArea));
}
}
