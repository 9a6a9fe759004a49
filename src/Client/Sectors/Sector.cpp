/*
 * Switches the parts of a city sector on and off by the target's distance.
 * Sector::UpdateSectorData collects the sub-sectors and their holders, Init puts each into the
 * unloaded state, and repeated calls of UpdateState then start loads or unload timers. A
 * sub-sector goes from Unloaded through ProcessLoad to Loaded, and by ProcessUnload back to
 * Unloaded once its timer runs out.
 */
#include "Client/Sectors/Sector.h"

#include "Client/Sectors/ResourceManager.h"
#include "Client/Sectors/TextureChanger.h"
#include "Engine/Reactive/ClockStreams.h"
#include "Engine/Rendering/Visuals/StaticBatch.h"

namespace Game
{
DESCRIBE_TYPE(SubSector, Component, FIELD(DisableForWeakDevices), FIELD(Lod), FIELD(AdditionalLoadRadius),
              FIELD(UnloadTime), FIELD(AwaitObjectLoading));
DESCRIBE_TYPE(Sector, Component, FIELD(DisableForWeakDevices), FIELD(FreezeCenterPoint), FIELD(CenterPoint),
              FIELD(RadiusSector));

namespace
{
/// The share of a sub-sector's additional radius that counts with the low preset, and with the others.
constexpr float WeakRadiusShare = 0.7f;
constexpr float RadiusShare = 0.99f;

// Each active object below counts once, at whatever depth, and an inactive one hides its whole
// branch. With children at x 0 and 10, and one at 20 below the second, the sum is 30 and the count
// 3, so the centre lies at 10.
void AddPositionsBelow(const SceneObject& object, Vector2& sum, int& count)
{
    for (const SceneObject* child : object.Children())
    {
        if (!child->IsActive())
            continue;
        sum += child->GetTransform().Position().XZ();
        ++count;
        AddPositionsBelow(*child, sum, count);
    }
}
}

void SubSector::UpdateSectorData()
{
    _holders = GetSceneObject().FindAllBelow<TextureChanger>();
}

void SubSector::Init()
{
    ClearMeshes();
    AtDispose([this] { ClearMeshes(); });
}

void SubSector::LoadRes()
{
    if (GetSceneObject().IsActiveInScene() && !_isSectorLoaded.Value())
        _loading = LoadMeshes();
}

Task<> SubSector::LoadMeshes()
{
    _status = SectorLoadStatus::ProcessLoad;
    if (Lod && !GetSceneObject().Find<StaticBatch>())
        GetSceneObject().AddComponent<StaticBatch>();
    for (size_t i = 0; !Lod && i < _holders.size(); ++i)
    {
        if (!_holders[i] || _holders[i]->IsAlwaysUnload)
            continue;
        const Task<> load = InputParams().ResourceManager->MeshLoader(_holders[i]);
        // Without this wait the loads run side by side, and the status becomes Loaded once they
        // have begun, perhaps before the meshes are there.
        if (AwaitObjectLoading)
            co_await load;
    }
    _status = SectorLoadStatus::Loaded;
    _isSectorLoaded.SetValue(true);
}

void SubSector::LoadMeshesImmediately()
{
    for (const Ref<TextureChanger>& holder : _holders)
        InputParams().ResourceManager->MeshLoader(holder);
}

void SubSector::UnloadAfterDelay()
{
    // One that was switched on while the city was off has loaded nothing, and must do so if the target returns.
    if (_status != SectorLoadStatus::Unloaded)
        _status = SectorLoadStatus::ProcessUnload;
    // UpdateState calls this again while the target is away, so a running timer is left alone;
    // restarted each time, it might never run out.
    if (!_unloadTimer.IsActive())
        _unloadTimer = Streams::Timer(UnloadTime).Subscribe([this] { ClearMeshes(); });
}

void SubSector::ClearMeshes()
{
    // Stops the loop of LoadMeshes first, or it could go on asking for meshes after the holders
    // are cleared.
    _loading.Clear();
    StopUnload();
    GetSceneObject().SetActive(false);
    for (const Ref<TextureChanger>& holder : _holders)
        if (holder)
            holder->ClearMesh();
    _status = SectorLoadStatus::Unloaded;
    _isSectorLoaded.SetValue(false);
}

void Sector::UpdateSectorData()
{
    _sectors = GetSceneObject().FindAllBelow<SubSector>(Inactive::Include);
    for (const Ref<SubSector>& part : _sectors)
        part->UpdateSectorData();
    if (FreezeCenterPoint)
        return;
    Vector2 sum;
    int count = 0;
    AddPositionsBelow(GetSceneObject(), sum, count);
    CenterPoint = count > 0 ? sum / count : GetTransform().Position().XZ();
}

void Sector::Init()
{
    for (const Ref<SubSector>& part : _sectors)
        part->Init(InputParams()).AddTo(Disposables());
}

bool Sector::UpdateState(Vector2 targetPosition, float loadingRatio)
{
    const bool isWeak = InputParams().GraphicSettingsType == GraphicSettingsType::Low;
    const float distance = Distance(targetPosition, CenterPoint);
    bool hasBegunLoading = false;
    for (const Ref<SubSector>& part : _sectors)
    {
        if (!part || (isWeak && (DisableForWeakDevices || part->DisableForWeakDevices)))
            continue;
        const float share = isWeak ? WeakRadiusShare : RadiusShare;
        // With a sector radius of 100, an additional 50 and a ratio of 1, the limit is 149.5
        // metres, or 135 with the low preset.
        if (distance < share * part->AdditionalLoadRadius + RadiusSector * loadingRatio)
        {
            part->StopUnload();
            // One whose target came back in time still has its meshes and needs no new load.
            if (part->Status() != SectorLoadStatus::Unloaded)
                continue;
            // Comes first, since LoadRes does nothing on an inactive object.
            part->GetSceneObject().SetActive(true);
            part->LoadRes();
            hasBegunLoading = true;
        }
        else if (part->GetSceneObject().IsActive())
            part->UnloadAfterDelay();
    }
    return hasBegunLoading;
}

bool Sector::IsStable() const
{
    return std::ranges::none_of(
        _sectors, [](const Ref<SubSector>& part) { return part && part->Status() == SectorLoadStatus::ProcessLoad; });
}
}
