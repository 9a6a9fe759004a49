#pragma once

#include "Client/UI/Lists/SelectableItemSlotViewBase.h"
#include "Client/UI/Settings/Rooms/RoomListing.h"
#include "Client/UI/TweenKit/StateLooks.h"
#include "Client/UI/Windows/TypedWindow.h"

namespace Game
{
class Timer;

struct ShardItem final : DtoBase
{
    explicit ShardItem(ListedRoom room) : Room(std::move(room)) {}
    const std::string& Id() const { return Room.RoomInfoConfig.RoomId; }

    ListedRoom Room;
};

class ShardItemSlotView final : public SelectableItemSlotViewBase<ShardItem>
{
    OBJECT_TYPE(ShardItemSlotView)

private:
    void Init() override;

    Ref<Label> _nameLabel;
    Ref<Label> _connectedPlayersAmountLabel;
    Ref<Label> _pingLabel;
    StateLooks<Signal> _signalLooks;
};

/// Lists the rooms of one language, and moves the player to another.
class SelectShardWindow final : public TypedWindow<SelectShardWindow>
{
    OBJECT_TYPE(SelectShardWindow)

    WindowTypes WindowType() const override { return WindowTypes::GarageWindow; }
    bool IsFullScreen() const override { return false; }

private:
    void Init() override;
    void SetLanguage(const std::string& code);
    void ChooseLanguage();

    /// Lists the rooms now, and again and again, until the next call or a join.
    void StartListing();
    Task<> KeepListing();
    /// False if there is no list.
    Task<bool> UpdateList();
    void Show(std::vector<ListedRoom> rooms);
    void Select(const std::string& roomId);

    void Connect();
    Task<> Join(RealtimeRoomInfoConfig room);
    void StartCooldown();
    void RefreshConnectButton();

    GenericScroller<ShardItemSlotView> _rooms;
    /// Shown while the present room is the only one.
    Ref<SceneObject> _emptyHint;
    Ref<SceneObject> _loaderAnchor;
    Ref<Button> _languageFilterButton;
    Ref<Label> _languageFilterButtonLabel;
    Ref<Button> _connectButton;
    Ref<Label> _connectLabel;
    /// Shown in place of the button while the player has to wait for the next change.
    Ref<Timer> _timer;

    std::string _selectedLanguage;
    std::shared_ptr<ShardItem> _selected;
    /// The listing, which rests during a join.
    DisposableSlot _work;
    DisposableSlot _loader;
    Disposable _connectText;
};
}
