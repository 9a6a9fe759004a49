#include "LocalRealm/Events/IEventHost.h"

#include <algorithm>

namespace LocalRealm
{
int RivalPart::ScoreAt(int64_t now) const
{
    if (now >= EndTime)
        return FinalScore;
    if (now <= StartTime)
        return 0;
    const double progress = static_cast<double>(now - StartTime) / static_cast<double>(EndTime - StartTime);
    const int gained = std::min(static_cast<int>(progress * Gains + Lead), Gains);
    return static_cast<int>(int64_t{FinalScore} * gained / Gains);
}
}
