#pragma once

#include "Engine/Base/Vector3.h"
#include "Engine/Reactive/Observable.h"
#include "Runtime/Game.h"

#include <string>

namespace Game
{
class IExpirable
{
public:
    virtual ~IExpirable() = default;

    virtual Observable<> Expired() const = 0;
    /// Seconds, never below 0.
    virtual double TimeLeft() const = 0;
};

/// Something to do that the map shows.
class IMapActivity : public IExpirable
{
public:
    virtual std::string ID() const = 0;
    virtual int Reward() const = 0;
    virtual Vector3 Position() const = 0;
};
}
