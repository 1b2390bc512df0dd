#pragma once
// Waiting for a socket and moving bytes through it. Times are seconds, or Forever.
#include <span>
#include <string_view>

#include "PipeComm/transport/limits.h"

namespace qor::xco {
inline constexpr int NothingCame = -2;
// The bytes that wait: 0 when the peer has closed or a caller waits at a listening socket; NothingCame; -1 failure.
int gucsel(int socket, int seconds);
// 0 when the socket takes bytes or the time has passed; -1 failure.
int attsel(int socket, int seconds);

// Both answer 0 when all is done, else one of these or an error number: ETIMEDOUT when nothing moved for too long.
inline constexpr int PeerClosed = 100, NothingToSend = 110;
int gucrcvall(int socket, char* buffer, int count);                         // a null buffer drops the bytes
int gucsndall(int socket, std::span<std::string_view> parts, int seconds);  // what is left stays in the parts
}  // namespace qor::xco
