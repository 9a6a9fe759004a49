/*
 * Ties one model to the stream of progress increments for its side task. The stream's subscription
 * and whatever the watcher shows sit in one group, and Stop clears it. A new start, the returned
 * handle and the controller's own disposal all end in that same Stop.
 */
#include "Client/Missions/Delivery/Mechanisms/MechanismController.h"

#include "Client/Missions/Delivery/Mechanisms/MechanismModel.h"
#include "Client/Missions/Delivery/Mechanisms/MechanismWatchers.h"
#include "Engine/Base/Text.h"
#include "Runtime/Log.h"

namespace Game
{
void MechanismController::Init()
{
    AtDispose([this] { Stop(); });
}

Disposable MechanismController::StartTracking(std::shared_ptr<MechanismModel> model, const MechanismRoute& route)
{
    // Stop comes before the type check, so a start with an unknown kind also ends the task that
    // was running.
    Stop();
    const WebContent::Mechanisms& mechanism = model->MechanismContent();
    const MechanismTypes type = MechanismTypeOf(mechanism);
    if (type == MechanismTypes::None)
    {
        Log::Error(std::string(mechanism.Type) + " watcher type is not supported.");
        return {};
    }

    _model = model;
    MechanismWatchers::Watch({InputParams(), *model, route, _tracking})
        .Subscribe([model](int increment) { model->UpdateProgress(increment); })
        .AddTo(_tracking);
    _mechanismActive.SetValue(type);
    // The handle may outlive the controller or its task, so it stops only a living controller that
    // still runs this model.
    return Disposable::FromAction([self = Ref(this), model] {
        if (self && self->_model == model)
            self->Stop();
    });
}

void MechanismController::Stop()
{
    _tracking.Clear();
    _model = nullptr;
    _mechanismActive.SetValue(MechanismTypes::None);
}

std::string MechanismController::FillHintWithData(std::string_view hint) const
{
    if (!_model)
        return {};
    const std::optional<int> speed = MechanismWatchers::LeastSpeed(*InputParams().Content, _model->MechanismContent());
    return speed ? Text::Replace(hint, "{0}", std::to_string(*speed)) : std::string(hint);
}
}
