#pragma once

// Locks on ranges of a file, held by the descriptor that took them: other openings of the file see them, those of the
// same process too, and closing another descriptor of the file does not drop them.

struct slmflock {
  enum Type : short { Shared = 1, Exclusive = 2, Unlocked = 3 };

  enum Command { Test = 5, Set = 6, SetWaiting = 7 };

  short l_type;    // Type
  short l_whence;  // always 0: from the start of the file
  int l_start, l_len;
};

// Test answers in l_type, which is Unlocked when the range could be locked. The others lock or unlock it.
// 0 when done, else -1 with errno 5; other commands give -1 and do nothing.
int slmfcntl(int descriptor, int command, slmflock* request);
// Shared or Exclusive: 0 the range could be locked, 1 somebody holds it, also this process; -1 error.
int fcolockget(int descriptor, int offset, int length, int kind);
// Kind 0 unlocks (0). Shared and Exclusive lock: 1, also when somebody else holds the range; -1 error.
int fcolockset(int descriptor, int offset, int length, int kind, int wait);

namespace qor {
void SetLockTrace(void (*write)(const char* line));  // null: off, as at the start
}
