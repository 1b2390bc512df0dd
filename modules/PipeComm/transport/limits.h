#pragma once

// How much a peer may send, and how long it may keep this process waiting.

namespace qor::xco {
inline constexpr int LongestSegment = 100'000'000;  // bytes
inline constexpr int Forever = -1;                  // seconds

struct Patience {  // in seconds
  int greeting = 1;
  int trailer = 1;
  int piece = 5;         // for any other part of a segment that has begun, and for the next segment of an answer
  int nextSegment = 60;  // of a message
  int fullSocket = 60;   // inside a callback, where all other peers wait meanwhile
};

inline Patience patience;
}  // namespace qor::xco
