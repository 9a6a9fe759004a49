#pragma once

#include <functional>
#include <string>
#include <vector>

namespace Testing
{
/// A process whose standard input and output are the test's to use. It does not outlive this object or the test.
class ChildProcess
{
public:
    /// Looks the program up in PATH unless it has a slash.
    explicit ChildProcess(std::vector<std::string> command);
    /// Runs `body` in a copy of this process. Only before the test has started a thread.
    explicit ChildProcess(const std::function<void()>& body);
    ChildProcess(const ChildProcess&) = delete;
    ChildProcess& operator=(const ChildProcess&) = delete;
    ~ChildProcess();

    /// Without the line break; empty at the end of the output.
    std::string ReadLine();
    std::string ReadToEnd();
    void WriteLine(const std::string& line);
    /// With SIGKILL, and waits for it.
    void Kill();

private:
    bool ReadMore();

    int _id = 0;
    int _socket = -1;
    std::string _unread;
};

/// Something that a test program does, instead of running tests, when a test starts it again. A constant of a .cpp
/// file.
class ChildRole
{
public:
    using Body = void (*)(const std::string& argument);

    ChildRole(std::string option, Body body);

    /// For a `ChildProcess`.
    std::vector<std::string> Command(const std::string& argument) const;
    /// For `main`; false if the arguments name no role.
    static bool Play(int count, char** arguments);

private:
    std::string _option;
};
}
