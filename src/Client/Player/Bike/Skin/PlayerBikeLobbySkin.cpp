/*
 * Points out one slot of a bike at a time, with a border and a flash that follows a curve in real
 * time, and spawns an effect at it. `_selection` survives DeselectSlots, so UpgradeSlot still
 * finds its place once the highlight is off; only dispose resets it.
 */
#include "Client/Player/Bike/Skin/PlayerBikeLobbySkin.h"

#include "Client/Tools/SceneTools.h"
#include "Engine/Base/Time.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Reactive/Streams.h"
#include "Engine/Rendering/Visuals/Visual.h"
#include "Engine/Tasks/Waits.h"

namespace Game
{
DESCRIBE(OutlineData, FIELD(SlotCode), FIELD(BorderObject), FIELD(BodyRenderer), FIELD(EffectAnchor));
DESCRIBE_TYPE(PlayerBikeLobbySkin, PlayerBikeSkin, FIELD(_outlines), FIELD(_selectionDurationSec),
              FIELD(_selectionCurve), FIELD(_upgradeVfxTemplate), FIELD(_upgradeVfxDurationMs));

namespace
{
constexpr PropertyId ToWhite = "_To_White";
}

void PlayerBikeLobbySkin::Init()
{
    // The base goes first, because it empties Disposables() before it sets anything up.
    PlayerBikeSkin::Init();
    AtDispose([this] {
        DeselectSlots();
        _selection = nullptr;
    });
}

Observable<> PlayerBikeLobbySkin::SelectSlot(std::string_view slotCode)
{
    DeselectSlots();
    const auto found = std::ranges::find(_outlines, slotCode, &OutlineData::SlotCode);
    if (found == _outlines.end())
        return Streams::Return(Unit());

    // Points into `_outlines`, so that list must not change while a selection is kept.
    _selection = &*found;
    _selection->BorderObject->SetActive(true);
    _flash = Streams::EveryFrame().Subscribe([this, start = Time::RealNow()] {
        // With 0.6 seconds, 0.3 seconds after the start give 0.5. The end is checked after the
        // write, so the last value comes from just past 1 on the curve.
        const float ratio = static_cast<float>(Time::RealNow() - start) / _selectionDurationSec;
        _selection->BodyRenderer->Properties.SetFloat(ToWhite, _selectionCurve.Evaluate(ratio));
        if (ratio > 1)
            _flash.Clear();
    });
    return Streams::Timer(_selectionDurationSec, Clock::Real);
}

Observable<> PlayerBikeLobbySkin::DeselectSlots()
{
    _flash.Clear();
    for (const OutlineData& outline : _outlines)
    {
        outline.BorderObject->SetActive(false);
        outline.BodyRenderer->Properties.SetFloat(ToWhite, 0);
    }
    return Streams::Return(Unit());
}

Observable<> PlayerBikeLobbySkin::UpgradeSlot()
{
    if (!_selection)
        return Streams::Return(Unit());
    const Transform& anchor =
        _selection->EffectAnchor ? *_selection->EffectAnchor : _selection->BodyRenderer->GetTransform();
    // Not below the slot, which is off again by now.
    const Placement place{&GetSceneObject(), anchor.Position(), anchor.Rotation()};
    // Tied to this use of the skin, so the effect does not outlast it.
    return ResultStream(
        EffectsHelper::SpawnAndDespawn(_upgradeVfxTemplate, place, _upgradeVfxDurationMs).AddTo(Disposables()));
}
}
