#include "Support/ChildProcess.h"

#include <csignal>
#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

namespace Testing
{
namespace
{
std::vector<char*> ArgumentsOf(std::vector<std::string>& command)
{
    std::vector<char*> arguments;
    for (std::string& word : command)
        arguments.push_back(word.data());
    arguments.push_back(nullptr);
    return arguments;
}
}

ChildProcess::ChildProcess(std::vector<std::string> command)
    : ChildProcess([arguments = ArgumentsOf(command)] { execvp(arguments[0], arguments.data()); })
{
}

ChildProcess::ChildProcess(const std::function<void()>& body)
{
    int ends[2];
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
    std::string line;
    for (char letter = 0; read(_socket, &letter, 1) == 1 && letter != '\n';)
        line += letter;
    return line;
}

std::string ChildProcess::ReadToEnd()
{
    std::string text;
    for (char letter = 0; read(_socket, &letter, 1) == 1;)
        text += letter;
    return text;
}

void ChildProcess::WriteLine(const std::string& line)
{
    send(_socket, (line + "\n").data(), line.size() + 1, MSG_NOSIGNAL);
}

void ChildProcess::Kill()
{
    if (const int id = std::exchange(_id, 0); id > 0)
    {
        kill(id, SIGKILL);
        waitpid(id, nullptr, 0);
    }
}
}
