#pragma once

#include <benchmark/benchmark.h>
#include <ctime>

namespace Bench
{
using Body = void (*)(benchmark::State&);

/// The reading of one of the system's clocks, such as the processor time of the calling thread.
inline double SecondsOn(clockid_t clock)
{
    timespec time;
    clock_gettime(clock, &time);
    return time.tv_sec + time.tv_nsec * 1e-9;
}

/// A performance promise. Define one as a constant beside its benchmarks; bench/run finds and checks it.
/// Names start with the area: "Scene: 10,000 frame callbacks / virtual calls".
struct Promise
{
    /// One iteration of `measured` takes at most `limit` times as long as one of `baseline`.
    static Promise Ratio(const char* name, Body measured, Body baseline, double limit);
    /// One iteration of `measured` takes at most `limit` microseconds.
    static Promise Microseconds(const char* name, Body measured, double limit);
    /// What `measure` returns, such as megabytes or a share of a core, is at most `limit`.
    static Promise Amount(const char* name, double (*measure)(), double limit, const char* unit);

    /// Tells the compiler that a constant of this type is there for its effect.
    ~Promise() {}
};
}
