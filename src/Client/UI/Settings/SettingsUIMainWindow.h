#pragma once

#include "Client/LocalStorage/GraphicRules.h"
#include "Client/UI/TweenKit/StateLooks.h"
#include "Client/UI/Windows/TypedWindow.h"

namespace Game
{
class AnimatedToggleView;

/// Sound, graphics and language, the legal documents and the way to the feedback form. Each choice counts at once.
class SettingsUIMainWindow final : public TypedWindow<SettingsUIMainWindow>
{
    OBJECT_TYPE(SettingsUIMainWindow)

    WindowTypes WindowType() const override { return WindowTypes::CommonWindow; }

private:
    void Init() override;
    void StepGraphics();
    void SetGraphicButtonText();
    void SetLocalizationLanguage();
    void ChooseLanguage();
    void OpenFeedback();

    Ref<AnimatedToggleView> _musicToggle;
    Ref<AnimatedToggleView> _ambientToggle;
    Ref<AnimatedToggleView> _bikeSoundsToggle;
    Ref<Button> _graphicButton;
    Ref<Label> _graphicButtonText;
    StateLooks<GraphicSettingsType> _graphicLooks;
    Ref<Button> _localizationButton;
    Ref<Label> _localizationButtonText;
    Ref<Button> _privatePolicyButton;
    Ref<Button> _termsOfUseButton;
    Ref<Button> _feedbackButton;

    Disposable _graphicText;
    /// The button walks up through the presets and down again.
    bool _isSteppingDown = false;
};
}
