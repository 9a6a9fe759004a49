#pragma once

#include "Engine/Base/Vector3.h"
#include "Engine/Reactive/ReactiveProperty.h"
#include "Runtime/Game.h"

namespace Game
{
/// What the loading window needs of the city's sector streamer.
class ISectorLoading
{
public:
    /// Nearest to `target` first.
    virtual void SortSectors(Vector3 target) = 0;
    /// Begins the loading anew.
    virtual void SetLoadingPriority(int sectorsPerFrame, float loadingRatio) = 0;
    /// Begins the loading anew, and fires once when it is done.
    virtual Observable<Unit> Loaded() = 0;
    /// 0..1
    virtual const ReadOnlyProperty<float>& LoadProgress() const = 0;

protected:
    ~ISectorLoading() = default;
};

/// What the loading window needs of the city's environment.
class IEnvironmentLoading
{
public:
    virtual bool IsLoaded() const = 0;
    virtual Observable<Unit> Loaded() const = 0;

protected:
    ~IEnvironmentLoading() = default;
};
}
