#pragma once

#include "Engine/Base/Disposable.h"
#include "Runtime/Game.h"

#include <optional>

namespace Game
{
/// Frame rates of the present ride and of the present mission. The frames of a mission do not count for its ride.
class AnalyticsFPSTracker
{
public:
    enum class MeasurementSectionTypes
    {
        None,
        Level,
        Mission,
    };

    /// Frames in one sample.
    static constexpr size_t RingSize = 30;

    /// None in a frame that took no time.
    static std::optional<float> CurrentFPS();

    void StartLevelMeasurementSection();
    /// Ends all measuring; the figures stay.
    void StopLevelMeasurementSection();
    void StartMissionMeasurementSection();
    /// Measuring goes on for the ride.
    void StopMissionMeasurementSection() { _section = MeasurementSectionTypes::Level; }

    // None before the first sample. A ride without samples of its own has those of its mission.
    std::optional<float> GetAverageFPSForMeasurementSection(MeasurementSectionTypes section) const;
    std::optional<float> GetMedianFPSForMeasurementSection(MeasurementSectionTypes section) const;
    /// The rate of the slowest frame of the latest mission.
    std::optional<float> MinimalFPS() const { return _minimalFPS; }

private:
    /// An entry in each list for each sample.
    struct FPSStatsData
    {
        std::vector<float> AverageFPS;
        std::vector<float> MedianFPS;
    };

    void TryStartMeasurement();
    void Capture();
    const FPSStatsData& StatsOf(MeasurementSectionTypes section) const;

    MeasurementSectionTypes _section = MeasurementSectionTypes::None;
    /// The frames since the last sample.
    std::vector<float> _frameRates;
    FPSStatsData _levelStats;
    FPSStatsData _missionStats;
    std::optional<float> _minimalFPS;
    DisposableSlot _measuring;
};
}
