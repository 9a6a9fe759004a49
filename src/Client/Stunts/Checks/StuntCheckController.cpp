/*
 * Moves the model on when the finished stunt is the required one, and judges the sequence when the
 * jump ends.
 */
#include "Client/Stunts/Checks/StuntCheckController.h"

#include "Client/Stunts/Checks/StuntCheckModel.h"
#include "Client/Stunts/StuntsModel.h"

namespace Game
{
StuntCheckController::StuntCheckController(const StuntsModel& stuntsModel, StuntCheckModel& stuntCheckModel)
{
    stuntsModel.StuntFinished()
        .Filter([&stuntCheckModel](const std::string& code) { return code == stuntCheckModel.RequiredStunt(); })
        .Subscribe([&stuntCheckModel] { stuntCheckModel.IncrementIndex(); })
        .AddTo(_mainDisposable);
    stuntsModel.JumpEnded()
        .Subscribe([this, &stuntCheckModel](bool success) {
            // Without this pin, a listener that drops the last reference would destroy
            // _onCompleted while it is still executing.
            const std::shared_ptr<StuntCheckController> pinned = shared_from_this();
            _onCompleted.Execute(success && stuntCheckModel.IsSequenceDone());
        })
        .AddTo(_mainDisposable);
}
}
