/*
 * Keeps the progress of a side task within the range that its intervals allow, and derives the
 * share done and the reward from that one number.
 */
#include "Client/Missions/Delivery/Mechanisms/MechanismModel.h"

#include "Engine/Base/Math.h"
#include "WebContent/Records/MechanismRecords.h"

namespace Game
{
int MechanismModel::MaxProgress() const
{
    return _mechanism.Intervals.empty() ? 0 : std::max(_mechanism.Intervals.back().Border, 0);
}

float MechanismModel::NormalizedProgress() const
{
    return Math::InverseLerp(0, static_cast<float>(MaxProgress()), static_cast<float>(_progress.Value()));
}

int MechanismModel::Reward() const
{
    return _mechanism.CalcMechanismReward(_progress.Value());
}

void MechanismModel::UpdateProgress(int increment)
{
    // The sum is made in 64 bits, so a large increment can't overflow before the clamp.
    SetProgress(int64_t{_progress.Value()} + increment);
}

void MechanismModel::SetProgress(int64_t progress)
{
    _progress.SetValue(static_cast<int>(Math::Clamp(progress, 0, MaxProgress())));
}
}
