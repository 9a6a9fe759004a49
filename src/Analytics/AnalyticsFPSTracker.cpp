/*
 * Condenses frame times into average and median frame rates for a ride and its missions. While the
 * subscription lives, `Capture` collects one rate per frame and turns each full list into one
 * sample, filed under the section of that moment. The getters condense the samples once more,
 * giving an average of averages and a median of medians.
 */
#include "Analytics/AnalyticsFPSTracker.h"

#include "Engine/Base/Time.h"
#include "Engine/Reactive/ClockStreams.h"

#include <algorithm>
#include <numeric>

namespace Game
{
namespace
{
std::optional<float> CalculateAverageFPS(const std::vector<float>& values)
{
    if (values.empty())
        return std::nullopt;
    return std::accumulate(values.begin(), values.end(), 0.f) / static_cast<float>(values.size());
}

// Takes a copy because it sorts. With an even count the two middle values are averaged: 30, 60,
// 50, 40 gives 45.
std::optional<float> CalculateMedianFPS(std::vector<float> values)
{
    if (values.empty())
        return std::nullopt;
    std::ranges::sort(values);
    const size_t middle = values.size() / 2;
    return values.size() % 2 == 1 ? values[middle] : (values[middle - 1] + values[middle]) * 0.5f;
}
}

std::optional<float> AnalyticsFPSTracker::CurrentFPS()
{
    return Time::UnscaledDelta() > 0 ? std::optional(1 / Time::UnscaledDelta()) : std::nullopt;
}

void AnalyticsFPSTracker::StartLevelMeasurementSection()
{
    _section = MeasurementSectionTypes::Level;
    _levelStats = {};
    TryStartMeasurement();
}

void AnalyticsFPSTracker::StopLevelMeasurementSection()
{
    _measuring.Clear();
    _section = MeasurementSectionTypes::None;
    // Frames that did not fill a sample are dropped.
    _frameRates.clear();
}

void AnalyticsFPSTracker::StartMissionMeasurementSection()
{
    _section = MeasurementSectionTypes::Mission;
    _missionStats = {};
    _minimalFPS.reset();
    TryStartMeasurement();
}

std::optional<float> AnalyticsFPSTracker::GetAverageFPSForMeasurementSection(MeasurementSectionTypes section) const
{
    return CalculateAverageFPS(StatsOf(section).AverageFPS);
}

std::optional<float> AnalyticsFPSTracker::GetMedianFPSForMeasurementSection(MeasurementSectionTypes section) const
{
    return CalculateMedianFPS(StatsOf(section).MedianFPS);
}

void AnalyticsFPSTracker::TryStartMeasurement()
{
    // A mission started during a ride goes on with the ride's subscription.
    if (!_measuring.IsActive())
        _measuring = Streams::EveryFrame().Subscribe([this] { Capture(); });
}

void AnalyticsFPSTracker::Capture()
{
    const std::optional<float> fps = CurrentFPS();
    if (!fps)
        return;
    const bool isMission = _section == MeasurementSectionTypes::Mission;
    // Taken from single frames, so even a mission too short for a sample has a minimum.
    if (isMission)
        _minimalFPS = std::min(*fps, _minimalFPS.value_or(*fps));

    // The list is condensed when the 31st frame arrives, which then opens the next one. It is
    // never empty here, so both results can be dereferenced.
    if (_frameRates.size() == RingSize)
    {
        FPSStatsData& stats = isMission ? _missionStats : _levelStats;
        stats.AverageFPS.push_back(*CalculateAverageFPS(_frameRates));
        stats.MedianFPS.push_back(*CalculateMedianFPS(_frameRates));
        _frameRates.clear();
    }
    _frameRates.push_back(*fps);
}

const AnalyticsFPSTracker::FPSStatsData& AnalyticsFPSTracker::StatsOf(MeasurementSectionTypes section) const
{
    // Both lists grow together, so looking at one is enough for either getter.
    return section == MeasurementSectionTypes::Level && !_levelStats.AverageFPS.empty() ? _levelStats : _missionStats;
}
}
