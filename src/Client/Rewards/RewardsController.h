#pragma once

#include "Client/Rewards/RewardModel.h"
#include "Engine/Base/Disposable.h"

#include <functional>
#include <vector>

namespace Engine
{
class SceneObject;
}

namespace Game
{
class PreviewController;
struct ClientServices;

/// Shows rewards in anybody's window, and lets the player look at them before they are won:
///
///     Client().RewardsController->HandleRewards({MoneyRewardModel{"soft", 500}, BikeFlagRewardModel{2}}, *_row, true)
///         .AddTo(Disposables());
class RewardsController final : public Object
{
public:
    using StuntOpener = std::function<void(int bikeId, const std::string& stuntCode)>;

    /// `client` must outlive it.
    RewardsController(const ClientServices& client, Ref<PreviewController> previews, StuntOpener openStuntDemo)
        : _client(client), _previewController(previews), _openStuntDemo(std::move(openStuntDemo))
    {
    }

    /// A tile for each, in this order below `anchor`, until the handle is disposed.
    [[nodiscard]] Disposable HandleRewards(const std::vector<RewardModelBase>& rewards, SceneObject& anchor,
                                           bool isClickable);
    /// Opens its preview; money has none.
    void OnRewardViewClicked(const RewardModelBase& reward) const;
    /// Whether the reward is a bike, or something that a bike wears.
    bool HasStage(const RewardModelBase& reward) const;
    /// Puts that bike on a stage, in place of wherever the player is, until the handle is disposed.
    [[nodiscard]] Disposable ShowOnStage(const RewardModelBase& reward) const;

private:
    const ClientServices& _client;
    Ref<PreviewController> _previewController;
    StuntOpener _openStuntDemo;
};
}
