#include "Client/Player/OfflinePlayer.h"

#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Player/Bike/PlayerBikeView.h"
#include "Client/Player/Bike/Skin/PlayerBikeSkin.h"
#include "Client/Player/Character/PlayerCharacter.h"
#include "Client/Player/Character/PlayerCharacterSkin.h"
#include "Client/Player/Character/PlayerCharacterView.h"
#include "Engine/Reactive/Streams.h"

namespace Game
{
namespace
{
/// Hands out the one skin that it holds, if it holds one.
template <class Kind>
class TestPlayerViewFactory final : public Object, public IPlayerViewSkinFactory<Kind>
{
public:
    using Skin = typename Kind::Skin;

    Task<Ref<Skin>> CreatePlayerViewSkin(PlayerObjectParams, typename Kind::SkinParams skinParams) override
    {
        if (Held)
        {
            Held->GetSceneObject().SetActive(true);
            Held->Init(std::move(skinParams));
        }
        return Task<Ref<Skin>>::FromResult(Held);
    }

    void DisposeView(Skin& skin) override
    {
        skin.Dispose();
        skin.GetSceneObject().SetActive(false);
    }

    Ref<Skin> Held;
};
}

struct OfflinePlayer::Skins
{
    TestPlayerViewFactory<BikeKind> Bike;
    TestPlayerViewFactory<CharacterKind> Character;
};

OfflinePlayer::OfflinePlayer(const PlayerWorld& world) : _world(world), _skins(std::make_unique<Skins>()) {}
OfflinePlayer::~OfflinePlayer() = default;

void OfflinePlayer::InitPlayer(const BikeData& bike, const CharacterData& character)
{
    Dispose();
    _skins->Bike.Held = bike.Skin;
    _skins->Character.Held = character.Skin;
    const PlayerObjectParams owner{.Player = this, .World = _world};
    bike.Bike->Init({owner, &_skins->Bike}).AddTo(_disposables);
    character.Character->Init({owner, &_skins->Character, bike.Bike}).AddTo(_disposables);
    TakeUp(*bike.Bike, *character.Character);
}

void OfflinePlayer::Dispose()
{
    LetGo();
    _disposables.Clear();
}

Observable<> OfflinePlayer::WaitUntilBikeAndCharacterReady() const
{
    return CheckIsReady() ? Streams::Return() : WhenReady();
}

void OfflinePlayer::Reset(Vector3 position, Quaternion direction, const std::string& reason)
{
    ResetBikeAndCharacter(position, direction);
    SetActive(true);
    _respawned.Execute(reason);
}

void OfflinePlayer::ShowEmoticon(const std::string& emoticonAddress)
{
    if (Bike().Value())
        Bike().Value()->ShowEmoticon(emoticonAddress);
}
}
