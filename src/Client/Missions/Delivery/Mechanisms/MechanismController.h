#pragma once

#include "Client/Missions/Delivery/Mechanisms/MechanismRoute.h"
#include "Engine/Reactive/ReactiveProperty.h"
#include "Runtime/Initializable.h"
#include "Shared/Missions/MechanismTypes.h"

namespace Game
{
class Content;
class IPlayer;
class MechanismModel;
class MechanismPointView;

struct MechanismControllerParams
{
    const Game::Content* Content = nullptr;
    /// All of the city.
    std::vector<Ref<MechanismPointView>> Points;
    Ref<IPlayer> LocalPlayer;
    /// Near misses, as a `DangerousDrivingSource` tells them.
    Observable<> NearMisses;
    /// The points of each stunt and near miss that earns respect.
    Observable<int> Respect;
};

/// Runs the side task of a delivery: it turns what the rider does into the progress of a model.
class MechanismController final : public Initializable<MechanismControllerParams>
{
    INITIALIZABLE(MechanismController, MechanismControllerParams)

    /// Runs the side task until the handle is disposed. One runs at a time; a kind that the game does not know is
    /// logged, and none runs.
    [[nodiscard]] Disposable StartTracking(std::shared_ptr<MechanismModel> model, const MechanismRoute& route);

    /// It changes when the points of that side task have been shown or hidden.
    const ReadOnlyProperty<MechanismTypes>& MechanismActive() const { return _mechanismActive; }
    const std::vector<Ref<MechanismPointView>>& PointViews() const { return InputParams().Points; }

    /// Empty while none runs. For fast driving, "{0}" becomes the km/h from which it counts; all else stays as it is.
    std::string FillHintWithData(std::string_view hint) const;

private:
    void Init() override;
    void Stop();

    std::shared_ptr<MechanismModel> _model;
    ReactiveProperty<MechanismTypes> _mechanismActive;
    DisposableGroup _tracking;
};
}
