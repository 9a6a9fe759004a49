/*
 * Keeps a tag for each remote player whose name is wanted and refreshes them at the end of every
 * frame. Tick drops tags that are no longer wanted, makes missing ones and places the rest, noting
 * their depth and whether a house hides them. CoverFartherTags works from those notes and so comes
 * last. A tag owns the use of its view, so erasing it from the map also takes the name off the
 * screen.
 */
#include "Client/Player/RemoteNickNameShower.h"

#include "Client/Player/Character/PlayerCharacter.h"
#include "Client/Player/IRemotePlayersCollection.h"
#include "Client/Player/PlayerBase.h"
#include "Client/UI/Effects/EffectViews.h"
#include "Engine/Base/Time.h"
#include "Engine/Physics/Physics.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Rendering/Camera.h"
#include "RealtimeNetwork/Sync/SyncPlayerCustomizationParams.h"

namespace Game
{
namespace
{
// Metres from a rider's origin, which is on the ground: just over the helmet, and the middle of a ball around all of
// it.
constexpr Vector3 TagOffset{0, 1.85f, 0};
constexpr float RiderRadius = 1;
/// Riders and houses do not move so fast that it has to be asked more often.
constexpr float SecondsBetweenLooks = 0.2f;

bool IsBehindHouse(Vector3 eye, Vector3 rider)
{
    static const LayerMask opaque = LayerMask::FromStored({"Terrain", "Building"});
    const Vector3 way = rider - eye;
    // The ray ends at the rider, so a house farther away does not count, and neither does anything
    // outside the two layers.
    return Physics::CastRay({eye, way.Normalized()}, way.Length(), {.Layers = opaque}).has_value();
}
}

RemoteNickNameShower::RemoteNickNameShower(Ref<UIEffectView> effects, Ref<IPlayer> localPlayer, Ref<Camera> camera,
                                           Ref<IRemotePlayersCollection> players)
    : _effects(effects), _localPlayer(localPlayer), _camera(camera), _players(players)
{
    const auto& all = players->RemotePlayersByNetId();
    // Tick only visits players that are still in the collection, so the tags of those who left are
    // erased here. The collection is captured by reference and must outlive the subscription.
    all.OnCountChanged()
        .Subscribe([this, &all] { std::erase_if(_tags, [&](const auto& tag) { return !all.Contains(tag.first); }); })
        .AddTo(_disposables);
    // After the camera has moved, or the names would swim.
    Streams::Every(Phase::EndOfFrame).Subscribe([this] { Tick(); }).AddTo(_disposables);
}

Ref<EffectNickNameView> RemoteNickNameShower::TagOf(int64_t netId) const
{
    const auto found = _tags.find(netId);
    return found != _tags.end() ? found->second.View : nullptr;
}

void RemoteNickNameShower::Tick()
{
    for (const auto& [netId, player] : _players->RemotePlayersByNetId())
    {
        if (!player || !IsNameWanted(*player))
        {
            _tags.erase(netId);
            continue;
        }
        if (!_tags.contains(netId))
            CreateTag(netId, *player);
        PlaceTag(_tags.at(netId), *player);
    }
    CoverFartherTags();
}

bool RemoteNickNameShower::IsNameWanted(const PlayerBase& player) const
{
    // The order matters: CheckIsReady ensures the rider that is dereferenced next. The ball's
    // centre is raised by its radius of 1 m, so it reaches from the ground to 2 m and a rider
    // partly in the picture still counts.
    return !player.IsMy() && player.CheckIsReady() && player.UserActiveState().Value() == UserActiveState::InCity &&
           player.Character().Value()->GetSceneObject().IsActiveInScene() &&
           _camera->Sees(player.WorldPosition() + Vector3::Up * RiderRadius, RiderRadius);
}

void RemoteNickNameShower::CreateTag(int64_t netId, const PlayerBase& player)
{
    // Makes the entry even if no view is delivered, so that Tick finds it; PlaceTag and
    // CoverFartherTags pass over a tag without a view.
    Tag& tag = _tags[netId];
    for (const Ref<EffectNickNameView>& view :
         _effects->GetEffects<EffectNickNameView>(player.WorldPosition() + TagOffset))
    {
        tag.View = view;
        view->AddTo(tag.Use);
        // Not null here: an unbound player counts as the own one, and IsNameWanted has turned
        // those away. The subscription ends with the view's use, so a view used again does not get
        // this player's name.
        player.CustomizationParams()
            ->Username()
            .Subscribe([view](const std::string& name) { view->Show(name); })
            .AddTo(view->Disposables());
    }
}

void RemoteNickNameShower::PlaceTag(Tag& tag, const PlayerBase& player) const
{
    const Vector3 onScreen = _camera->WorldToScreen(player.WorldPosition() + TagOffset);
    // Noted before the return below, because tags are sorted by it even while there is no local
    // rider.
    tag.Depth = onScreen.Z;
    if (!tag.View || !_localPlayer->Character().Value())
        return;
    // The time starts at 0, so a new tag looks at once. After a look at 10.0 s the next comes in
    // the first frame from 10.2 s on, and IsHidden keeps its answer until then.
    if (Time::Now() >= tag.NextLookTime)
    {
        tag.NextLookTime = Time::Now() + SecondsBetweenLooks;
        tag.IsHidden =
            IsBehindHouse(_camera->GetTransform().Position(), player.WorldPosition() + Vector3::Up * RiderRadius);
    }
    // A rider beside the camera can be in the picture while the place of its name is behind.
    const float distance = Distance(_localPlayer->WorldPosition(), player.WorldPosition());
    tag.View->RefreshPositionAndScalePanel(onScreen, onScreen.Z > 0 ? distance : Math::Infinity);
}

void RemoteNickNameShower::CoverFartherTags()
{
    // Pointers into the map stay valid, as no tag is added or erased before this method ends.
    std::vector<const Tag*> nearestFirst;
    for (const auto& [netId, tag] : _tags)
        if (tag.View)
            nearestFirst.push_back(&tag);
    std::ranges::sort(nearestFirst, {}, &Tag::Depth);

    std::vector<Rect> taken;
    for (const Tag* tag : nearestFirst)
    {
        const std::optional<Rect> place = tag->View->ScreenRect();
        const bool isCovered =
            tag->IsHidden || (place && std::ranges::any_of(taken, std::bind_front(&Rect::Overlaps, *place)));
        tag->View->SetCovered(isCovered);
        // Only names that are shown take up room. With riders at 5, 8 and 12 m, where the second
        // name overlaps the first and the third only the second, the second is covered and the
        // third stays.
        if (place && !isCovered)
            taken.push_back(*place);
    }
}

void RemoteNickNameShower::Dispose()
{
    // The subscriptions end first, so no later Tick can make tags again after they are cleared.
    _disposables.Clear();
    _tags.clear();
}
}
