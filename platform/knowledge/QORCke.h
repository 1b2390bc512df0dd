#pragma once

// Truth in the knowledge language. Undecided: a rule that could not be evaluated.

struct QORCke {
  enum Boolean { False, True, Undecided };
};
