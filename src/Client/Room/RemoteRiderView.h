#pragma once

#include "Engine/Base/Rect.h"
#include "Engine/Scene/Layers.h"
#include "Runtime/InitializableComponent.h"

namespace Engine
{
class Camera;
class CanvasGroup;
class Label;
}

namespace Game
{
class NetworkPlayer;
class ShapeBike;

struct RemoteRiderViewParams
{
    Ref<NetworkPlayer> Player;
};

/// One other player, seen while that player is in the city and has said where. Looks only: nothing collides with it.
class RemoteRiderView final : public InitializableComponent<RemoteRiderViewParams>
{
    GAME_COMPONENT(RemoteRiderView, RemoteRiderViewParams)

    struct NamePlace
    {
        /// Pixels around the letters.
        Rect OnScreen;
        /// Metres.
        float Depth;
    };

    bool IsShown() const;
    /// None for a rider who is not shown or is behind the camera.
    std::optional<NamePlace> NameSeenBy(const Camera& camera) const;
    /// A covered name fades out.
    void SetNameCovered(bool isCovered) { _isNameCovered = isCovered; }

private:
    void Init() override;
    void OnLateFrame() override;
    void SetShown(bool isShown);
    void Follow(const NetworkPlayer& player, bool jumps);
    Vector3 AboveGround(Vector3 position) const;
    void PlaceName();

    Ref<ShapeBike> _bike;
    Ref<Transform> _nameTag;
    Ref<Label> _name;
    Ref<CanvasGroup> _nameFade;
    /// Metres from the camera between which a name shrinks on the screen, and the share of its size that is left.
    Vector2 _nameShrinks{6, 60};
    float _smallestName = 0.7f;
    /// Metres from the camera between which a name fades away.
    Vector2 _nameFades{170, 200};
    LayerMask _groundLayers;

    // Degrees, trailing those of the player.
    float _steerAngle = 0;
    float _liftAngle = 0;
    bool _isNameCovered = false;
    /// 0..1, trailing `_isNameCovered`.
    float _nameClearness = 0;
};
}
