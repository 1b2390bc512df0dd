#pragma once
// TCP sockets, one system call a function. Failures give -1 and leave the reason in errno; started programs inherit no
// socket. Addresses and ports: the address has its four bytes in network order, the port is an ordinary number.
#include <cstddef>
#include <cstdint>
#include <vector>

namespace qor::sockets {
int Open();
int Close(int socket);
int ReuseAddress(int socket);
int Bind(int socket, int port);  // to any local address; port 0 lets the system choose
int Listen(int socket, int waiting);
int BoundPort(int socket);
int Accept(int socket);
int Connect(int socket, std::uint32_t address, int port);

long Send(int socket, const void* data, std::size_t size);  // a peer that has closed is an error, not a signal
long Receive(int socket, void* data, std::size_t size);
int BytesWaiting(int socket);

inline constexpr std::uint32_t ThisHost = 0x0100007F;    // 127.0.0.1 as it lies in memory
int FindHost(const char* name, std::uint32_t* address);  // 0 when found; the first address
int HostName(char* name, std::size_t size);
int ServicePort(const char* service, const char* protocol);

// Which of the sockets are ready, in the order given; empty when the seconds have passed (-1 waits for ever). Failed
// tells an error from that.
enum class For { Reading, Writing };
std::vector<int> Wait(const std::vector<int>& sockets, For, int seconds, bool* failed = nullptr);
}  // namespace qor::sockets
