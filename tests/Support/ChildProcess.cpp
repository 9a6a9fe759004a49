/*
 * Starts child processes joined to the test by a socket pair that serves as both their standard
 * input and output, and keeps a table of roles for a test program started again. The constructor
 * for a command hands its work to the one that forks. Reads gather bytes in `_unread` until a line
 * or the end is there. A role enters itself in the table when constructed, so it must exist before
 * `main` calls `Play`.
 */
#include "Support/ChildProcess.h"

#include <csignal>
#include <map>
#include <stdexcept>
#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>
#include <utility>

namespace Testing
{
namespace
{
// The pointers lead into the caller's strings, which must stay alive and unchanged until execvp.
std::vector<char*> ArgumentsOf(std::vector<std::string>& command)
{
    std::vector<char*> arguments;
    for (std::string& word : command)
        arguments.push_back(word.data());
    arguments.push_back(nullptr);
    return arguments;
}

// Made on first use, so roles of different .cpp files can register in whatever order those are
// initialized.
std::map<std::string, ChildRole::Body>& Roles()
{
    static std::map<std::string, ChildRole::Body> roles;
    return roles;
}
}

ChildProcess::ChildProcess(std::vector<std::string> command)
    : ChildProcess([arguments = ArgumentsOf(command)] {
          closefrom(STDERR_FILENO + 1); // or a socket that the test closes would stay open here
          execvp(arguments[0], arguments.data());
      })
{
}

ChildProcess::ChildProcess(const std::function<void()>& body)
{
    int ends[2];
    // Otherwise the child would inherit buffered text and could write it a second time.
    std::fflush(nullptr);
    if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends) != 0 || (_id = fork()) < 0)
        throw std::runtime_error("Cannot start a process");
    if (_id == 0)
    {
        prctl(PR_SET_PDEATHSIG, SIGKILL);
        dup2(ends[1], STDIN_FILENO);
        dup2(ends[1], STDOUT_FILENO);
        [&]() noexcept { body(); }(); // an exception must not return into the copy of the test
        _exit(0);
    }
    // While the test held this end too, it would never read an end of the output.
    close(ends[1]);
    _socket = ends[0];
}

ChildProcess::~ChildProcess()
{
    Kill();
    close(_socket);
}

std::string ChildProcess::ReadLine()
{
    while (_unread.find('\n') == _unread.npos && ReadMore())
        continue;
    const std::string line = _unread.substr(0, _unread.find('\n'));
    _unread.erase(0, line.size() + 1);
    return line;
}

std::string ChildProcess::ReadToEnd()
{
    while (ReadMore())
        continue;
    return std::exchange(_unread, {});
}

bool ChildProcess::ReadMore()
{
    char block[4096];
    const ssize_t count = read(_socket, block, sizeof block);
    _unread.append(block, std::max<ssize_t>(count, 0));
    return count > 0;
}

void ChildProcess::WriteLine(const std::string& line)
{
    send(_socket, (line + "\n").data(), line.size() + 1, MSG_NOSIGNAL);
}

void ChildProcess::Kill()
{
    // A second call, such as the destructor's, finds 0 and does nothing.
    if (const int id = std::exchange(_id, 0); id > 0)
    {
        kill(id, SIGKILL);
        waitpid(id, nullptr, 0);
    }
}

ChildRole::ChildRole(std::string option, Body body) : _option(std::move(option))
{
    Roles().emplace(_option, body);
}

std::vector<std::string> ChildRole::Command(const std::string& argument) const
{
    return {"/proc/self/exe", _option, argument};
}

bool ChildRole::Play(int count, char** arguments)
{
    const auto role = count == 3 ? Roles().find(arguments[1]) : Roles().end();
    if (role != Roles().end())
        role->second(arguments[2]);
    return role != Roles().end();
}
}
