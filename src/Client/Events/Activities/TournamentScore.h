/*
 * Counts points one at a time and publishes the best count so far, which a reset leaves as it was.
 */
#pragma once

#include "Engine/Reactive/ReactiveProperty.h"
#include "Runtime/Game.h"

namespace Game
{
/// The longest run of points between two resets.
class TournamentScore
{
public:
    explicit TournamentScore(int score) : _currentScore(score), _maxScore(score) {}

    // From 3, a point gives a count and a maximum of 4; after a reset the next point counts 1 and
    // the maximum stays 4.
    void AddPoint() { _maxScore.SetValue(std::max(_maxScore.Value(), ++_currentScore)); }
    void ResetCurrentScore() { _currentScore = 0; }
    int CurrentScore() const { return _currentScore; }
    const ReadOnlyProperty<int>& MaxScore() const { return _maxScore; }

private:
    int _currentScore;
    ReactiveProperty<int> _maxScore;
};
}
