#pragma once

#include "Engine/Base/Disposable.h"
#include "Engine/Base/VectorInt.h"
#include "Engine/Scene/Component.h"
#include "Engine/Tasks/Task.h"
#include "Runtime/Game.h"

namespace Engine
{
class DropDown;
}

namespace Game
{
struct WorldDebugContext;

/// Gives the player any bike of the game data, and has it equipped.
class SelectBikeDebugDropdown final : public Component
{
    OBJECT_TYPE(SelectBikeDebugDropdown)

private:
    void OnEnabled() override;
    void OnDisabled() override;
    Task<> Select(std::string title);

    Ref<DropDown> _selectBikeDropdown;

    DisposableSlot _changes;
    DisposableSlot _dropDownSubscription;
};

/// Fills the screen with a picture of another width and the same shape.
class SelectDisplayResolutionDebugDropdown final : public Component
{
    OBJECT_TYPE(SelectDisplayResolutionDebugDropdown)

    /// The one that is given, and then one for each width on offer.
    static std::vector<Vector2Int> ResolutionsFor(Vector2Int native);

private:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override { _changes.Clear(); }

    Ref<DropDown> _dropdown;

    std::vector<Vector2Int> _resolutions;
    DisposableSlot _changes;
};

/// Loads any world of the catalogue in place of the present one.
class SelectWorldDropdown final : public Component
{
    OBJECT_TYPE(SelectWorldDropdown)

    /// Null without a world; then nothing can be loaded.
    void SetWorld(const WorldDebugContext* world) { _world = world; }

private:
    void OnEnabled() override;
    void OnDisabled() override { _changes.Clear(); }
    void OnDropdownValueChanged(int index) const;

    Ref<DropDown> _selectWorldDropdown;

    const WorldDebugContext* _world = nullptr;
    DisposableSlot _changes;
};
}
