#pragma once

// Events that the implementation of a feature publishes.
class QORSpecRoot {
 public:
  static const char* const UpdateEvent;       // after its update
  static const char* const UpdateStampEvent;  // its state changed outside of its own update
};
