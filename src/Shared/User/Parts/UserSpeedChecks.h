#pragma once

#include "Engine/Reactive/ReactiveCollection.h"
#include "Engine/Reactive/ReactiveProperty.h"
#include "Shared/User/RewardMoney.h"
#include "Shared/User/Sections/Stunts.h"
#include "Shared/User/UserPart.h"

namespace Game
{
/// Gates with a ladder of speeds to beat. All speeds are km/h.
class UserSpeedChecks final : public UserPart<SpeedChecksDiff>
{
public:
    /// A check that the player has passed at least once.
    class SpeedCheck
    {
    public:
        explicit SpeedCheck(std::string code) : _code(std::move(code)) {}

        const std::string& Code() const { return _code; }
        /// The place in the ladder of the threshold to beat next; of the last one once the ladder is complete.
        const ReadOnlyProperty<int>& RequiredThresholdIndex() const { return _requiredThresholdIndex; }
        /// The speed of the threshold to beat next.
        const ReadOnlyProperty<int>& CurrentThresholdRequiredSpeed() const { return _currentThresholdRequiredSpeed; }
        /// The player's best.
        const ReadOnlyProperty<int>& Speed() const { return _speed; }
        const ReadOnlyProperty<bool>& IsCompleted() const { return _isCompleted; }

    private:
        friend UserSpeedChecks;

        std::string _code;
        ReactiveProperty<int> _requiredThresholdIndex;
        ReactiveProperty<int> _currentThresholdRequiredSpeed;
        ReactiveProperty<int> _speed;
        ReactiveProperty<bool> _isCompleted;
    };

    explicit UserSpeedChecks(const UserServices& services);

    /// Each complete check that a diff names, not only when it becomes complete.
    Observable<std::shared_ptr<SpeedCheck>> Completed() const { return _completed; }
    /// The code of each check that a diff names.
    Observable<std::string> UpdateMissionCode() const { return _updateMissionCode; }

    RpcCall TakeSpeedCheck(const std::string& speedCheckCode, int speedCheckSpeed,
                           const RpcAnalyticsData& analyticsData = {});
    /// The required speed must be exceeded, not just reached.
    bool CanTakeSpeedCheck(std::string_view speedCheckCode, int speedBike) const;

    /// Null if the player has never passed it.
    std::shared_ptr<SpeedCheck> GetSpeedCheck(std::string_view speedCheckCode) const;
    /// `CurrentThresholdRequiredSpeed` of the check; the first threshold's if the player has never passed it.
    int GetSpeedCheckRequiredSpeed(std::string_view speedCheckCode) const;
    /// Never below the first threshold.
    int GetSpeedCheckBestSpeed(std::string_view speedCheckCode) const;
    /// The reward of the threshold to beat next.
    RewardMoney GetSpeedCheckReward(std::string_view speedCheckCode) const;
    /// How many thresholds the ladder has.
    int GetTotalProgress(std::string_view speedCheckCode) const;
    /// `RequiredThresholdIndex` of the check; 0 if the player has never passed it.
    int GetCurrentProgress(std::string_view speedCheckCode) const;

private:
    void Apply(const SpeedChecksDiff& section) override;
    void Update(const std::shared_ptr<SpeedCheck>& check, const SpeedChecksDiff::SpeedCheck& entry);
    int ThresholdSpeed(std::string_view speedCheckCode, int index) const;

    ReactiveCollection<std::shared_ptr<SpeedCheck>> _availableSpeedChecks;
    ReactiveCommand<std::shared_ptr<SpeedCheck>> _completed;
    ReactiveCommand<std::string> _updateMissionCode;
};
}
