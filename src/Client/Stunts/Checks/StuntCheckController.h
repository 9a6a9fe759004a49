#pragma once

#include "Engine/Reactive/ReactiveCommand.h"
#include "Runtime/Game.h"

namespace Game
{
class StuntCheckModel;
class StuntsModel;

/// Matches the stunts of one jump against a check's sequence. Make it with `make_shared`: whoever hears of the jump's
/// end lets go of it in the middle of that call.
class StuntCheckController final : public std::enable_shared_from_this<StuntCheckController>
{
public:
    /// The check's model must outlast its `Dispose`.
    StuntCheckController(const StuntsModel& stuntsModel, StuntCheckModel& stuntCheckModel);
    void Dispose() { _mainDisposable.Clear(); }

    /// Fires at the end of the jump: whether it was landed, with the whole sequence done.
    Observable<bool> OnCompleted() const { return _onCompleted; }

private:
    ReactiveCommand<bool> _onCompleted;
    DisposableGroup _mainDisposable;
};
}
