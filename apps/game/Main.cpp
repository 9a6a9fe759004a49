#include "Engine/Host/Host.h"

int main(int argumentCount, char** arguments)
{
    return Engine::Host::Run({.Title = "Varnholt", .DataName = "varnholt", .DefaultScene = "Gallery"}, argumentCount,
                             arguments);
}
