#pragma once
// TCP sockets. Failures give -1 and leave the reason in errno; signals interrupt nothing; started programs inherit no
// socket. Addresses and ports: the address has its four bytes in network order, the port is an ordinary number.
#include <cstddef>
#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

namespace qor::sockets {
int Open();
int Close(int socket);
int ReuseAddress(int socket);
int SendAtOnce(int socket);                                 // small writes do not wait for each other
int Bind(int socket, int port, std::uint32_t address = 0);  // 0: a port of the system's choice, any local address
int Listen(int socket, int waiting);
int BoundPort(int socket);
int Accept(int socket);
int Connect(int socket, std::uint32_t address, int port);
std::uint32_t OwnAddress(int socket);  // by which the other end of a connection reaches this host
bool IsOnlyForThisHost(std::uint32_t address);
bool IsFromThisHost(int socket);      // the other end of a connection
bool AreEnds(int socket, int other);  // of one connection
int Shutdown(int socket);             // ends the connection; the socket stays open and readable

// What cannot be done at once either waits or fails with EAGAIN. A peer that has closed is an error, not a signal.
enum class When { Patiently, AtOnce };
inline constexpr std::size_t MostParts = 16;
long Send(int socket, const void* data, std::size_t size);
long Send(int socket, std::span<const std::string_view> parts, When);  // the first MostParts of them, in one go
long Receive(int socket, void* data, std::size_t size, When = When::Patiently);  // null data: the bytes are dropped
long Peek(int socket, void* data, std::size_t size, When);                       // leaves the bytes where they are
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
