/*
 * Tracks progress through a check's stunts by the index of the last one done.
 */
#include "Client/Stunts/Checks/StuntCheckModel.h"

namespace Game
{
void StuntCheckModel::Load(std::shared_ptr<StuntCheck> metaModel)
{
    _metaModel = std::move(metaModel);
    _completedIndex.SetValue(-1);
    _loaded.Execute();
}

bool StuntCheckModel::IsSequenceDone() const
{
    // The size is signed so that -1 compares rightly: three stunts need index 2, and an empty list
    // is done at once.
    return _metaModel && _completedIndex.Value() >= std::ssize(_metaModel->TargetStunts()) - 1;
}

std::string StuntCheckModel::RequiredStunt() const
{
    const std::vector<std::string> stunts = _metaModel ? _metaModel->TargetStunts() : std::vector<std::string>();
    // Stays on the last stunt at the end: with three, index 2 still gives stunt 2.
    return stunts.empty() ? "" : stunts[std::min<size_t>(_completedIndex.Value() + 1, stunts.size() - 1)];
}
}
