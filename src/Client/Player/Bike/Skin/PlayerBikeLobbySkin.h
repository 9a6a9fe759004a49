#pragma once

#include "Client/Player/Bike/Skin/PlayerBikeSkin.h"
#include "Engine/Base/Curve.h"

namespace Game
{
/// The parts of a model that one upgrade slot stands for.
struct OutlineData
{
    RECORD(OutlineData)

    std::string SlotCode;
    /// Off unless the slot is selected.
    Ref<SceneObject> BorderObject;
    Ref<Visual> BodyRenderer;
    /// None for the body renderer's place.
    Ref<Transform> EffectAnchor;
};

/// A bike skin that can also point out its upgrade slots, for the garage. Each stream delivers once, when its step is
/// over, and completes; the step runs whether it is subscribed or not.
class PlayerBikeLobbySkin final : public PlayerBikeSkin
{
    GAME_COMPONENT(PlayerBikeLobbySkin, PlayerBikeSkinParams)

    /// Outlines the slot and lets it flash. A code that the model lacks selects nothing.
    Observable<> SelectSlot(std::string_view slotCode);
    Observable<> DeselectSlots();
    /// Celebrates at the slot that was selected last.
    Observable<> UpgradeSlot();

protected:
    void Init() override;

private:
    std::vector<OutlineData> _outlines;
    float _selectionDurationSec = 0.6f;
    /// How white the slot is, over 0..1 of that time.
    Curve _selectionCurve;
    Ref<SceneObject> _upgradeVfxTemplate;
    int _upgradeVfxDurationMs = 1000;

    const OutlineData* _selection = nullptr;
    DisposableSlot _flash;
};
}
