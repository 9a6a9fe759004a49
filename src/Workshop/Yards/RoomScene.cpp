// What brings the scene "Room" to life: the town to ride in with whoever else is there, without sign-in or game data.

#include "Client/AuthSystem/BuildInfoSettings.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Player/FreeRide.h"
#include "Client/Room/OwnRiderSender.h"
#include "Client/Room/RemoteRiders.h"
#include "Client/Room/RoomChat.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Random.h"
#include "Engine/Host/CommandLine.h"
#include "Engine/Net/Http.h"
#include "Engine/Net/SecureRandom.h"
#include "Engine/Tasks/Waits.h"
#include "MetaNetwork/AuthResponses.h"
#include "RealtimeNetwork/RealtimeClient.h"
#include "Runtime/Log.h"
#include "Runtime/TemplatePool.h"

namespace Game
{
namespace
{
const CommandLineOption nameOption("--name", "NAME", "what the others read over your bike in the scene Room");

/// The ride starts near its object.
class RoomScene final : public Component
{
    OBJECT_TYPE(RoomScene)

private:
    void OnStarted() override
    {
        Random& random = Random::Shared();
        const Vector2 spot = Scale(Vector2{random.Range(-1.f, 1.f), random.Range(-1.f, 1.f)}, _startArea);
        _ride->Init({.Position = GetTransform().Position() + Vector3::FromXZ(spot)}).AddTo(_parts);
        _ride->ChangeBike(*_bike);

        const std::string name = nameOption.Value().value_or(Format("Rider {0}", random.Range(10, 100)));
        _sender->Init({.Client = _client, .Physics = &_ride->Bike().Value()->Physics(), .Name = name}).AddTo(_parts);
        _others->Init({.Client = _client, .Pool = &GetSceneObject().AddComponent<TemplatePool>()}).AddTo(_parts);
        _chat->Init({.Client = _client}).AddTo(_parts);

        const Ref<BuildInfoSettings> servers = BuildInfoSettings::LoadInstance();
        Join(servers->AuthUrls.empty() ? servers->StartLocalRealm() : servers->AuthUrls.front()).AddTo(_parts);
    }

    Task<> Join(std::string realm)
    {
        const HttpRequest request{.Url = realm + "getRealmList.php"};
        while (true)
        {
            const HttpResponse answer = co_await Http::Fetch(request);
            const auto list =
                answer.IsSuccess() ? Realtime::TryFromJson<RealtimeRoomsConfigResponse>(answer.Body) : std::nullopt;
            if (list && list->IsValid())
            {
                _client->JoinRoom(list->RealmList.front(), SecureRandom::Guid());
                co_return _client->StartDoReconnect();
            }
            Log::Info(Format("No room is on offer at {0}", realm));
            co_await RealDelay(_askAgainSeconds);
        }
    }

    Ref<RealtimeClient> _client;
    Ref<FreeRide> _ride;
    /// A template.
    Ref<PlayerBike> _bike;
    Ref<OwnRiderSender> _sender;
    Ref<RemoteRiders> _others;
    Ref<RoomChat> _chat;
    float _askAgainSeconds = 2;
    /// Metres to either side, and ahead or behind, so that players do not start inside each other.
    Vector2 _startArea{6, 8};

    DisposableGroup _parts;
};
DESCRIBE_TYPE(RoomScene, Component, FIELD(_client), FIELD(_ride), FIELD(_bike), FIELD(_sender), FIELD(_others),
              FIELD(_chat), FIELD(_askAgainSeconds), FIELD(_startArea));
}
}
