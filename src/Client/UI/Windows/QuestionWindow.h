#pragma once

#include "Client/UI/Windows/TypedWindow.h"

namespace Game
{
/// All texts are phrase keys.
struct QuestionWindowParams
{
    std::string TitleKey;
    std::string TextKey;
    /// What the question is about, such as a player's name; shown letter for letter, if there is one.
    std::string Subject;
    std::string YesKey = "common_ok";
    /// Empty for a message that is only acknowledged.
    std::string NoKey;
};

/// A message with one button, or a question with two.
class QuestionWindow final : public TypedWindow<QuestionWindow, QuestionWindowParams>
{
    OBJECT_TYPE(QuestionWindow)

    /// Ends when the window has closed: with none if by neither of the buttons. Cancelling takes the window away.
    static Task<std::optional<bool>> Ask(Params question);
    /// The answer to a question that is shown already; ends as `Ask` does.
    static Task<std::optional<bool>> AnswerTo(WindowLease<QuestionWindow> question);

    WindowTypes WindowType() const override { return WindowTypes::CommonWindow; }
    bool IsFullScreen() const override { return false; }

private:
    void Init() override;
    void Answer(bool isYes);

    Ref<Label> _titleText;
    Ref<Label> _descriptionText;
    Ref<Label> _subjectText;
    Ref<Button> _yesButton;
    Ref<Button> _noButton;

    std::optional<bool> _answer;
};
}
