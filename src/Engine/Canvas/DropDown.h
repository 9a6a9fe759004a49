#pragma once

#include "Engine/Canvas/Button.h"
#include "Engine/Canvas/Label.h"
#include "Engine/Canvas/Toggle.h"

namespace Engine
{
/// One choice out of a list that opens on a click.
class DropDown : public Control
{
    OBJECT_TYPE(DropDown)

    const std::vector<std::string>& Options() const { return _options; }
    /// Closes the list and keeps the index if it still exists; nobody is notified.
    void SetOptions(std::vector<std::string> options);
    /// The index of the chosen option; 0 without options.
    int Value() const { return _value; }
    void SetValue(int index, Notify notify = Notify::Yes);
    const Observable<int>& Changed() const { return _changed; }

    bool IsOpen() const { return !_rows.empty(); }
    void Open();
    void Close();

    void OnPointerClick(const PointerEvent& event) override;

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void AddRow(int index);
    void PlaceList();
    void ShowCaption();

    std::vector<std::string> _options;
    int _value = 0;
    Ref<Label> _caption;
    /// An inactive child with a canvas of its own sorting. It is hung below the control, or above if there is no room.
    Ref<UiRect> _list;
    /// An inactive row with a label below it, copied for each option; its parent fits its height to the rows.
    Ref<Toggle> _row;
    /// Covers the screen behind the list, so that a click elsewhere closes it.
    Ref<Button> _outside;
    /// With more options than fit in this height the list scrolls.
    float _maxListHeight = 400;

    std::vector<Ref<Toggle>> _rows;
    DisposableGroup _whileOpen;
    ReactiveCommand<int> _changed;
};
}
