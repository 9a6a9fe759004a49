#include "Client/UI/Settings/Rooms/SelectShardWindow.h"

#include "Client/AuthSystem/AuthClient.h"
#include "Client/UI/Localization/LocalizationSystem.h"
#include "Client/UI/Localization/TextLabelExtensions.h"
#include "Client/UI/Notices/NotificationWindow.h"
#include "Client/UI/Settings/LanguageSettingsWindow.h"
#include "Client/UI/Timers/Timer.h"
#include "Client/UI/Widgets/LoaderView.h"
#include "Client/UI/Windows/QuestionWindow.h"
#include "Engine/Tasks/Waits.h"
#include "RealtimeNetwork/RealtimeClient.h"
#include "RealtimeNetwork/Tree/NetworkRoom.h"
#include "Shared/User/Parts/UserSettings.h"
#include "Shared/User/User.h"
#include "WebContent/Content.h"

namespace Game
{
DESCRIBE_TYPE(ShardItemSlotView, SelectableItemSlot, FIELD(_nameLabel), FIELD(_connectedPlayersAmountLabel),
              FIELD(_pingLabel), FIELD(_signalLooks));
DESCRIBE_TYPE(SelectShardWindow, Window, FIELD(_rooms), FIELD(_emptyHint), FIELD(_loaderAnchor),
              FIELD(_languageFilterButton), FIELD(_languageFilterButtonLabel), FIELD(_connectButton),
              FIELD(_connectLabel), FIELD(_timer));

namespace
{
constexpr int PingTimeoutMilliseconds = 2000;
constexpr const char* ServerUnavailableLocalizationKey = "settings_server_err_serverunavailable";
constexpr const char* OnlineLimitReachedLocalizationKey = "settings_server_err_onlinelimit";

const RoomInfo& CurrentRoom()
{
    return Window::Client().RealtimeClient->Room().Value()->RoomInfo();
}

Task<std::optional<bool>> TellOf(const char* textKey)
{
    return QuestionWindow::Ask({.TitleKey = "settings_server_err_title", .TextKey = textKey});
}

/// Each server once, however many of the rooms it has.
Task<> Ping(std::vector<ListedRoom>& rooms)
{
    OrderedMap<std::string, std::string> servers;
    for (const ListedRoom& room : rooms)
        servers.Set(room.RoomInfoConfig.OrleansServerIP, room.RoomInfoConfig.OrleansServerIP);
    const Task<AuthClient::PingMap> pinging = AuthClient::FillMapWithPingAsync(servers, PingTimeoutMilliseconds);
    const AuthClient::PingMap pings = co_await pinging;
    for (ListedRoom& room : rooms)
        if (const int64_t ping = pings.At(room.RoomInfoConfig.OrleansServerIP); ping != AuthClient::NoAnswer)
            room.Ping = ping;
}

/// None also if the attempt throws.
Task<std::optional<RoomInfo>> Outcome(RealtimeClient::RoomResult attempt)
{
    const Task<TaskStatus> ending = WhenEnded(attempt);
    const TaskStatus status = co_await ending;
    co_return status == TaskStatus::Succeeded ? attempt.Result() : std::nullopt;
}

/// Goes on if the player leaves the list meanwhile. The phrase that tells why it has not worked; null if it has.
Task<const char*> ChangeRoom(RealtimeClient& realtime, RealtimeRoomInfoConfig room)
{
    const User& user = *Window::Client().User;
    const ConnectInfo before = realtime.GetConnectInfo();
    const auto joining = Outcome(realtime.JoinRoom(room, user.UserId()));
    const std::optional<RoomInfo> joined = co_await joining;
    if (joined && joined->RoomId == room.RoomId && joined->RoomStatus == RoomStatus::Open)
    {
        user.Settings().AddRoomToVisited(room.RoomName, room.LanguageCode);
        user.Settings().UpdateLastRoomName(room.RoomName);
        co_return nullptr;
    }

    // Another join has taken its place, and tells of its own failure.
    if (!joined && (realtime.IsReconnecting() || realtime.IsInRoom()))
        co_return ServerUnavailableLocalizationKey;
    // The link takes any room in place of a full one; the player has not asked for that.
    if (!joined || joined->RoomId != before.LastJoinedRoomId)
    {
        const auto returning = Outcome(realtime.Reconnect(before));
        co_await returning;
    }
    const char* const reason = joined ? OnlineLimitReachedLocalizationKey : ServerUnavailableLocalizationKey;
    if (!Window::Client().WindowManager->IsWindowOpened<SelectShardWindow>())
        GetNotificationWindow()->ErrorNotifier(reason);
    co_return reason;
}
}

void ShardItemSlotView::Init()
{
    const ListedRoom& room = Data()->Room;
    _nameLabel->SetPlainText(room.RoomInfoConfig.RoomName);
    _connectedPlayersAmountLabel->SetText(std::to_string(room.RoomInfoConfig.PlayerInRoomCount));
    _signalLooks.ShowAtOnce(RoomListing::SignalOf(room.Ping, *Client().Content->RealmSettings));

    const LocalizationPrefixFormatter number{[ping = room.Ping] { return ping ? std::to_string(*ping) + " " : ""; }};
    TextLabelExtensions::Localize(_pingLabel, Client().Content,
                                  room.Ping ? "settings_server_time_short" : "settings_server_nosignal", number)
        .AddTo(Disposables());
}

void SelectShardWindow::Init()
{
    AtDispose([this] {
        _work.Clear();
        _loader.Clear();
        _timer->StopTimer();
        _rooms.Dispose();
    });
    _timer->GetSceneObject().SetActive(false);
    _rooms.Clicked().Subscribe([this](const auto& item) { Select(item->Id()); }).AddTo(Disposables());
    OnClick(_languageFilterButton, [this] { ChooseLanguage(); });
    OnClick(_connectButton, [this] { Connect(); });

    const std::string filter = Client().User->Settings().GetShardLanguageFilter();
    SetLanguage(filter.empty() ? LocalizationSystem::Code() : filter);
}

void SelectShardWindow::SetLanguage(const std::string& code)
{
    _selectedLanguage = code;
    _languageFilterButtonLabel->SetPlainText(code);
    for (const WebContent::RealmLanguages& language : Client().Content->RealmLanguages)
        if (language.LanguageCode == code)
            _languageFilterButtonLabel->SetPlainText(language.Title);
    StartListing();
}

void SelectShardWindow::ChooseLanguage()
{
    LanguageSettingsWindowParams choice{.TitleKey = "settings_server_language", .CurrentCode = _selectedLanguage};
    for (const WebContent::RealmLanguages& language : Client().Content->RealmLanguages)
        choice.Languages.push_back({std::string(language.LanguageCode), std::string(language.Title)});

    const auto window = Client().WindowManager->Show<LanguageSettingsWindow>(std::move(choice)).AddTo(Disposables());
    window->LanguageSelected()
        .Subscribe([this](const std::string& code) {
            Client().User->Settings().UpdateShardLanguageFilter(code);
            SetLanguage(code);
        })
        .AddTo(Disposables());
}

void SelectShardWindow::StartListing()
{
    Show({});
    _loader = LoaderView::Cover(*_loaderAnchor);
    _languageFilterButton->SetInteractable(true);
    _work = KeepListing();
}

Task<> SelectShardWindow::KeepListing()
{
    while (true)
    {
        const Task<bool> updating = UpdateList();
        const bool hasList = co_await updating;
        _loader.Clear();
        if (!hasList)
            break;
        co_await RealDelay(static_cast<float>(std::max(Client().Content->RealmSettings->RealmListRefreshTime, 1)));
    }
    const auto message = TellOf(ServerUnavailableLocalizationKey);
    co_await message;
    Close();
}

Task<bool> SelectShardWindow::UpdateList()
{
    const Task<RealtimeRoomsConfigResponse> asking = Client().AuthClient->GetRoomsListAsync();
    const RealtimeRoomsConfigResponse offered = co_await asking;
    if (!offered.IsValid())
        co_return false;

    UserSettings& settings = Client().User->Settings();
    std::vector<ShortRoomInfo> existing;
    for (const RealtimeRoomInfoConfig& room : offered.RealmList)
        existing.push_back({room.RoomName, room.LanguageCode});
    settings.RemoveMissingVisitedRooms(existing);

    const RoomInfo& present = CurrentRoom();
    std::vector<ListedRoom> rooms = RoomListing::Choose(
        offered.RealmList,
        {.RoomId = present.RoomId, .RoomName = present.RoomName, .LanguageCode = present.LanguageCode},
        _selectedLanguage, settings.GetLastVisitedRooms(), *Client().Content->RealmSettings);
    const Task<> pinging = Ping(rooms);
    co_await pinging;
    RoomListing::Sort(rooms);
    Show(std::move(rooms));
    co_return true;
}

// A list that renews itself keeps the player's choice and place in it.
void SelectShardWindow::Show(std::vector<ListedRoom> rooms)
{
    std::string choice = CurrentRoom().RoomId;
    std::vector<std::shared_ptr<ShardItem>> items;
    for (ListedRoom& room : rooms)
    {
        const auto& item = items.emplace_back(std::make_shared<ShardItem>(std::move(room)));
        item->SetCurrent(items.size() == 1);
        if (_selected && _selected->Id() == item->Id())
            choice = item->Id();
    }
    _emptyHint->SetActive(items.size() == 1);
    _rooms.Init(std::move(items), _rooms.Models().empty() ? 0 : _rooms.ScrollFraction());
    Select(choice);
}

void SelectShardWindow::Select(const std::string& roomId)
{
    _selected = nullptr;
    for (const std::shared_ptr<ShardItem>& item : _rooms.Models())
    {
        item->SetSelected(item->Id() == roomId);
        if (item->IsSelected().Value())
            _selected = item;
    }
    RefreshConnectButton();
}

void SelectShardWindow::RefreshConnectButton()
{
    _connectButton->GetSceneObject().SetActive(!_timer->GetSceneObject().IsActive());
    _connectButton->SetInteractable(_selected != nullptr);
    const bool stays = _selected && _selected->IsCurrent().Value();
    _connectText.Dispose();
    _connectText =
        Client()
            .LocalizationSystem->Localize(_connectLabel, stays ? "settings_server_stay" : "settings_server_join")
            .AddTo(Disposables());
}

void SelectShardWindow::Connect()
{
    if (_selected->IsCurrent().Value())
    {
        Close();
        return;
    }
    const RealtimeRoomInfoConfig room = _selected->Room.RoomInfoConfig;
    Show({});
    _loader = LoaderView::Cover(*_loaderAnchor);
    _languageFilterButton->SetInteractable(false);
    _work.Clear();
    Join(room).AddTo(Disposables());
}

Task<> SelectShardWindow::Join(RealtimeRoomInfoConfig room)
{
    const auto changing = Detached(ChangeRoom(*Client().RealtimeClient, std::move(room)));
    const char* const failure = co_await changing;
    if (failure)
    {
        _loader.Clear();
        const auto message = TellOf(failure);
        co_await message;
    }
    else
        StartCooldown();
    StartListing();
}

void SelectShardWindow::StartCooldown()
{
    _timer->GetSceneObject().SetActive(true);
    _timer->SetCountdown(Client().Content->RealmSettings->CooldownToReconnect)
        .Subscribe([this] {
            _timer->GetSceneObject().SetActive(false);
            RefreshConnectButton();
        })
        .AddTo(Disposables());
}
}
