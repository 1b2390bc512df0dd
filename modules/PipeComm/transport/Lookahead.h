#pragma once

// Reads the many small pieces of a message with two system calls. It looks at the bytes that wait in a socket and takes
// them out only when the last of them was read. So the socket is readable exactly while something is unread, and any
// loop may wait on it, which a plain buffer would not allow.

namespace qor::xco {
class Lookahead {
 public:
  int Waiting(int socket, int seconds);           // as gucsel, but may tell of fewer bytes than wait
  int Read(int socket, char* buffer, int count);  // as gucrcvall
  int Settle(int socket);                         // before others read the socket; as gucrcvall

 private:
  char bytes[2048];
  int seen = 0, read = 0;
};
}  // namespace qor::xco
