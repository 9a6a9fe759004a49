#pragma once

#include "Client/LocalStorage/GraphicRules.h"
#include "Engine/Tasks/Task.h"
#include "Runtime/InitializableComponent.h"

namespace Game
{
class ResourceManager;
class TextureChanger;

struct SectorParams
{
    Game::GraphicSettingsType GraphicSettingsType = GraphicSettingsType::None;
    Ref<Game::ResourceManager> ResourceManager;
};

enum class SectorLoadStatus
{
    Loaded,
    ProcessLoad,
    Unloaded,
    ProcessUnload, ///< the target has been out of range since it was loaded; it may have come back in time
};

/// Looks that are switched on, and given their streamed meshes, while the target is near their sector.
class SubSector final : public InitializableComponent<SectorParams>
{
    GAME_COMPONENT(SubSector, SectorParams)

    /// Collects the mesh holders on its object and on the active ones below.
    void UpdateSectorData();

    /// Does nothing while its object is not active in the scene.
    void LoadRes();
    /// Does nothing if that is under way already.
    void UnloadAfterDelay();
    void StopUnload() { _unloadTimer.Clear(); }
    /// Also switches the object off.
    void ClearMeshes();
    void LoadMeshesImmediately();

    SectorLoadStatus Status() const { return _status; }
    const ReadOnlyProperty<bool>& IsSectorLoaded() const { return _isSectorLoaded; }

    /// Never loaded with the low preset.
    bool DisableForWeakDevices = false;
    /// A coarse part that brings its meshes along, which are merged when it is loaded.
    bool Lod = false;
    /// Metres on top of the sector's radius.
    int AdditionalLoadRadius = 1;
    /// Seconds from leaving its range to dropping it.
    float UnloadTime = 3;
    /// Its meshes are loaded one after the other, and it counts as loading until the last is there.
    bool AwaitObjectLoading = false;

private:
    void Init() override;
    Task<> LoadMeshes();

    std::vector<Ref<TextureChanger>> _holders;
    SectorLoadStatus _status = SectorLoadStatus::Unloaded;
    ReactiveProperty<bool> _isSectorLoaded;
    DisposableSlot _loading;
    DisposableSlot _unloadTimer;
};

/// A stretch of the city whose sub-sectors, anywhere below its object, come and go by the distance to its centre.
class Sector final : public InitializableComponent<SectorParams>
{
    GAME_COMPONENT(Sector, SectorParams)

    /// Collects the sub-sectors and finds the centre; before `Init`.
    void UpdateSectorData();
    /// `targetPosition` is x and z. True if a sub-sector began to load.
    bool UpdateState(Vector2 targetPosition, float loadingRatio);
    /// No sub-sector is loading.
    bool IsStable() const;

    Vector3 Position() const { return Vector3::FromXZ(CenterPoint, GetTransform().Position().Y); }
    const std::vector<Ref<SubSector>>& Sectors() const { return _sectors; }

    /// Counts for all of its sub-sectors.
    bool DisableForWeakDevices = false;
    /// Otherwise the centre is the mean of the positions of the active objects below.
    bool FreezeCenterPoint = false;
    /// x and z in the world.
    Vector2 CenterPoint;
    /// Metres.
    int RadiusSector = 0;

private:
    void Init() override;

    std::vector<Ref<SubSector>> _sectors;
};
}
