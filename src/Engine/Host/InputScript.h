#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>

namespace Engine
{
/// Plays the game by a timetable. Steps are set apart by semicolons or lines, and each begins with its second:
///
///     1 hold Up 3; 2 tap Nitro; 4.5 click 640 360; 5 shot ride.png
///
/// docs/picture.md lists the verbs.
class InputScript
{
public:
    InputScript() = default;
    /// Throws `std::invalid_argument` with the step that it cannot read.
    explicit InputScript(std::string_view text);

    /// Does what is due by then and was not done yet. A step that fails is logged.
    void RunUntil(double seconds);
    bool IsFinished() const { return _steps.empty(); }

    /// Draws the screen and writes it as a PNG file.
    static void SaveScreenshot(const std::string& path);

private:
    void Read(std::string_view step);
    void ReadDrag(double time, std::string_view arguments);

    std::multimap<double, std::function<void()>> _steps;
};
}
