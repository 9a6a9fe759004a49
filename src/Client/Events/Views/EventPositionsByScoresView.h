#pragma once

#include "Client/Events/Views/PlayersScoresCollection.h"
#include "Runtime/InitializableComponent.h"

namespace Engine
{
class CanvasGroup;
class Label;
}

namespace Game
{
class TweenAnimation;

/// One row of the live list.
class EventPlayerPositionByScoreView final : public Component
{
    OBJECT_TYPE(EventPlayerPositionByScoreView)

    /// Seconds, out and in again each.
    static constexpr float FadeDuration = 0.2f;

    /// Cuts a name that is too long for the row.
    static std::string GetFormattedNickname(const std::string& nickname);

    /// With a fade, the row dims, changes and comes back.
    void Show(const PlayersScoresCollection::PlayerScore& rider, bool isOwn, bool isFadeAnimation);
    void Hide();

private:
    void Write() const;

    Ref<CanvasGroup> _texts;
    Ref<Label> _nicknameAndPositionText;
    Ref<Label> _scoresValueText;
    Ref<TweenAnimation> _visibleCurrentUserTextTween;
    Ref<TweenAnimation> _visibleOtherUserTextTween;

    std::optional<PlayersScoresCollection::PlayerScore> _rider;
    bool _isOwn = false;
    DisposableSlot _fade;
};

struct EventPositionsByScoresViewParams
{
    std::string CurrentUserNickname;
    int MinScorePermit = 0;
};

/// The three best of a running event, and a row for the player while he is not among them.
class EventPositionsByScoresView final : public InitializableComponent<EventPositionsByScoresViewParams>
{
    GAME_COMPONENT(EventPositionsByScoresView, EventPositionsByScoresViewParams)

    /// `scores` is the rider's total.
    void SyncScores(const std::string& nickname, int scores, bool isFadeAnimation);

    bool IsVisible() const { return _visible; }
    void PlayShow() { SetVisible(true); }
    void PlayHide() { SetVisible(false); }

private:
    void Init() override;
    void SetVisible(bool isVisible);
    void UpdatePositionsViews(bool isFadeAnimation);

    std::vector<Ref<EventPlayerPositionByScoreView>> _positions;
    Ref<TweenAnimation> _showTween;
    Ref<TweenAnimation> _hideTween;

    bool _visible = false;
    PlayersScoresCollection _playersScoresCollection;
};
}
