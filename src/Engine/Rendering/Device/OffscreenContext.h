#pragma once

namespace Engine
{
/// A graphics context that needs no display. It is the thread's current one while it lives.
class OffscreenContext
{
public:
    /// Throws `std::runtime_error` if the machine has no driver for it.
    OffscreenContext();
    OffscreenContext(const OffscreenContext&) = delete;
    OffscreenContext& operator=(const OffscreenContext&) = delete;
    ~OffscreenContext();

private:
    void* _display = nullptr;
    void* _context = nullptr;
};
}
