/*
 * Runs a Python script as a small server in a child process, with a self-signed certificate made
 * by openssl. The script prints its port first, which `Start` reads, and then each line it
 * receives, which `Told` collects; so `Start` must come before `Told`. It picks an answer by the
 * first four bytes of a line.
 */
#include "Support/TlsPeer.h"

namespace Testing
{
namespace
{
/// Serves one connection and prints its port, then all it is told.
constexpr const char* Script = R"(
import socket, ssl, sys
mode, pem, name = sys.argv[1:]
tls = ssl.SSLContext(ssl.PROTOCOL_TLS_SERVER)
tls.load_cert_chain(pem)
listener = socket.create_server("\0" + name, family=socket.AF_UNIX) if name else socket.create_server(("127.0.0.1", 0))
print(0 if name else listener.getsockname()[1], flush=True)
peer = listener.accept()[0]
try:
    if mode == "tls":
        peer = tls.wrap_socket(peer, server_side=True)
    peer.sendall(b"220 ready\r\n")
    lines = peer.makefile("rb")
    while line := lines.readline():
        print(line.decode(), end="")
        offer = b"250 STARTTLS" if mode == "mail" and not isinstance(peer, ssl.SSLSocket) else b"250 AUTH PLAIN"
        answers = {b"EHLO": b"250-hello\r\n" + offer, b"STAR": b"220 go", b"AUTH": b"334 ", b"AG1l": b"235 in",
                   b"MAIL": b"250 ok", b"RCPT": b"250 ok", b"DATA": b"354 go", b".\r\n": b"250 taken"}
        if line[:4] in answers:
            peer.sendall(answers[line[:4]] + b"\r\n")
        if line[:4] == b"STAR" and mode == "mail":
            peer = tls.wrap_socket(peer, server_side=True)
            lines = peer.makefile("rb")
        if line[:4] in (b"QUIT", b".\r\n"):
            break
except OSError:
    pass
)";
}

TlsPeer::TlsPeer(const std::string& folder) : Certificate(folder + "/peer.pem")
{
    // Key and certificate go into the same file, as the script loads both from there. Reading to
    // the end waits for openssl, which the destructor would otherwise kill at its work.
    ChildProcess({"openssl", "req", "-x509", "-newkey", "ed25519", "-nodes", "-subj", "/CN=localhost", "-keyout",
                  Certificate, "-out", Certificate})
        .ReadToEnd();
}

int TlsPeer::Start(const std::string& mode, const std::string& socketName)
{
    _process.emplace(std::vector<std::string>{"python3", "-c", Script, mode, Certificate, socketName});
    // Waits until the script listens; with a `socketName` it prints 0.
    return std::stoi(_process->ReadLine());
}
}
