#pragma once

#include "Client/Player/LobbyBikeModel.h"
#include "Engine/Base/Curve.h"
#include "Engine/Base/OrderedMap.h"
#include "Runtime/InitializableComponent.h"

namespace Game
{
class LobbyBikeSpawner;
class PlayerBikeLobbySkin;

namespace Tools
{
class Timer;
}

/// What the player is looking at.
enum class AlignmentContextType
{
    Upgrade,            ///< a slot, by its code
    CustomizationColor, ///< a section, such as "RearBike"
    CustomizationFlag,
    CustomizationNitro,
};

struct LobbyBikeControllerParams
{
    Ref<Game::LobbyBikeModel> LobbyBikeModel;
    Ref<LobbyBikeSpawner> Spawner;
};

/// The garage windows' hold on the bike on the turntable. It turns it, in real time, to show one part.
class LobbyBikeController final : public InitializableComponent<LobbyBikeControllerParams>
{
    GAME_COMPONENT(LobbyBikeController, LobbyBikeControllerParams)

    /// None while the turntable is empty.
    Ref<PlayerBikeLobbySkin> BikeLobbySkin() const;
    /// The present one first.
    Observable<> BikeChanged() const;
    /// Takes off what was only tried on, and puts the nitro out.
    void ShowEquippedLooks() const;
    // Both end a turn that is under way.
    void Drag(float pixels);
    void SetAngle(float degrees);

    /// None if the scene has none for it.
    Ref<Transform> AnchorFor(AlignmentContextType contextType, std::string_view argument) const;
    // Each delivers when the turn is over, and never if another replaces it. Without an anchor the bike stays.
    Observable<> Align(AlignmentContextType contextType, std::string_view argument = {});
    Observable<> Align(Quaternion rotation);

    void SaveInitialRotation() { _initialRotation = Rotation(); }
    /// Back to the saved angle, with no slot outlined.
    void Reset();

private:
    void Init() override;
    Quaternion Rotation() const;

    OrderedMap<std::string, Ref<Transform>> _alignments;
    OrderedMap<std::string, Ref<Transform>> _customizationColorAlignments;
    Ref<Transform> _customizationFlagAnchor;
    Ref<Transform> _customizationNitroAnchor;
    float _alignmentDurationSec = 0.6f;
    /// From time to way, both 0..1.
    Curve _alignmentCurve;
    Ref<Tools::Timer> _timer;

    Quaternion _initialRotation;
};
}
