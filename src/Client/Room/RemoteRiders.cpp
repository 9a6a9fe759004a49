/*
 * Keeps one view for each other player, in step with the players that the client reports, and
 * settles which names may be read. Created and destroyed events lead to `Add` and `Remove`, which
 * keep the map by player id. Each late frame gathers the visible names and tells their views
 * whether they are covered.
 */
#include "Client/Room/RemoteRiders.h"

#include "Client/Room/RemoteRiderView.h"
#include "Engine/Rendering/Camera.h"
#include "RealtimeNetwork/RealtimeClient.h"
#include "RealtimeNetwork/Tree/NetworkPlayer.h"
#include "Runtime/TemplatePool.h"

namespace Game
{
DESCRIBE_TYPE(RemoteRiders, Component, FIELD(_viewTemplate));

void RemoteRiders::Init()
{
    const RealtimeClient& client = *InputParams().Client;
    client.OnPlayerCreated().Subscribe([this](Ref<NetworkPlayer> player) { Add(player); }).AddTo(Disposables());
    client.OnPlayerDestroyed()
        .Subscribe([this](Ref<NetworkPlayer> player) { Remove(player->Id()); })
        .AddTo(Disposables());
    // Players who were there before the subscription raise no event here, so they are added by
    // hand.
    for (const auto& [id, player] : client.NetworkPlayers())
        Add(player);
}

/// Of two names that would be written over each other, the nearer rider's stays.
void RemoteRiders::OnLateFrame()
{
    const Camera* const camera = Camera::Main();
    if (!camera)
        return;
    std::vector<std::pair<RemoteRiderView*, RemoteRiderView::NamePlace>> names;
    for (const auto& [id, view] : _views)
        if (const auto place = view ? view->NameSeenBy(*camera) : std::nullopt)
            names.emplace_back(view.Get(), *place);
    // Nearest first, so that a name is only ever tested against those of nearer riders.
    std::ranges::sort(names, {}, [](const auto& name) { return name.second.Depth; });

    std::vector<Rect> taken;
    for (const auto& [view, place] : names)
    {
        const bool isCovered = std::ranges::any_of(taken, std::bind_front(&Rect::Overlaps, place.OnScreen));
        view->SetNameCovered(isCovered);
        // A covered name takes no room. If the second name overlaps the first, and the third only
        // the second, the second fades and the third stays.
        if (!isCovered)
            taken.push_back(place.OnScreen);
    }
}

void RemoteRiders::Add(Ref<NetworkPlayer> player)
{
    if (player->IsMy())
        return;
    RemoteRiderView& view = InputParams().Pool->Get(_viewTemplate, {.Player = player}, &GetSceneObject());
    _views.Set(player->Id(), &view);
}

void RemoteRiders::Remove(int64_t id)
{
    // The local player never gets a view, so its id may well be absent here.
    const Ref<RemoteRiderView> view = _views.Contains(id) ? _views.At(id) : nullptr;
    _views.Remove(id);
    if (view)
        view->Dispose();
}

void RemoteRiders::Dispose()
{
    // `Remove` changes the map, so the loop takes the first entry again and again instead of
    // iterating.
    while (!_views.IsEmpty())
        Remove(_views.EntryAt(0).Key);
    InitializableComponentBase::Dispose();
}
}
