#include "Client/Audio/AudioSystem.h"
#include "Client/Player/Bike/PlayerBike.h"
#include "Client/Player/Bike/Skin/PlayerBikeSkin.h"
#include "Client/Player/Bike/Sounds/BikeCollisionSound.h"
#include "Client/Player/Bike/Sounds/BikeEngineSound.h"
#include "Client/Player/Bike/Sounds/BikeWindSound.h"
#include "Client/Player/Character/PlayerCharacter.h"
#include "Client/Player/Character/PlayerCharacterView.h"
#include "Client/UI/Chat/ChatItemView.h"
#include "Client/World/Services/RidingServices.h"
#include "Client/World/WorldServices.h"
#include "Engine/Audio/AudioOutput.h"
#include "Engine/Base/Time.h"
#include "Engine/Scene/Scene.h"
#include "Promise.h"
#include "RealtimeNetwork/Tree/NetworkPlayer.h"
#include "WholeGame.h"

namespace
{
using namespace Game;

constexpr int FullRoom = LocalRealm::RoomOptions::MaxRiders;

/// The whole game, with the scripted riders held in rows ahead of the player, from 8 to 60 m away.
class Street : public Bench::WholeGame
{
public:
    explicit Street(int riders) : WholeGame(riders)
    {
        _holding = Loop::Subscribe(Phase::PhysicsStepEnd, [this] { HoldRiders(); });
        RunUntil([&] { return NamedCount() == riders; });
        // The chat announces each of them, and those notices are not what is measured.
        RunUntil([] { return !Scene::FindAnywhere<ChatItemView>(); });
    }

    std::vector<PlayerBase*> Others() const
    {
        std::vector<PlayerBase*> others;
        for (const auto& [id, player] : _riding->PlayerSpawner->RemotePlayersByNetId())
            if (!player->IsMy())
                others.push_back(player.Get());
        return others;
    }

    int NamedCount() const
    {
        return std::ranges::count_if(
            Others(), [&](const PlayerBase* other) { return _riding->NickNames->TagOf(other->NetId()) != nullptr; });
    }

private:
    void HoldRiders() const
    {
        const IPlayer& own = *_riding->LocalPlayer;
        const float sway = std::sin(static_cast<float>(Time::Now()));
        int index = 0;
        for (const auto& [id, player] : _riding->PlayerSpawner->RemotePlayersByNetId())
        {
            if (player->IsMy())
                continue;
            const Vector3 ahead{index % 3 * 3 - 3 + sway, 0, 8 + index * 2.9f};
            player->GetNetworkPlayer().Value()->GetTransform().SetPose(
                own.WorldPosition() + own.WorldRotation() * ahead, own.WorldRotation());
            ++index;
        }
    }

    RidingServices* const _riding = &World().Riding;
    DisposableSlot _holding;
};

/// The median of the processor time that `work` takes on the main thread, in milliseconds.
double MedianMilliseconds(int count, const std::function<void(int)>& prepare, const std::function<void(int)>& work)
{
    std::vector<double> times;
    for (int index = 0; index < count; ++index)
    {
        prepare(index);
        const double before = Bench::SecondsOn(CLOCK_THREAD_CPUTIME_ID);
        work(index);
        times.push_back((Bench::SecondsOn(CLOCK_THREAD_CPUTIME_ID) - before) * 1000);
    }
    std::ranges::sort(times);
    return times[times.size() / 2];
}

double FrameMilliseconds(Street& street)
{
    const auto sixFrames = [&](int) { // five physics steps
        for (int frame = 0; frame < 6; ++frame)
            street.RunFrame();
    };
    const auto nothing = [](int) {};
    return MedianMilliseconds(15, nothing, sixFrames) / 6;
}

/// From short turns with and without their bikes, so that a busy moment of the machine weighs on both. Their messages
/// arrive in either.
double FullRoomRatio()
{
    Street street(FullRoom);
    const auto timeWith = [&](bool areThere) {
        for (PlayerBase* other : street.Others())
            other->SetActive(areThere);
        for (int frame = 0; frame < 30; ++frame) // until the names have faded in
            street.RunFrame();
        const double time = FrameMilliseconds(street);
        if (street.NamedCount() != (areThere ? FullRoom : 0))
            throw std::runtime_error("Expected all riders in view, or none");
        return time;
    };
    std::vector<double> ratios(41);
    for (double& ratio : ratios)
    {
        const double with = timeWith(true);
        ratio = with / timeWith(false);
    }
    std::ranges::sort(ratios);
    return ratios[ratios.size() / 2];
}

/// From the word of its bike until it is seen, beyond what the frames in between take anyway. The pool has nothing
/// for it, so bike, rider and both skins are copied from their templates.
double AppearanceMilliseconds()
{
    Street street(FullRoom);
    const std::vector<PlayerBase*> others = street.Others();
    const auto hide = [&](int index) {
        const PlayerBike& bike = *others[index]->Bike().Value();
        const PlayerCharacter& rider = *others[index]->Character().Value();
        const Component* const used[] = {&bike, bike.BikeSkin().Value().Get(), &rider,
                                         rider.View().Skin().Value().Get()};
        others[index]->SetActive(false);
        for (const Component* part : used)
            part->GetSceneObject().Destroy();
        street.RunFrame();
    };
    const auto twoFrames = [&](int) {
        street.RunFrame();
        street.RunFrame();
    };
    bool haveAllAppeared = true;
    const auto appear = [&](int index) {
        others[index]->SetActive(true);
        twoFrames(index);
        haveAllAppeared &= others[index]->CheckIsReady();
    };
    const double appearing = MedianMilliseconds(FullRoom, hide, appear);
    const double anyway = MedianMilliseconds(FullRoom, twoFrames, twoFrames);
    return haveAllAppeared ? appearing - anyway : Math::Infinity;
}

template <class... Sounds>
void SwitchAll(bool isOn)
{
    (std::ranges::for_each(Scene::FindAllAnywhere<Sounds>(Inactive::Include),
                           [isOn](Ref<Sounds> sound) { sound->SetEnabled(isOn && sound->IsInitialized().Value()); }),
     ...);
}

/// In percent, from short turns with and without them. The device mixes on a thread of its own, as a real one does.
double SoundsShareOfFrame()
{
    setenv("ALSOFT_DRIVERS", "null", 1);
    Street street(FullRoom);
    if (!AudioOutput::OpenDevice())
        return Math::Infinity;
    SceneObject& system = Scene::FindAnywhere<AudioSystem>()->GetSceneObject();
    const auto timeWith = [&](bool isOn) {
        system.SetActive(isOn);
        SwitchAll<BikeEngineSound, BikeCollisionSound, BikeWindSound>(isOn);
        return FrameMilliseconds(street);
    };
    std::vector<double> shares(15);
    for (double& share : shares)
    {
        const double with = timeWith(true);
        share = 100 * (with / timeWith(false) - 1);
    }
    std::ranges::sort(shares);
    return shares[shares.size() / 2];
}

const Bench::Promise promises[] = {
    Bench::Promise::Amount("Riders: a frame with 19 others in view / the same frame alone", FullRoomRatio, 2, "times"),
    Bench::Promise::Amount("Riders: one appearing", AppearanceMilliseconds, 2, "ms"),
    Bench::Promise::Amount("Sound: what a full room's sounds add to a frame", SoundsShareOfFrame, 10, "%"),
};
}
