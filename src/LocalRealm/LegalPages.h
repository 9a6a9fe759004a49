#pragma once

namespace Engine
{
class HttpServer;
}

namespace LocalRealm
{
/// Serves "/terms" and "/privacy", which the game data names. They say what is true of a game in this realm.
void ServeLegalPages(Engine::HttpServer& http);
}
