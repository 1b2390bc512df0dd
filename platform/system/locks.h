#pragma once

// Locks on ranges of a file, held by the descriptor that took them: other openings of the file see them, those of the
// same process too, and closing another descriptor of the file does not drop them.

struct slmflock {
  short l_type;    // 1 shared, 2 exclusive, 3 unlock
  short l_whence;  // always 0: from the start of the file
  int l_start, l_len;
};

// Command 5 tests the range (l_type 3 comes back when it could be locked), 6 locks without waiting, 7 with waiting.
// 0 when done, else -1 with errno 5; other commands give -1 and do nothing.
int slmfcntl(int descriptor, int command, slmflock* request);
// Kind 1 shared, 2 exclusive: 0 the range could be locked, 1 somebody holds it, also this process; -1 error.
int fcolockget(int descriptor, int offset, int length, int kind);
// Kind 0 unlocks (0). Kinds 1 and 2 lock: 1, also when somebody else holds the range; -1 error.
int fcolockset(int descriptor, int offset, int length, int kind, int wait);

namespace qor {
void SetLockTrace(void (*write)(const char* line));  // null: off, as at the start
}
