/*
 * Builds reward tiles below an anchor and opens the fitting preview when one is pressed. The click
 * of a tile brings its reward to `OnRewardViewClicked`, which opens the stunt demo or a window
 * with the look. For the stage, ask `HasStage` before `ShowOnStage`.
 */
#include "Client/Rewards/RewardsController.h"

#include "Client/Rewards/BikeLookPreviewWindow.h"
#include "Client/Rewards/PreviewController.h"
#include "Client/Rewards/RewardView.h"
#include "Client/UI/Windows/IWindowManager.h"
#include "Engine/Scene/Catalogue.h"
#include "Runtime/TemplatePool.h"
#include "Shared/User/Parts/UserBikes.h"
#include "Shared/User/User.h"

namespace Game
{
Disposable RewardsController::HandleRewards(const std::vector<RewardModelBase>& rewards, SceneObject& anchor,
                                            bool isClickable)
{
    const Ref<RewardView> tile = Catalogue::Get<RewardView>("templates/rewards/Reward");
    // The tiles share one group, which the returned handle takes over, so the caller gives up the
    // whole row at once.
    const auto views = std::make_shared<DisposableGroup>();
    for (const RewardModelBase& reward : rewards)
    {
        RewardView& view = _client.TemplatePool->Get(tile, {reward, isClickable}, &anchor).AddTo(*views);
        view.GetTransform().SetLocalScale(Vector3::One);
        // The lambda keeps a copy of the reward, since the caller's list may be gone by the time
        // of a click.
        view.Clicked()
            .Subscribe([self = Ref(this), reward] { self->OnRewardViewClicked(reward); })
            .AddTo(view.Disposables());
    }
    return Disposable::Owning(views);
}

void RewardsController::OnRewardViewClicked(const RewardModelBase& reward) const
{
    if (const auto* stunt = std::get_if<BikeStuntRewardModel>(&reward))
        _openStuntDemo(_client.User->Bikes().EquippedBikeId().Value(), stunt->StuntCode);
    else if (const std::optional<CustomizationItem> look = LookOf(reward, _client.User, *_client.Content))
        _client.WindowManager->Show<BikeLookPreviewWindow>({*look, _previewController});
}

bool RewardsController::HasStage(const RewardModelBase& reward) const
{
    return LookOf(reward, _client.User, *_client.Content).has_value();
}

Disposable RewardsController::ShowOnStage(const RewardModelBase& reward) const
{
    // Needs a reward for which `HasStage` is true: money and stunts have no look to dereference.
    return _previewController->ShowPreview(*LookOf(reward, _client.User, *_client.Content));
}
}
