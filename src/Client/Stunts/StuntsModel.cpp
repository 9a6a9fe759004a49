/*
 * Keeps the tally of a jump, its points, multiplier and stunt codes, and announces what happens to
 * its stunts.
 */
#include "Client/Stunts/StuntsModel.h"

#include "Client/Stunts/StuntModel.h"

#include <algorithm>

namespace Game
{
namespace
{
/// False if it was there already.
bool AddOnce(std::vector<std::string>& codes, const std::string& code)
{
    if (std::ranges::count(codes, code) > 0)
        return false;
    codes.push_back(code);
    return true;
}
}

void StuntsModel::StartStunt(const std::string& code, int button)
{
    _currentStunt.SetValue(std::make_shared<StuntModel>(code, button));
}

void StuntsModel::AddCompletedStunt(const std::string& stunt, float ratio)
{
    // A repeated code is listed once and finishes once, but `StuntCompleted` fires at each call.
    if (ratio >= 1 && AddOnce(_finishedStunts, stunt))
        _stuntFinished.Execute(stunt);
    AddOnce(_completedStunts, stunt);
    _stuntCompleted.Execute(stunt);
}

void StuntsModel::ResetModel()
{
    _finishedStunts.clear();
    _completedStunts.clear();
    _respectPoint.SetValue(0);
    // Bonuses are added to this 1, so 0.3 and 0.2 make 1.5.
    _respectMultiplier.SetValue(1);
    _currentStunt.SetValue(nullptr);
}
}
