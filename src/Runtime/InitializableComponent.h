#pragma once

// A component that its owner sets up with a record and later disposes, any number of times:
//
//     struct MapMarkParams
//     {
//         int Id = 0; // every field has a default; none is a reference or a constant
//         Ref<MapView> Map;
//     };
//
//     class MapMark : public InitializableComponent<MapMarkParams>
//     {
//         GAME_COMPONENT(MapMark, MapMarkParams)
//
//     protected:
//         void Init() override { InputParams().Map->OnZoomed().Subscribe(...).AddTo(Disposables()); }
//     };
//
//     DESCRIBE_TYPE(MapMark, Component, FIELD(_icon));        // in MapMark.cpp
//     mark.Init({.Id = 7, .Map = this}).AddTo(Disposables()); // in the owner

#include "Engine/Reactive/ReactiveProperty.h"
#include "Engine/Scene/SceneObject.h"
#include "Runtime/LifeCycle.h"

namespace Game
{
/// The component is switched on only while it is initialised, so it gets no frame callbacks before or after.
class InitializableComponentBase : public Component, public LifeCycle
{
public:
    /// Turns true after the hook `Init()` has run.
    const ReadOnlyProperty<bool>& IsInitialized() const { return _isInitialized; }

    /// Ends `Disposables()`, resets the record, switches off and runs the dispose callback. Overrides call it last.
    void Dispose() override;

protected:
    InitializableComponentBase();
    ~InitializableComponentBase() override;

    // An override of either calls the one here.
    void OnCreated() override;
    void OnDestroyed() override;

    Disposable RunInit();

private:
    ReactiveProperty<bool> _isInitialized;
    /// True from the start of `Init` on: the hook may be what first activates the object.
    bool _isInUse = false;
};

/// `Ref<InitializableComponent<Record>>` holds any component that takes that record.
template <class Record = Unit>
using InitializableComponent = WithParams<InitializableComponentBase, Record>;
}

/// In the body of every initialisable component; `Record` is `Unit` if it takes none. What follows it is public.
#define GAME_COMPONENT(Type, Record)                                                                                   \
    OBJECT_TYPE(Type)                                                                                                  \
    INITIALIZABLE(Type, Record)
