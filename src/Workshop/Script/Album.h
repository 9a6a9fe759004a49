#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

namespace Game
{
/// Photographs each window, and each part of the riding display, that a script comes past, in every language, and notes
/// what is wrong with their texts. tools/album joins the pictures.
class Album
{
public:
    /// Null unless ALBUM in the environment names the folder. `run` names the pictures, as "Suite/Test"; `runFrame`
    /// lets the screen settle in between.
    static std::unique_ptr<Album> Open(const std::string& run, std::function<void()> runFrame);
    ~Album();

    /// Call it between two frames.
    void Look();

private:
    /// What has been in view since then.
    struct Subject
    {
        double Since = 0;
        bool IsSettled = false;
    };

    Album() = default;
    void Photograph(const std::string& name, bool isSettled);
    /// False if it has left meanwhile.
    bool TakePictures(const std::string& name);

    std::string _folder;
    std::string _suite;
    std::string _test;
    std::function<void()> _runFrame;
    double _nextLook = 0;
    std::map<std::string, Subject> _subjects;
    /// Faults, with the picture that shows each first.
    std::map<std::string, std::string> _faults;
};
}
