#include "Client/EntryPoints/BotsEntryPoint.h"

#include "Client/AuthSystem/AuthClient.h"
#include "Client/AuthSystem/BuildInfoSettings.h"
#include "Client/Loading/RegionChoice.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Engine/Base/Random.h"
#include "Engine/Base/Time.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Scene/Instantiate.h"
#include "RealtimeNetwork/Tree/NetworkPlayer.h"
#include "RealtimeNetwork/Tree/NetworkRoom.h"
#include "Runtime/Build/BuildInfo.h"
#include "Runtime/BuildParameter.h"
#include "Runtime/Log.h"
#include "WebContent/Content.h"

#include <map>

namespace Game
{
DESCRIBE_TYPE(BotsEntryPoint, Component, FIELD(_botsCount), FIELD(_maxBotsInRoomCount), FIELD(_orleansIP),
              FIELD(_realtimePort), FIELD(_realtimeWWWPort), FIELD(_clientTemplate));

namespace
{
/// The rooms do not ask who a bot is.
constexpr const char* UserId = "1111111111";
}

BotsEntryPoint::BotsEntryPoint() = default;
BotsEntryPoint::~BotsEntryPoint() = default;

void BotsEntryPoint::OnStarted()
{
    constexpr float SecondsBetweenReports = 5;
    Streams::Interval(SecondsBetweenReports, Clock::Real).Subscribe([this] { Report(); }).AddTo(_subscriptions);
    InitInternal();
}

void BotsEntryPoint::ReadCommandLine()
{
    const auto number = [](int& setting) {
        return [&setting](int value) {
            if (value > 0)
                setting = value;
        };
    };
    const auto text = [](std::string& setting) {
        return [&setting](const std::string& value) {
            if (!value.empty())
                setting = value;
        };
    };
    const BuildParameter parameters[] = {
        StringBuildParameter("authUrl", text(_authUrl)),
        IntBuildParameter("botsCount", number(_botsCount)),
        StringBuildParameter("orleansServerIP", text(_orleansIP)),
        IntBuildParameter("realtimePort", number(_realtimePort)),
        IntBuildParameter("realtimeWWWPort", number(_realtimeWWWPort)),
        StringBuildParameter("roomId", text(_roomId)),
    };
    BuildParametersParser::ParseCommandLineArguments(parameters);
}

Task<> BotsEntryPoint::InitInternal()
{
    const Task<> buildInfo = VarnholtBuildInfo::Init();
    co_await buildInfo;
    ReadCommandLine();
    if (!_authUrl.empty())
    {
        const Task<> search = FindServer();
        co_await search;
    }
    Log::Info(Format("authUrl: '{0}'", _authUrl));
    Log::Info(Format("realtimeIP: '{0}', realtimePort: {1}, realtimeWWWPort: {2}, roomId: {3}", _orleansIP,
                     _realtimePort, _realtimeWWWPort, _roomId));
    Log::Info(Format("Bots count: {0}", _botsCount));
    _content = Content::LoadShipped();
    Log::Info("Content deserialized");

    const Task<> rooms = FindRooms();
    co_await rooms;
    for (int bot = 0; bot < _botsCount; ++bot)
    {
        const Ref<RealtimeClient> client = AddClient();
        const Task<> link = Connect(client);
        co_await link;
        const Task<bool> join = JoinAnyRoom(client);
        if (!co_await join)
        {
            Log::Error(Format("Only {0} of {1} bots have found a room", bot, _botsCount));
            co_return;
        }
        _realtimeClients.push_back(client);
        client->PlayerConnectedToRoom()
            .SkipCurrent()
            .When(false)
            .Subscribe([this] { ++_lostLinks; })
            .AddTo(_subscriptions);
        client->StartDoReconnect();
    }
}

Task<> BotsEntryPoint::FindServer()
{
    AuthClient service({_authUrl}, VarnholtBuildInfo::Instance()->BuildNumber, nullptr);
    const Task<AuthResponse> signIn = service.AuthUntilSuccess();
    const AuthResponse answer = co_await signIn;
    const Task<RealtimeConfigResponse> request =
        service.GetRealtimeConfigAsync(LocalizationSystem::Code(), answer.MetaServerIP, answer.ServerKey, UserId);
    const RealtimeConfigResponse config = co_await request;
    const Task<std::optional<RegionChoice::Region>> choice = RegionChoice::GetBestRegion(config.Regions);
    const std::optional<RegionChoice::Region> region = co_await choice;
    if (!region)
        co_return;
    _orleansIP = region->OrleansServerIP;
    _realtimePort = region->OrleansServerPortRealtime;
    _realtimeWWWPort = region->OrleansServerPort;
}

Ref<RealtimeClient> BotsEntryPoint::AddClient()
{
    const Ref<RealtimeClient> client = &Instantiate(*_clientTemplate, {.Parent = &GetSceneObject()});
    client->OnPlayerCreated()
        .Subscribe([this, client](const Ref<NetworkPlayer>& player) {
            if (player && player->IsMy() && player->Id() > 0)
                InstantiateNetworkPlayer(*player);
        })
        .AddTo(_subscriptions);
    client->OnPlayerDestroyed()
        .Subscribe([this](const Ref<NetworkPlayer>& player) { DestroyNetworkPlayer(player); })
        .AddTo(_subscriptions);
    return client;
}

Task<> BotsEntryPoint::Connect(Ref<RealtimeClient> client) const
{
    constexpr bool BlockOtherPlayersSpawn = true;
    return client->Connect(_orleansIP, _realtimePort, _realtimeWWWPort, UserId, BlockOtherPlayersSpawn);
}

Task<> BotsEntryPoint::FindRooms()
{
    constexpr int SpareRooms = 2;
    const Ref<RealtimeClient> lobby = AddClient();
    const Task<> link = Connect(lobby);
    co_await link;
    const Task<std::optional<std::vector<RoomInfo>>> list = lobby->GetRoomList();
    _roomInfos = (co_await list).value_or(std::vector<RoomInfo>());
    const size_t needed = _botsCount / _maxBotsInRoomCount + SpareRooms;
    for (size_t count = _roomInfos.size(); count < needed; ++count)
    {
        const Task<> addition = AddRoom(lobby);
        co_await addition;
    }
    lobby->GetSceneObject().Destroy();
}

Task<> BotsEntryPoint::AddRoom(Ref<RealtimeClient> client)
{
    const RealtimeClient::RoomResult creation =
        client->CreateRoom(BuildInfoSettings::LoadInstance()->WorldSceneAddress());
    if (const std::optional<RoomInfo> room = co_await creation)
        _roomInfos.push_back(*room);
}

Task<bool> BotsEntryPoint::JoinAnyRoom(Ref<RealtimeClient> client)
{
    if (_botsInRoom == _maxBotsInRoomCount)
    {
        ++_room;
        _botsInRoom = 0;
    }
    while (true)
    {
        if (_room == _roomInfos.size())
        {
            const Task<> addition = AddRoom(client);
            co_await addition;
        }
        if (_room == _roomInfos.size())
            co_return false;
        _roomId = _roomInfos[_room].RoomId;
        const RealtimeClient::RoomResult join = client->JoinRoom(_roomId);
        if (co_await join)
        {
            ++_botsInRoom;
            co_return true;
        }
        // Others have filled it.
        ++_room;
        _botsInRoom = 0;
    }
}

void BotsEntryPoint::InstantiateNetworkPlayer(NetworkPlayer& player)
{
    constexpr int SlowestBot = 5;
    constexpr int FastestBot = 20;
    const auto& bikes = _content->Bikes;
    const WebContent::Bikes& bike = *(bikes.begin() + Random::Shared().Range(0, static_cast<int>(bikes.size())));
    player.PlayerCustomization().CustomizationParams().UpdateParams(bike.Id, 0, 0, 0, 0, "");
    SyncBotTransform(_spawnedBots.emplace_back(
        Bot{.NetworkPlayer = &player, .Velocity = static_cast<float>(Random::Shared().Range(SlowestBot, FastestBot))}));
}

void BotsEntryPoint::DestroyNetworkPlayer(const Ref<NetworkPlayer>& player)
{
    std::erase_if(_spawnedBots, [&](const Bot& bot) { return bot.NetworkPlayer == player; });
}

void BotsEntryPoint::SyncBotTransform(Bot& bot)
{
    constexpr float LongestStep = 0.1f;
    bot.Position += Vector3::Forward * std::min(bot.Velocity * Time::Delta(), LongestStep);
    bot.NetworkPlayer->GetTransform().SetPosition(bot.Position);
}

void BotsEntryPoint::OnFrame()
{
    for (Bot& bot : _spawnedBots)
        SyncBotTransform(bot);
}

void BotsEntryPoint::Report()
{
    std::map<std::string, int> botsByRoom;
    for (const Ref<RealtimeClient>& client : _realtimeClients)
        if (client && client->IsInRoom())
            ++botsByRoom[client->Room().Value()->RoomInfo().RoomId];
    int connected = 0;
    int most = 0;
    for (const auto& [room, bots] : botsByRoom)
    {
        connected += bots;
        most = std::max(most, bots);
    }
    const std::string report = Format("{0} of {1} bots are connected, {2} lost; {3} rooms, up to {4} in one", connected,
                                      _botsCount, _lostLinks, botsByRoom.size(), most);
    if (std::exchange(_report, report) != report)
        Log::Info(report);
}
}
