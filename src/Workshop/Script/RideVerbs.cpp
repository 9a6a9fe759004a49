// The steps that move the player's bike.

#include "Workshop/Script/RideVerbs.h"

#include "Client/Player/Bike/IPlayer.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Engine/Base/Format.h"
#include "Engine/Base/Time.h"
#include "Engine/Physics/Physics.h"
#include "Engine/Physics/RigidBody.h"
#include "Engine/Scene/Scene.h"
#include "Workshop/Script/GarageVerbs.h"
#include "Workshop/Script/ObjectName.h"
#include "Workshop/Script/ScriptPlayer.h"
#include "Workshop/Script/SteeringRider.h"

namespace Game
{
namespace
{
/// Enough to cross the city.
constexpr float RideTimeLimit = 300;
/// For the springs, the triggers and the camera.
constexpr float SecondsToSettle = 0.5f;

// Bikes without a player and those of other network types are passed over; null if none is left.
IPlayer* FindOwnPlayer()
{
    for (const Ref<PlayerBike>& bike : Scene::FindAllAnywhere<PlayerBike>())
        if (bike->Player() && bike->GetNetworkType() == NetworkType::Local)
            return bike->Player().Get();
    return nullptr;
}

IPlayer& OwnPlayer()
{
    if (IPlayer* player = FindOwnPlayer())
        return *player;
    throw std::runtime_error("the player has no bike");
}

/// "X Y Z", or the name of an object; of several, the nearest.
class Destination
{
public:
    // The first word decides: a number means three coordinates, anything else is a name that takes
    // all the remaining text. A time limit must therefore be taken off before this runs.
    explicit Destination(StepText& text)
    {
        if (!text.StartsWithNumber())
            _name.emplace(text.TakeRest());
        else
            for (float* coordinate : {&_point.X, &_point.Y, &_point.Z})
                *coordinate = text.TakeNumber();
    }

    /// Gives the object some time to come.
    void Find(const ScriptPlayer& player)
    {
        // A fixed point needs no search, and `_object` stays null for it.
        if (!_name)
            return;
        std::vector<SceneObject*> objects;
        // Await returns only when the list has an entry and throws otherwise, so the minimum below
        // is never taken of an empty range.
        player.Await(ScriptPlayer::UsualTimeLimit, [&] {
            objects = _name->FindAll();
            return objects.empty() ? _name->ToText() + " is not there" : "";
        });
        const Vector3 from = OwnBike().Rigidbody().Position();
        _object = std::ranges::min(
            objects, {}, [&](const SceneObject* object) { return Distance(object->GetTransform().Position(), from); });
    }

    /// Where the object is, or last was: many a goal goes when it is reached.
    Vector3 Position()
    {
        // An object that has gone or been switched off no longer updates the point, so the goal
        // stays where it was last seen.
        if (_object && _object->IsActiveInScene())
            _point = _object->GetTransform().Position();
        return _point;
    }

    /// Upright, and the way that the object faces.
    Quaternion Heading() const
    {
        // Only the turn about the vertical axis is kept; a fixed point gives 0.
        return Quaternion::FromEuler(0, _object ? _object->GetTransform().Rotation().ToEuler().Y : 0, 0);
    }

private:
    std::optional<ObjectName> _name;
    Ref<SceneObject> _object;
    Vector3 _point;
};

// Takes the destination by value, because Find and Position change it. The verb's stored copy
// stays as it was read, and each play searches afresh.
void Ride(const ScriptPlayer& player, Destination destination, bool stops, float timeLimit)
{
    destination.Find(player);
    const Ref<IPlayer> own = &OwnPlayer();
    SteeringRider rider({.Stops = stops});
    // Each turn steers first and then runs a frame, and the goal is set anew because the object
    // may move. With a limit of 0 the loop makes no attempt and the step fails.
    for (const double end = Time::RealNow() + timeLimit; Time::RealNow() < end; player.RunFrames())
    {
        rider.SetGoal(destination.Position());
        // The bike is asked for in each turn; while there is none, frames go on until it comes or
        // the time is up.
        if (const Ref<PlayerBike> bike = own->Bike().Value(); bike && rider.Ride(bike->Physics()))
            return;
    }
    const Vector3 place = OwnBike().Rigidbody().Position();
    throw std::runtime_error(Format("after {0} s the bike is at {1:F1} {2:F1} {3:F1}, with {4:F0} m to go", timeLimit,
                                    place.X, place.Y, place.Z, rider.MetresLeft()));
}

const Verb ride("ride", [](StepText& text) -> Verb::Action {
    if (text.TakeIf("out"))
        return RideOutOfGarage;
    const bool stops = text.TakeIf("to");
    if (!stops && !text.TakeIf("through"))
        throw std::invalid_argument("expected \"ride to\", \"ride through\" or \"ride out\"");
    // The limit has to come off first, or `ride to Shop within 60` would look for an object called
    // `Shop within 60`.
    const float timeLimit = text.TakeTimeLimit(RideTimeLimit);
    return [=, destination = Destination(text)](ScriptPlayer& player) { Ride(player, destination, stops, timeLimit); };
});

const Verb put("put", [](StepText& text) -> Verb::Action {
    if (!text.TakeIf("at"))
        throw std::invalid_argument("expected \"put at\"");
    // Mutable, since Find stores the object in the captured destination itself.
    return [destination = Destination(text)](ScriptPlayer& player) mutable {
        destination.Find(player);
        OwnPlayer().Reset(destination.Position(), destination.Heading(), "custom_respawn");
        player.Pass(SecondsToSettle);
    };
});
}

BikePhysics& OwnBike()
{
    return OwnPlayer().Bike().Value()->Physics();
}

// Three numbers with spaces between them, which is the form that Destination reads.
std::string At(Vector3 place)
{
    return Format("{0} {1} {2}", place.X, place.Y, place.Z);
}
}
