#pragma once

#include "Client/UI/Windows/TypedWindow.h"

namespace Game
{
struct TutorialProgressTextWindowParams
{
    /// A phrase key.
    std::string Message;
    /// The buttons of "settings/Input" whose keys the phrase names.
    std::vector<std::string_view> Keys;
    int CurrentAmount = 0;
    int TargetAmount = 0;
    /// The text makes room for a mission. Silent until it changes.
    Observable<bool> AnyMissionActiveChanged;
    bool IsAnyMissionActive = false;
};

/// Says what to gather, and how much of it the player has.
class TutorialProgressTextWindow final
    : public TypedWindow<TutorialProgressTextWindow, TutorialProgressTextWindowParams>
{
    OBJECT_TYPE(TutorialProgressTextWindow)

    WindowTypes WindowType() const override { return WindowTypes::CityWindow; }
    bool IsModal() const override { return false; }
    bool IsFullScreen() const override { return false; }
    bool IsCloseByHardwareButtonAllowed() const override { return false; }

    void UpdateProgress(int currentAmount, int targetAmount);

private:
    void Init() override;

    Ref<Label> _messageLabel;
    std::string _progressFormat = " {0:N0}/{1:N0}";
    Ref<TweenAnimation> _showTween;
    Ref<TweenAnimation> _hideTween;

    DisposableSlot _keys;
    DisposableSlot _text;
};
}
