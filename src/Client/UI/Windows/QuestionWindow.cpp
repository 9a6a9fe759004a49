/*
 * Shows a message or question and hands the button pressed back as a task. `Init` fills the texts
 * and buttons from the record, and `Answer` stores the choice that `AnswerOf` reads through
 * `_answer`.
 */
#include "Client/UI/Windows/QuestionWindow.h"

#include "Client/UI/Windows/AnswerOf.h"

namespace Game
{
DESCRIBE_TYPE(QuestionWindow, Window, FIELD(_titleText), FIELD(_descriptionText), FIELD(_subjectText),
              FIELD(_yesButton), FIELD(_noButton));

Task<std::optional<bool>> QuestionWindow::Ask(Params question)
{
    return AnswerTo(Client().WindowManager->Show<QuestionWindow>(std::move(question)));
}

Task<std::optional<bool>> QuestionWindow::AnswerTo(WindowLease<QuestionWindow> question)
{
    return AnswerOf(question, &QuestionWindow::_answer);
}

void QuestionWindow::Init()
{
    const auto& [title, text, subject, yes, no] = InputParams();
    Localize(_titleText, title);
    Localize(_descriptionText, text);
    _subjectText->SetPlainText(subject);
    _subjectText->GetSceneObject().SetActive(!subject.empty());
    Localize(_yesButton->GetSceneObject().FindBelow<Label>(), yes);
    _noButton->GetSceneObject().SetActive(!no.empty());
    if (!no.empty())
        Localize(_noButton->GetSceneObject().FindBelow<Label>(), no);

    // The object is used again for later questions, so an old answer must not pass for one to this
    // question.
    _answer.reset();
    OnClick(_yesButton, [this] { Answer(true); });
    OnClick(_noButton, [this] { Answer(false); });
}

void QuestionWindow::Answer(bool isYes)
{
    // Stored before closing, so that it is there for whoever hears of the close.
    _answer = isYes;
    Close();
}
}
