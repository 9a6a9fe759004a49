/*
 * Measures the captions of an object's children and gives them a common font size. The captions
 * are collected once, on creation, so a button added later is not counted. Each late frame
 * compares the situation with the last one, and measures again only if it differs.
 */
#include "Client/UI/Layout/EvenCaptions.h"

#include "Engine/Base/Format.h"
#include "Engine/Canvas/Label.h"

namespace Game
{
DESCRIBE_TYPE(EvenCaptions, Component);

void EvenCaptions::OnCreated()
{
    for (const SceneObject* button : GetSceneObject().Children())
        if (const SceneObject* text = button->FindChild("Text"))
            if (Label* label = text->Find<Label>())
                _captions.push_back({label, label->FontSize()});
}

std::string EvenCaptions::Situation() const
{
    std::string situation = Format("{0}", UiRect::Of(*this).Width());
    for (const Caption& caption : _captions)
        situation += (caption.Text->GetSceneObject().IsActiveInScene() ? "|" : "-") + caption.Text->GetText();
    return situation;
}

void EvenCaptions::OnLateFrame()
{
    std::string situation = Situation();
    if (situation == _situation)
        return;
    _situation = std::move(situation);
    float common = Math::Infinity;
    // The template's sizes go back first; measured from the last common size, the captions could
    // never grow again.
    for (const Caption& caption : _captions)
        caption.Text->SetFontSize(caption.Size);
    for (const Caption& caption : _captions)
        if (caption.Text->GetSceneObject().IsActiveInScene())
            common = std::min(common, caption.Text->ShownFontSize());
    // Shown sizes of 30 and 22 make both 22. With no active caption `common` stays infinite, and
    // each keeps its template's size.
    for (const Caption& caption : _captions)
        caption.Text->SetFontSize(std::min(common, caption.Size));
}
}
