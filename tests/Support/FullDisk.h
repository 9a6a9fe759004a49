#pragma once

#include <csignal>
#include <sys/resource.h>

namespace Testing
{
/// As long as it lasts, no file of this process grows beyond that many bytes, and none takes a byte behind them.
class FullDisk
{
public:
    explicit FullDisk(rlim_t bytes = 0)
    {
        std::signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &_before);
        const rlimit little{.rlim_cur = bytes, .rlim_max = _before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &little);
    }
    ~FullDisk() { setrlimit(RLIMIT_FSIZE, &_before); }
    FullDisk(const FullDisk&) = delete;
    FullDisk& operator=(const FullDisk&) = delete;

private:
    rlimit _before{};
};
}
