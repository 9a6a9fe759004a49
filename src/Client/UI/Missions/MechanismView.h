#pragma once

#include "Client/ClientInitializableComponent.h"

namespace Engine
{
class Image;
class Label;
class Slider;
}

namespace Game
{
class MechanismInfoView;
class MechanismModel;
class SeparatorView;
class TweenAnimation;

struct MechanismViewParams
{
    std::shared_ptr<const MechanismModel> Model;
    /// Puts the side task's figures into its hint.
    std::function<std::string(std::string_view hint)> FillHintWithData;
};

/// The bar of one side task, with a mark at each border that pays. It is seen while it is initialised.
class MechanismView final : public ClientInitializableComponent<MechanismViewParams>
{
    GAME_COMPONENT(MechanismView, MechanismViewParams)

    /// Lets the bar be seen again after `HandleHideHUD`, which keeps it away also while a side task runs.
    void HandleShowHUD() { SetAllowed(true); }
    void HandleHideHUD() { SetAllowed(false); }

private:
    void Init() override;
    void SetAllowed(bool isAllowed);
    void SpawnSeparators();
    float BarValueOf(int progress) const;
    void ShowBarValue(float value) const;
    void OnProgressChanged(int progress);

    Ref<MechanismInfoView> _mechanismInfoView;
    Ref<Label> _hintText;
    Ref<Slider> _progressBar;
    /// At the moving end of the bar.
    Ref<Image> _bevelImage;
    Ref<SeparatorView> _separatorView;
    /// As wide as the bar.
    Ref<SceneObject> _mountRootSeparators;
    Ref<TweenAnimation> _progressBarUpAudioTween;
    Ref<TweenAnimation> _progressBarDownAudioTween;

    /// One for each interval.
    std::vector<Ref<SeparatorView>> _separators;
    bool _isAllowed = true;
};
}
