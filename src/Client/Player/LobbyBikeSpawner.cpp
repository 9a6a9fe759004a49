#include "Client/Player/LobbyBikeSpawner.h"

#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Player/Bike/PlayerBikeView.h"
#include "Client/Player/Character/PlayerCharacter.h"
#include "Client/Player/PlayerFactories.h"

namespace Game
{
void LobbyBikeSpawner::Init()
{
    AtDispose([this] { Release(); });
}

void LobbyBikeSpawner::Spawn(int bikeId)
{
    Release();
    _creation = Create(bikeId);
}

void LobbyBikeSpawner::Release()
{
    _creation.Clear();
    _rider = nullptr;
    _bike.SetValue(nullptr);
    _use.Clear();
}

Ref<PlayerBikeSkin> LobbyBikeSpawner::Skin() const
{
    return _bike.Value() ? _bike.Value()->BikeSkin().Value() : nullptr;
}

// Only the bike has to wait: once its preset is there, skins and rider are made at once.
Task<> LobbyBikeSpawner::Create(int bikeId)
{
    PlayerFactories& factories = *InputParams().Factories;
    const PlayerObjectParams owner{bikeId, NetworkType::Garage, InputParams().Player};
    const auto bikeCreation = factories.BikeFactory().Create({owner, factories.BikeViewSkinFactory()});
    const Ref<PlayerBike> bike = co_await bikeCreation;
    if (!bike)
        co_return;
    _use = bike->AsDisposable();

    // The view's origin is where the tyres meet the ground.
    Transform& root = bike->GetTransform();
    bike->GetSceneObject().SetParent(&InputParams().Anchor->GetSceneObject());
    root.SetLocalPose(Vector3::Zero, Quaternion());
    root.SetPosition(root.Position() * 2 - bike->View().GetTransform().Position());
    bike->View().InjectCamera(InputParams().Camera);

    if (InputParams().HasRider)
    {
        const auto riderCreation =
            factories.CharacterFactory().Create({owner, factories.CharacterViewSkinFactory(), bike});
        _rider = co_await riderCreation;
        _rider->AddTo(bike->Disposables());
    }
    _bike.SetValue(bike);
}
}
