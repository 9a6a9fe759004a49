#pragma once

#include "Engine/Base/Disposable.h"
#include "Runtime/Game.h"

#include <unordered_map>

namespace Engine
{
class Camera;
}

namespace Game
{
class EffectNickNameView;
class IPlayer;
class IRemotePlayersCollection;
class PlayerBase;
class UIEffectView;

/// Keeps a name over every other rider who is in the city and in the picture, and not behind a house. Of two names that
/// would be written over each other, the nearer rider's stays.
class RemoteNickNameShower final : public Object
{
public:
    RemoteNickNameShower(Ref<UIEffectView> effects, Ref<IPlayer> localPlayer, Ref<Camera> camera,
                         Ref<IRemotePlayersCollection> players);

    /// None while that player has no name over it.
    Ref<EffectNickNameView> TagOf(int64_t netId) const;
    void Dispose();

private:
    struct Tag
    {
        Ref<EffectNickNameView> View;
        /// Ends the view's use, which gives it back to its pool.
        DisposableGroup Use;
        /// Metres in front of the camera.
        float Depth = 0;
        bool IsHidden = false;
        double NextLookTime = 0;
    };

    void Tick();
    bool IsNameWanted(const PlayerBase& player) const;
    void CreateTag(int64_t netId, const PlayerBase& player);
    void PlaceTag(Tag& tag, const PlayerBase& player) const;
    void CoverFartherTags();

    Ref<UIEffectView> _effects;
    Ref<IPlayer> _localPlayer;
    Ref<Camera> _camera;
    Ref<IRemotePlayersCollection> _players;
    /// Keyed by network id.
    std::unordered_map<int64_t, Tag> _tags;
    DisposableGroup _disposables;
};
}
