/*
 * Hands out, through the activity interface, the id, place, reward and stream it was built with,
 * none of which it changes afterwards.
 */
#pragma once

#include "Shared/User/IMapActivity.h"

namespace Game
{
/// Lets something that is no activity be tracked like one, until it expires.
class SimpleMapActivity final : public IMapActivity
{
public:
    SimpleMapActivity(std::string id, Vector3 position, int reward, Observable<> expired)
        : _id(std::move(id)), _position(position), _reward(reward), _expired(std::move(expired))
    {
    }

    std::string ID() const override { return _id; }
    Vector3 Position() const override { return _position; }
    int Reward() const override { return _reward; }
    Observable<> Expired() const override { return _expired; }
    // No countdown is kept, so the zero tells nothing of how long it stays; `Expired` alone
    // announces the end.
    double TimeLeft() const override { return 0; }

private:
    std::string _id;
    Vector3 _position;
    int _reward;
    Observable<> _expired;
};
}
