#include "Client/Markers/MarkerSystem.h"

namespace Game
{
void MarkerSystem::Parse()
{
    _storage->Load();
    for (const std::shared_ptr<IMarkerHandler>& handler : _handlers)
        handler->Parse(*_storage);
}

void MarkerSystem::Dump()
{
    for (const std::shared_ptr<IMarkerHandler>& handler : _handlers)
        handler->Dump(*_storage);
    _storage->Save();
}
}
