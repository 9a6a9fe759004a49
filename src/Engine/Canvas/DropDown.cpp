/*
 * Shows the chosen option and opens a list of rows to choose another from. Opening copies the row
 * template once per option and keeps the copies in `_rows`, which also tells whether the list is
 * open; closing destroys them. What is subscribed meanwhile sits in `_whileOpen` and ends with the
 * list. A click on a row, like a new set of options, ends in `SetValue`, which fits the index to
 * the options.
 */
#include "Engine/Canvas/DropDown.h"

#include "Engine/Scene/Instantiate.h"

namespace Engine
{
DESCRIBE_TYPE(DropDown, Control, FIELD(_options), FIELD(_value), FIELD(_caption), FIELD(_list), FIELD(_row),
              FIELD(_outside), FIELD(_maxListHeight));

void DropDown::SetOptions(std::vector<std::string> options)
{
    // Rows hold indices into the old options, so they go first.
    Close();
    _options = std::move(options);
    SetValue(_value, Notify::No);
}

void DropDown::SetValue(int index, Notify notify)
{
    // The lower bound is applied last, so that no options give 0: `min(7, -1)` is -1, then 0. With
    // three options 7 becomes 2.
    index = std::max(std::min(index, static_cast<int>(_options.size()) - 1), 0);
    const bool isNew = std::exchange(_value, index) != index;
    ShowCaption();
    if (isNew && notify == Notify::Yes)
        _changed.Execute(index);
}

void DropDown::Open()
{
    if (IsOpen() || _options.empty())
        return;
    for (int index = 0; index < std::ssize(_options); ++index)
        AddRow(index);
    if (_outside)
        _outside->Clicked().Subscribe([this] { Close(); }).AddTo(_whileOpen);
    _list->GetSceneObject().SetActive(true);
    PlaceList();
}

void DropDown::Close()
{
    if (!IsOpen())
        return;
    _whileOpen.Clear();
    // `_rows` is empty before the first row goes, so a `Close` from within returns at once.
    for (const Ref<Toggle>& row : std::exchange(_rows, {}))
        if (row)
            row->GetSceneObject().DestroyImmediate();
    _list->GetSceneObject().SetActive(false);
}

void DropDown::OnPointerClick(const PointerEvent& event)
{
    // A click between the rows comes up to here too.
    if (IsInteractable() && !(event.Target && event.Target->GetSceneObject().IsBelow(_list->GetSceneObject())))
        Open();
}

void DropDown::OnEnabled()
{
    Control::OnEnabled();
    SetValue(_value, Notify::No);
}

void DropDown::OnDisabled()
{
    Control::OnDisabled();
    Close();
}

void DropDown::AddRow(int index)
{
    Toggle& row = Instantiate(*_row, {.Parent = _row->GetSceneObject().Parent()});
    _rows.emplace_back(&row);
    if (Label* label = row.GetSceneObject().FindBelow<Label>())
        label->SetPlainText(_options[index]);
    // Set before `choose` is subscribed, or marking the current row would count as a choice.
    row.SetOn(index == _value);
    row.GetSceneObject().SetActive(true);
    const auto choose = [this, index] {
        Close();
        SetValue(index);
    };
    row.Changed().Subscribe(choose).AddTo(_whileOpen);
}

void DropDown::PlaceList()
{
    // A gap of 4 becomes -4 below and 4 above; `abs` lets the next opening read it back either
    // way.
    const auto hang = [this](float side) {
        const float gap = std::abs(_list->AnchoredPosition().Y);
        _list->SetAnchors({{0, side}, {1, side}});
        _list->SetPivot({0.5f, 1 - side});
        _list->SetAnchoredPosition({0, side == 0 ? -gap : gap});
    };
    hang(0);
    const UiRect& rows = *_row->GetRect().ParentRect();
    _list->SetHeight(std::min(rows.Height(), _maxListHeight));
    if (_list->WorldRect().Y < 0)
        hang(1);
}

void DropDown::ShowCaption()
{
    if (_caption)
        _caption->SetPlainText(_options.empty() ? "" : _options[_value]);
}
}
