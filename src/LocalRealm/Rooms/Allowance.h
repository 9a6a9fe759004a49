#pragma once

#include <algorithm>

namespace LocalRealm
{
/// How often a peer may do something: a stock that is spent by doing it and grows back with time.
class Allowance
{
public:
    constexpr Allowance(double perSecond, double atOnce) : _perSecond(perSecond), _atOnce(atOnce), _stock(atOnce) {}

    void Refill(double seconds) { _stock = std::min(_stock + _perSecond * seconds, _atOnce); }

    /// False, and nothing is spent, if too little is left.
    bool Spend(double amount = 1)
    {
        if (_stock < amount)
            return false;
        _stock -= amount;
        return true;
    }

private:
    double _perSecond;
    double _atOnce;
    double _stock;
};
}
