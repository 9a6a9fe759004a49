/*
 * Keeps the rows of a score list in step with a ranking. A new total goes into the collection,
 * which ranks it, and then each row gets the entry at its own index or is hidden. Init has to come
 * before any sync, because it replaces the collection with one that knows the least score.
 */
#include "Client/Events/Views/EventPositionsByScoresView.h"

#include "Client/UI/Localization/AmountText.h"
#include "Client/UI/TweenKit/TweenAnimation.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Text.h"
#include "Engine/Canvas/Canvas.h"
#include "Engine/Canvas/Label.h"
#include "Engine/Tween/Tweens.h"

namespace Game
{
DESCRIBE_TYPE(EventPlayerPositionByScoreView, Component, FIELD(_texts), FIELD(_nicknameAndPositionText),
              FIELD(_scoresValueText), FIELD(_visibleCurrentUserTextTween), FIELD(_visibleOtherUserTextTween));
DESCRIBE_TYPE(EventPositionsByScoresView, Component, FIELD(_positions), FIELD(_showTween), FIELD(_hideTween));

namespace
{
constexpr int LongestNickname = 9;
constexpr float FadedAlpha = 0.5f;
}

std::string EventPlayerPositionByScoreView::GetFormattedNickname(const std::string& nickname)
{
    // A name of 9 characters stays whole, while one of 10 is cut with 8 as the limit and gets
    // three dots.
    if (Text::CharacterCount(nickname) <= LongestNickname)
        return nickname;
    return std::string(Text::Cut(nickname, LongestNickname - 1)) + "...";
}

void EventPlayerPositionByScoreView::Show(const PlayersScoresCollection::PlayerScore& rider, bool isOwn,
                                          bool isFadeAnimation)
{
    // Name, score and position are all compared, so a sync that changes nothing for this row does
    // not restart its fade.
    if (_rider == rider)
        return;
    const bool wasShown = _rider.has_value();
    _rider = rider;
    _isOwn = isOwn;
    GetSceneObject().SetActive(true);
    if (!isFadeAnimation || !wasShown)
        return Write();

    const auto fade = [this](float from, float to) {
        return Tweens::Between(from, to, FadeDuration, [this](float alpha) { _texts->SetAlpha(alpha); }).SetOwner(this);
    };
    // Starts from the present alpha, so a fade that begins during another does not jump. The
    // labels change only at the dimmest point, and Write reads the entry stored by then. The
    // lambda is captured by copy because the local one is gone when this runs.
    _fade = Disposable(fade(_texts->Alpha(), FadedAlpha).OnCompleted([this, fade] {
        Write();
        _fade = Disposable(fade(FadedAlpha, 1));
    }));
}

void EventPlayerPositionByScoreView::Hide()
{
    // Without an entry, the next Show writes at once instead of fading. The fade must stop too,
    // since its completion calls Write, which needs an entry.
    _rider.reset();
    _fade.Clear();
    _texts->SetAlpha(1);
    GetSceneObject().SetActive(false);
}

void EventPlayerPositionByScoreView::Write() const
{
    _nicknameAndPositionText->SetPlainText(Format("{0} {1}", _rider->Position, GetFormattedNickname(_rider->Nickname)));
    _scoresValueText->SetPlainText(AmountText(_rider->Score));
    RestartEither(_isOwn, _visibleCurrentUserTextTween, _visibleOtherUserTextTween);
}

void EventPositionsByScoresView::Init()
{
    _playersScoresCollection = PlayersScoresCollection(InputParams().MinScorePermit);
    UpdatePositionsViews(false);
}

void EventPositionsByScoresView::SyncScores(const std::string& nickname, int scores, bool isFadeAnimation)
{
    _playersScoresCollection.SyncScores(nickname, scores);
    UpdatePositionsViews(isFadeAnimation);
}

void EventPositionsByScoresView::SetVisible(bool isVisible)
{
    _visible = isVisible;
    RestartEither(isVisible, _showTween, _hideTween);
}

void EventPositionsByScoresView::UpdatePositionsViews(bool isFadeAnimation)
{
    const std::string& own = InputParams().CurrentUserNickname;
    const auto top = _playersScoresCollection.GetPlayersForTop(own);
    for (size_t row = 0; row < _positions.size(); ++row)
    {
        // With the own rider in seventh place, indices 0 to 2 hold the leaders and index 3 holds
        // him.
        if (row < top.size())
            _positions[row]->Show(top[row], top[row].Nickname == own, isFadeAnimation);
        else
            _positions[row]->Hide();
    }
}
}
