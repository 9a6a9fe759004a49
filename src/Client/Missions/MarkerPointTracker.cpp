/*
 * Keeps one tracked point up to date from two sides, the running mission and what is picked. Init
 * turns the start and the end of missions into a running flag, and while it is true each change of
 * the active mission reads target, code and position anew. A pick goes through TryTrackCode, which
 * replaces all three, and clearing is the same call without a code. The expiry slot serves picks
 * alone and is emptied when either side sets a point.
 */
#include "Client/Missions/MarkerPointTracker.h"

#include "Client/Missions/MissionsController.h"
#include "Client/UI/Notices/NotificationWindow.h"
#include "Engine/Base/Time.h"
#include "Engine/Reactive/Streams.h"

namespace Game
{
namespace
{
class FixedTarget final : public IGpsArrowTarget
{
public:
    explicit FixedTarget(Vector3 position) : _position(position) {}
    Vector3 GpsArrowTargetPosition() const override { return _position; }

private:
    Vector3 _position;
};
}

Disposable MarkerPointTracker::Init()
{
    const auto started = _missions->MissionStarted().Map([] { return true; });
    const auto finished = _missions->MissionFinished().Map([] { return false; });
    return started.Merge(finished)
        .SwitchToLatest([this](bool isRunning) {
            return isRunning ? _missions->ActiveMissionChanged().Map([] { return true; }) : Streams::Return(false);
        })
        .Subscribe([this](bool isRunning) { isRunning ? TrackCurrentMission() : ClearTrack(); });
}

void MarkerPointTracker::TrackCurrentMission()
{
    const std::shared_ptr<IMission> mission = _missions->Mission();
    if (!mission)
        return ClearTrack();

    // Otherwise the end of an activity picked earlier would clear the mission's point.
    _expiryWatch.Clear();
    _gpsTarget.SetValue(mission);
    _code.SetValueAndNotify(mission->ID());
    _position.SetValueAndNotify(mission->GpsArrowTargetPosition());
}

void MarkerPointTracker::TryTrackCode(Code code, Vector3 position)
{
    _expiryWatch.Clear();
    // Tests the code before the next line moves it away.
    _gpsTarget.SetValue(code && !code->empty() ? std::make_shared<FixedTarget>(position) : nullptr);
    _code.SetValue(std::move(code));
    _position.SetValue(position);
}

void MarkerPointTracker::TryTrackMarker(const std::string& code, Vector3 position, const IExpirable* activity)
{
    if (_code.Value() == code)
        return ClearTrack();

    // Taken first, as a listener may end the activity.
    const Observable<> expired = activity ? activity->Expired() : Streams::Never();
    // With 30 seconds left at 100 this is 130: an end at 129.6 brings the notice, one at 110 just
    // clears the point.
    const double latestEnd = Time::RealNow() + (activity ? activity->TimeLeft() : 0);
    TryTrackCode(code, position);
    // Has to come after TryTrackCode, which empties this slot.
    _expiryWatch = expired.Subscribe([this, latestEnd] {
        ClearTrack();
        // One that is taken ends as well, but before its time.
        constexpr double RoundingError = 0.5;
        if (Time::RealNow() >= latestEnd - RoundingError)
            GetNotificationWindow()->InfoNotifier("hud_offer_ran_out");
    });
}

void MarkerPointTracker::TryTrackActivity(const IMapActivity& activity)
{
    TryTrackMarker(activity.ID(), activity.Position(), &activity);
}
}
