/*
 * Edits text with a caret and a selection. During an edit `OnFrame` hands keystrokes to `Type`,
 * which moves the caret or changes the text through `ReplaceSelection` and `Store`; `Store`
 * refreshes label and caret, then notifies. Caret and selection count characters, not bytes, and
 * the selection lies between `_caretIndex` and `_selectionIndex`. Listeners run in the middle of
 * these calls and may end the edit, which is why `_isEditing` is looked at again after them.
 */
#include "Engine/Canvas/InputField.h"

#include "Engine/Base/Text.h"
#include "Engine/Base/Time.h"
#include "Engine/Canvas/Canvas.h"
#include "Engine/Canvas/Markup.h"
#include "Engine/Input/Input.h"

namespace Engine
{
namespace
{
constexpr float CaretWidth = 2;
constexpr double BlinkSeconds = 1;
constexpr float SelectionAlpha = 0.35f;

// The last field to begin an edit, shared by all fields. It is not emptied at the end, as
// `EndEdit` does nothing on a field that is not being edited.
Ref<InputField> editedField;
}

DESCRIBE_TYPE(InputField, Control, FIELD(_text), FIELD(_characterLimit), FIELD(_multiLine), FIELD(_label),
              FIELD(_placeholder), FIELD(_caret));

void InputField::SetText(std::string_view text, Notify notify)
{
    const std::string accepted = Text::Encode(Acceptable(text, 0));
    if (accepted != _text)
        Store(accepted, Text::CharacterCount(accepted), notify);
}

void InputField::SetCharacterLimit(int limit)
{
    _characterLimit = limit;
    SetText(_text);
}

void InputField::BeginEdit()
{
    // Asked before the other field is ended too, so that a field that cannot begin does not end
    // another's edit.
    const auto mayBegin = [this] { return !_isEditing && IsRunning() && IsInteractable(); };
    if (mayBegin() && editedField)
        editedField->EndEdit();
    if (!mayBegin()) // also after the other's listeners had their say
        return;
    editedField = this;
    _isEditing = true;
    _keyboard = Input::BeginTextEntry();
    MoveCaret(Length(), false);
    _editBegun.Execute(_text);
}

void InputField::EndEdit()
{
    // Writing can notify a listener that calls `EndEdit` again. The inner call then finishes the
    // edit, and the outer one finds the flag down and does not notify twice.
    if (_isEditing)
        WriteComposition();
    if (!std::exchange(_isEditing, false))
        return;
    _keyboard.Clear();
    // With the flag down this also hides the caret and puts the text back to its unshifted place.
    MoveCaret(0, false);
    _editEnded.Execute(_text);
}

void InputField::OnPointerDown(const PointerEvent& event)
{
    Control::OnPointerDown(event);
    BeginEdit();
    if (!_isEditing)
        return;
    // The composition becomes text first, so that the index from `CaretNear` counts it.
    WriteComposition();
    MoveCaret(_label->CaretNear(_label->GetRect().ScreenToLocal(event.Position)), Input::IsHeld(Key::Shift));
}

void InputField::OnDragged(const PointerEvent& event)
{
    if (_isEditing)
        MoveCaret(_label->CaretNear(_label->GetRect().ScreenToLocal(event.Position)), true);
}

void InputField::OnEnabled()
{
    Control::OnEnabled();
    Show();
}

void InputField::OnDisabled()
{
    Control::OnDisabled();
    EndEdit();
}

void InputField::OnFrame()
{
    if (!_isEditing)
        return;
    const bool wasPressedElsewhere =
        !IsPressed() && std::ranges::count(Input::Touches(), TouchPhase::Began, &Touch::Phase) > 0;
    if (wasPressedElsewhere || !IsInteractable() || Canvas::Hides(GetSceneObject()))
        return EndEdit();
    const bool hasComposed = std::exchange(_composition, Input::Composition()) != Input::Composition();
    // The flag is asked for each stroke: after Enter or Escape ends the edit, the rest of the
    // frame's strokes are dropped.
    for (const Keystroke& stroke : Input::Keystrokes())
        if (_isEditing)
            Type(stroke);
    if (!_isEditing) // a listener may have ended the edit, or the field
        return;
    if (!_composition.empty() && _caretIndex != _selectionIndex)
        ReplaceSelection("");
    hasComposed ? Show() : ShowCaret();
}

void InputField::WriteComposition()
{
    // Cleared first, or `Show` would draw it beside the text it has become.
    _composition.clear();
    if (const std::string text = Input::TakeComposition(); !text.empty())
        ReplaceSelection(text);
}

void InputField::Type(const Keystroke& stroke)
{
    if (!stroke.Text.empty())
        return ReplaceSelection(stroke.Text);
    if (stroke.Control)
        return RunShortcut(stroke.Key);
    // With 2 to 5 selected, Left goes to 2 and Right to 5; with Shift the caret moves on by one.
    const bool leavesSelection = _caretIndex != _selectionIndex && !stroke.Shift;
    switch (stroke.Key)
    {
    case Key::Left: return MoveCaret(leavesSelection ? SelectionStart() : _caretIndex - 1, stroke.Shift);
    case Key::Right: return MoveCaret(leavesSelection ? SelectionEnd() : _caretIndex + 1, stroke.Shift);
    case Key::Up: return MoveCaretByLines(1, stroke.Shift);
    case Key::Down: return MoveCaretByLines(-1, stroke.Shift);
    case Key::Home: return MoveCaret(0, stroke.Shift);
    case Key::End: return MoveCaret(Length(), stroke.Shift);
    case Key::Backspace: return Erase(-1);
    case Key::Delete: return Erase(1);
    case Key::Escape: return EndEdit();
    case Key::Enter:
        if (_multiLine)
            return ReplaceSelection("\n");
        _submitted.Execute(_text);
        return EndEdit();
    default: return;
    }
}

void InputField::RunShortcut(Key key)
{
    // By the layout: the key with an A on it selects all.
    const std::string letter = Input::CapOf(key);
    if (letter == "A")
    {
        MoveCaret(0, false);
        MoveCaret(Length(), true);
    }
    if ((letter == "C" || letter == "X") && _caretIndex != _selectionIndex)
        Input::SetClipboard(
            Text::Encode(Text::Decode(_text).substr(SelectionStart(), SelectionEnd() - SelectionStart())));
    if (letter == "X")
        ReplaceSelection("");
    if (letter == "V")
        Paste(Input::Clipboard());
}

void InputField::Paste(std::string text)
{
    // Words that stood on two lines, or in two columns, stay apart.
    std::ranges::replace(text, '\t', ' ');
    if (!_multiLine)
        std::ranges::replace(text, '\n', ' ');
    ReplaceSelection(text);
}

void InputField::MoveCaret(int index, bool extendsSelection)
{
    _caretIndex = std::clamp(index, 0, Length());
    if (!extendsSelection)
        _selectionIndex = _caretIndex;
    _caretMovedAt = Time::RealNow();
    ShowCaret();
}

void InputField::MoveCaretByLines(int lines, bool extendsSelection)
{
    const Rect caret = _label->CaretAt(_caretIndex);
    // Aims one caret height up or down and takes the nearest place. The column is not remembered
    // across a shorter line.
    MoveCaret(_label->CaretNear(caret.Center() + Vector2::Up * caret.Height * static_cast<float>(lines)),
              extendsSelection);
}

void InputField::Erase(int direction)
{
    if (_caretIndex == _selectionIndex)
        _selectionIndex = std::clamp(_caretIndex + direction, 0, Length());
    ReplaceSelection("");
}

void InputField::ReplaceSelection(std::string_view typed)
{
    std::u32string characters = Text::Decode(_text);
    characters.erase(SelectionStart(), SelectionEnd() - SelectionStart());
    // Asked after the erasure, so that the selection makes room: at a limit of 10 with 3 of 10
    // selected, 7 are kept and 3 may come in.
    const std::u32string added = Acceptable(typed, characters.size());
    characters.insert(SelectionStart(), added);
    Store(Text::Encode(characters), SelectionStart() + static_cast<int>(added.size()), Notify::Yes);
}

std::u32string InputField::Acceptable(std::string_view text, size_t keptCount) const
{
    constexpr char32_t DeleteCharacter = 0x7F;
    std::u32string characters = Text::Decode(text);
    std::erase_if(characters,
                  [this](char32_t code) { return code == '\n' ? !_multiLine : code < ' ' || code == DeleteCharacter; });
    // The inner `min` keeps the unsigned difference from wrapping: a limit of 5 with 8 kept leaves
    // 0. A limit of 0 or less means none.
    if (const auto limit = static_cast<size_t>(_characterLimit); _characterLimit > 0)
        characters.resize(std::min(characters.size(), limit - std::min(keptCount, limit)));
    return characters;
}

std::u32string InputField::Composed() const
{
    return Acceptable(_composition, Length());
}

void InputField::Store(const std::string& text, int caretIndex, Notify notify)
{
    const bool isNew = std::exchange(_text, text) != text;
    // Set before `Show`, which splits the text here.
    _caretIndex = caretIndex;
    Show();
    MoveCaret(caretIndex, false);
    if (isNew && notify == Notify::Yes)
        _changed.Execute(text);
}

int InputField::Length() const
{
    return Text::CharacterCount(_text);
}

void InputField::Show()
{
    _label->SetWrap(_multiLine);
    const std::string composed = Text::Encode(Composed());
    const std::string_view before = Text::Cut(_text, _caretIndex);
    const std::string_view after = std::string_view(_text).substr(before.size());
    // Only a composition needs markup, for its underline. The text around it is escaped, or a
    // typed tag would be obeyed.
    if (composed.empty())
        _label->SetPlainText(_text);
    else
        _label->SetText(Markup::Escape(before) + "<u>" + Markup::Escape(composed) + "</u>" + Markup::Escape(after));
    if (_placeholder)
        _placeholder->SetActive(_text.empty() && composed.empty());
    ShowCaret();
}

void InputField::ShowCaret()
{
    UiRect& text = _label->GetRect();
    _caret->SetEnabled(_isEditing);
    if (!_isEditing)
        return text.SetAnchoredPosition({});

    // The text moves as little as it takes to show the caret, and back as soon as there is room.
    const Rect room = text.LocalRect();
    // The label also holds the composition, and the caret stands behind it.
    const int composedLength = static_cast<int>(Composed().size());
    const Rect caret = _label->CaretAt(_caretIndex + composedLength);
    const Rect last = _label->CaretAt(Length() + composedLength);
    const float right = room.Max().X - CaretWidth;
    Vector2 shift = text.AnchoredPosition();
    // Takes back shift that the text no longer needs. With `right` at 98 and the text's end at
    // 150, a shift of -80 becomes -52; if the text fits, 0. The clamp below then brings the caret
    // in: for a caret at 20 and room from 0, -52 becomes -20.
    shift = {std::max(shift.X, std::min(right - last.X, 0.0f)), std::min(shift.Y, std::max(room.Y - last.Y, 0.0f))};
    if (_multiLine)
        shift.Y = Math::Clamp(shift.Y, room.Y - caret.Y, room.Max().Y - caret.Max().Y);
    else
        shift = {Math::Clamp(shift.X, room.X - caret.X, right - caret.X), 0};
    text.SetAnchoredPosition(shift);

    // A selection over several lines is shown as the whole of them.
    const Rect other = _caretIndex == _selectionIndex ? caret : _label->CaretAt(_selectionIndex);
    Rect mark = Rect::FromMinMax(Min(caret.Min(), other.Min()), Max(caret.Max(), other.Max()) + Vector2{CaretWidth, 0});
    if (caret.Y != other.Y)
        mark = {room.X, mark.Y, room.Width, mark.Height};
    UiRect& rect = _caret->GetRect();
    // Anchored at the label's pivot and with its own pivot at zero, the mark has its lower left
    // corner at `mark.Min()`.
    rect.SetAnchors(Anchors::At(text.Pivot()));
    rect.SetPivot({});
    rect.SetAnchoredPosition(mark.Min());
    rect.SetExtraSize(mark.Size());
    Input::SetTextArea(rect.WorldRect());

    // Lit for the first half of each second since the last move: 1.3 is lit, 1.7 dark. `MoveCaret`
    // starts this over, so a moving caret stays lit.
    const bool isLit = std::fmod(Time::RealNow() - _caretMovedAt, BlinkSeconds) < BlinkSeconds / 2;
    _caret->SetAlpha(_caretIndex != _selectionIndex ? SelectionAlpha : isLit ? 1 : 0);
}
}
