/*
 * Connects nitro to each skin that a player's bike gets. ForEachSkin calls back per skin, and the
 * callback ties its subscriptions to that skin's Disposables. For the own player the looks come
 * from the equipped parts and the burning from the nitro model, and both are also published to the
 * network player; for other players both are read from there. The two paths meet in
 * NitroLooks::ShowOn, which sets colours and shape, and in Burn, which drives the fire.
 */
#include "Client/Nitro/NitroVfxRuntime.h"

#include "Client/Nitro/NitroRuntimeModel.h"
#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Player/Bike/PlayerSync.h"
#include "Client/Player/Bike/Skin/PlayerBikeSkin.h"
#include "Engine/Reactive/ClockStreams.h"
#include "RealtimeNetwork/Tree/NetworkPlayer.h"
#include "Shared/User/Parts/UserNitroCustomization.h"
#include "WebContent/Content.h"
#include "WebContent/Records/BikeRecords.h"
#include "WebContent/Records/CustomisationRecords.h"

namespace Game
{
namespace
{
/// Calls `start` for each skin of each bike. What that puts into the skin's `Disposables()` ends with its use.
Disposable ForEachSkin(const IPlayer& player, std::function<void(const PlayerBike&, PlayerBikeSkin&)> start)
{
    // A missing bike gives an empty stream, and SwitchToLatest lets go of the previous bike's
    // skins when the bike changes. Null skins are dropped here, which is why the subscriber below
    // can dereference both the bike and its current skin.
    const auto skins = [](Ref<PlayerBike> bike) -> Observable<Ref<PlayerBike>> {
        if (!bike)
            return {};
        return bike->BikeSkin().Filter([](Ref<PlayerBikeSkin> skin) { return skin != nullptr; }).Map([bike] {
            return bike;
        });
    };
    return player.Bike().SwitchToLatest(skins).Subscribe(
        [start](Ref<PlayerBike> bike) { start(*bike, *bike->BikeSkin().Value()); });
}

/// The fire follows the bike in each frame in which it burns, and is out when the skin goes back to its pool.
void Burn(const Observable<bool>& isActive, const BikePhysics& bike, PlayerBikeSkin& skin)
{
    // Each change of the flag replaces the inner stream. True lights the fire and then ticks at
    // once and in every frame; false puts it out and gives a stream without ticks, so that
    // direction and velocity are no longer sent.
    isActive
        .SwitchToLatest([&skin](bool is) {
            skin.UpdateNitroIntensity(is);
            return is ? Streams::EveryFrame().StartWith() : Observable<>();
        })
        .Finally([skin = Ref(&skin)] {
            // The skin may be gone by the time the stream ends, so the reference is tested first.
            if (skin)
                skin->UpdateNitroIntensity(false);
        })
        .Subscribe([&bike, &skin] {
            // The difference of two bools: right gives 1 - 0 = 1, left 0 - 1 = -1, and straight
            // ahead 0.
            skin.UpdateNitroDirection(bike.Input().IsSteeringRight() - bike.Input().IsSteeringLeft());
            skin.UpdateNitroVelocity(bike.Velocity());
        })
        .AddTo(skin.Disposables());
}
}

// Takes the first entry with this bike's id. A bike without an entry gets 0 for all three ids.
NitroLooks NitroLooks::EquippedOn(int bikeId, const UserNitroCustomization& looks)
{
    for (const UserNitroCustomization::NitroEquipped& bike : looks.NitroEquippedModels())
        if (bike.BikeId() == bikeId)
            return {bike.FireColorId().Value(), bike.TraceShapeId().Value(), bike.TraceColorId().Value()};
    return {};
}

void NitroLooks::ShowOn(PlayerBikeSkin& skin, const Content& content) const
{
    // A colour text that cannot be parsed also ends up white.
    const auto colorOf = [&](int id) {
        const WebContent::CustomNitro* look = content.CustomNitro.Find(id);
        return Color::Parse(look ? look->Color : ContentText()).value_or(Color::White);
    };
    const WebContent::CustomNitro* trace = content.CustomNitro.Find(TraceShapeId);
    skin.UpdateNitroVisual(colorOf(FireColorId), trace ? std::string(trace->Shape) : "", colorOf(TraceColorId));
}

Disposable NitroVfxRuntime::ShowLocal(Ref<IPlayer> player, const NitroRuntimeModel& model, const Content& content,
                                      const UserNitroCustomization& looks)
{
    return ForEachSkin(*player, [&, player](const PlayerBike& bike, PlayerBikeSkin& skin) {
        // Looks the parts up at each call, so the skin and the publisher below both see the
        // current choice. The bike's id is copied, but looks, model and content are held by
        // reference and must outlive the returned handle.
        const auto equipped = [&looks, bikeId = bike.Id()] { return NitroLooks::EquippedOn(bikeId, looks); };
        looks.Updated()
            .StartWith()
            .Subscribe([equipped, &skin, &content] { equipped().ShowOn(skin, content); })
            .AddTo(skin.Disposables());
        Burn(model.IsActive(), bike.Physics(), skin);

        const auto publishLooks = [equipped](NetworkPlayer& own) {
            const auto [fire, shape, trace] = equipped();
            own.NitroCustomization().UpdateNitroCustomization(fire, shape, trace);
        };
        PlayerSync::PublishOnChange(*player, looks.Updated(), publishLooks).AddTo(skin.Disposables());
        PlayerSync::PublishOnChange(*player, model.IsActive().AsUnit(), [&model](NetworkPlayer& own) {
            own.NitroActivity().UpdateNitroActivity(model.IsActive().Value());
        }).AddTo(skin.Disposables());
    });
}

Disposable NitroVfxRuntime::ShowRemote(Ref<IPlayer> player, const Content& content)
{
    return ForEachSkin(*player, [player, &content](const PlayerBike& bike, PlayerBikeSkin& skin) {
        const auto looksChanged = [](NetworkPlayer& other) { return other.NitroCustomization().Changed(); };
        PlayerSync::ApplyNowAndOnChange(*player, looksChanged, [&](NetworkPlayer& other) {
            const SyncNitroCustomization& sent = other.NitroCustomization();
            NitroLooks{sent.FireColorId(), sent.TraceShapeId(), sent.TraceColorId()}.ShowOn(skin, content);
        }).AddTo(skin.Disposables());

        // Without a network player, or without a record that allows nitro, the looks above are
        // still applied but nothing can light the fire.
        const Ref<NetworkPlayer> other = player->GetNetworkPlayer().Value();
        const WebContent::Bikes* record = content.Bikes.Find(bike.Id());
        if (!other || !record || !record->IsNitroActive)
            return;
        const SyncNitroActivity& sent = other->NitroActivity();
        // StartWith evaluates the flag at once, so a rider who is already burning nitro when the
        // skin appears is shown with it, and not just from the next change.
        Burn(sent.Changed().StartWith().Map([&sent] { return sent.IsActive(); }), bike.Physics(), skin);
    });
}
}
