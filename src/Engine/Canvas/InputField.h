#pragma once

#include "Engine/Canvas/Control.h"
#include "Engine/Canvas/Label.h"

namespace Engine
{
enum class Key : uint8_t;
struct Keystroke;

/// Text that the player types. While it has the keyboard, the game's axes and buttons do not.
class InputField : public Control, public IDragHandler
{
    OBJECT_TYPE(InputField)

    const std::string& GetText() const { return _text; }
    /// Drops control characters and what exceeds the limit, as typing does.
    void SetText(std::string_view text, Notify notify = Notify::Yes);
    /// 0 for none.
    int CharacterLimit() const { return _characterLimit; }
    void SetCharacterLimit(int limit);

    /// Takes the keyboard from any other field.
    void BeginEdit();
    void EndEdit();

    const Observable<std::string>& Changed() const { return _changed; }
    /// Return was pressed in a field of one line; the edit ends after it.
    const Observable<std::string>& Submitted() const { return _submitted; }
    const Observable<std::string>& EditBegun() const { return _editBegun; }
    /// Fires when the field is left by return, escape, a press elsewhere or being switched off, locked or hidden.
    const Observable<std::string>& EditEnded() const { return _editEnded; }

    void OnPointerDown(const PointerEvent& event) override;
    void OnDragged(const PointerEvent& event) override;

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void OnFrame() override;
    void Type(const Keystroke& stroke);
    void RunShortcut(Key key);
    void Paste(std::string text);
    void MoveCaret(int index, bool extendsSelection);
    void MoveCaretByLines(int lines, bool extendsSelection);
    void Erase(int direction);
    void ReplaceSelection(std::string_view typed);
    /// Takes what is still under composition into the text.
    void WriteComposition();
    std::u32string Acceptable(std::string_view text, size_t keptCount) const;
    /// What is shown of the composition: as much as there is room for.
    std::u32string Composed() const;
    void Store(const std::string& text, int caretIndex, Notify notify);
    int Length() const;
    int SelectionStart() const { return std::min(_caretIndex, _selectionIndex); }
    int SelectionEnd() const { return std::max(_caretIndex, _selectionIndex); }
    void Show();
    void ShowCaret();

    std::string _text;
    int _characterLimit = 0;
    bool _multiLine = false;
    /// Fills a parent with a mask, and is moved to keep the caret in view.
    Ref<Label> _label;
    /// Shown while the field is empty; may be none.
    Ref<SceneObject> _placeholder;
    /// A child of the label. It blinks, or is stretched over the selection.
    Ref<Graphic> _caret;

    bool _isEditing = false;
    int _caretIndex = 0;
    /// The other end of the selection.
    int _selectionIndex = 0;
    /// Stands at the caret, and is not yet of the text.
    std::string _composition;
    double _caretMovedAt = 0;
    DisposableSlot _keyboard;
    ReactiveCommand<std::string> _changed;
    ReactiveCommand<std::string> _submitted;
    ReactiveCommand<std::string> _editBegun;
    ReactiveCommand<std::string> _editEnded;
};
}
