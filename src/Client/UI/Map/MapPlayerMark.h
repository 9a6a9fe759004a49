#pragma once

#include "Client/UI/Map/MapMarkBase.h"

namespace Game
{
/// A rider, with an arrow for his heading. The own one is always tracked; another is shown only while he is in the
/// city.
class MapPlayerMark final : public MapMark<MapPlayerMarkParams>
{
    GAME_COMPONENT(MapPlayerMark, MapPlayerMarkParams)

    MapMarkType Type() const override { return _isOwn ? MapMarkType::Player : MapMarkType::OtherPlayers; }
    Vector3 Position() const override;
    std::string Code() const override;
    bool CanMove() const override { return true; }
    void UpdateVisual() override;

private:
    void Init() override;
    bool Matches(const std::optional<std::string>& /*trackedCode*/) const override { return _isOwn; }
    void OnTrackedPointChanged() override {}

    /// It turns with the map.
    Ref<Transform> _arrowImageRect;
    Ref<TweenAnimation> _localPlayerState;
    Ref<TweenAnimation> _remotePlayerState;

    bool _isOwn = false;
};
}
