#pragma once

#include "Client/Player/Bike/IPlayerViewSkinFactory.h"
#include "Client/Player/Bike/PlayerWorld.h"
#include "Engine/Animation/AnimatorController.h"
#include "Runtime/InitializableComponent.h"

namespace Game
{
class BikeAnimationController;
class SkinBase;

/// Stays on a bike or a rider and decides when it is seen: it asks a factory for a skin, places that below itself and
/// hands it back. In the city it keeps a skin only near the viewer, and stops its animation a little sooner; in a
/// garage it shows one from the start.
class PlayerViewCore : public InitializableComponentBase
{
    RECORD(PlayerViewCore)

    /// Whether it has a skin; one that is still on its way does not count.
    bool IsShowing() const { return _shownSkin != nullptr; }
    /// Asks for a skin, unless one is on its way. It replaces the present one.
    void ShowVisual();
    /// Hands the skin back and calls off the one that is on its way.
    void HideVisual();
    /// None without a skin.
    Ref<BikeAnimationController> GetBikeAnimationController() const;

    // These go on to the skin's animation.
    void SetStuntButton(int stuntButton) const;
    void InterruptStunt() const;
    /// They hold for later skins too.
    void OverrideClips(const ClipsByName& clips);

protected:
    /// An override calls this one, when it is ready for a skin.
    void Init() override;
    void OnEnabled() override { _nextCheckTime = 0; }

    /// Each frame, also without a skin.
    virtual void UpdateVisual() {}
    /// Whether someone has taken the skin away from below the view.
    virtual bool IsSkinStateNotValid() const;
    virtual void OnNeedToEnableSkin(bool isNeeded);

private:
    virtual const PlayerObjectParams& Owner() const = 0;
    /// Ends by calling `TakeSkin`, if there is one.
    virtual Task<> InitView() = 0;
    /// Gives it back to its factory.
    virtual void DisposeSkin(SkinBase& skin) = 0;
    virtual void PublishSkin(Ref<SkinBase> skin) = 0;

    template <class Kind>
    friend class PlayerViewBase;

    void OnFrame() final;
    void UpdateVisibility();
    bool IsNearViewer(int cells) const;
    void TakeSkin(SkinBase& skin);
    void ReturnSkin();

    /// In cells of the city's grid: up to the first it keeps its skin, and up to the second the skin is animated.
    int _disposeCellDistance = 2;
    int _disableCellDistance = 1;
    /// Seconds between two checks of another player's view. Each adds a share of the scatter, so that they do not fall
    /// together.
    float _tickIntervalSeconds = 1;
    float _tickIntervalSecondsScatter = 0.5f;

    Ref<SkinBase> _shownSkin;
    DisposableSlot _skinLoad;
    ClipsByName _clipOverrides;
    float _checkSeconds = 0;
    double _nextCheckTime = 0;
};

/// The typed shell. `Kind` names the `Skin`, its `SkinParams`, and `ViewParams` that have `Owner` and
/// `ViewSkinFactory`.
template <class Kind>
class PlayerViewBase : public WithParams<PlayerViewCore, typename Kind::ViewParams>
{
public:
    using SkinType = typename Kind::Skin;

    /// None while there is none.
    const ReadOnlyProperty<Ref<SkinType>>& Skin() const { return _skin; }

protected:
    const PlayerObjectParams& Owner() const final { return this->InputParams().Owner; }
    virtual typename Kind::SkinParams GetSkinParams() = 0;
    /// Called before the subscribers of `Skin` hear of it. What goes into the skin's `Disposables()` ends when it goes
    /// back.
    virtual void OnSkinChanged(SkinType& skin) = 0;

private:
    Task<> InitView() final
    {
        if (const auto factory = this->InputParams().ViewSkinFactory)
        {
            const auto creation = factory->CreatePlayerViewSkin(Owner(), GetSkinParams());
            const Ref<SkinType> skin = co_await creation;
            if (skin)
                this->TakeSkin(*skin);
        }
    }

    void DisposeSkin(SkinBase& skin) final
    {
        const auto factory = this->InputParams().ViewSkinFactory;
        factory ? factory->DisposeView(static_cast<SkinType&>(skin)) : static_cast<SkinType&>(skin).Dispose();
    }

    void PublishSkin(Ref<SkinBase> skin) final
    {
        const Ref<SkinType> typed = static_cast<SkinType*>(skin.Get());
        if (typed)
            OnSkinChanged(*typed);
        _skin.SetValue(typed);
    }

    ReactiveProperty<Ref<SkinType>> _skin;
};
}
