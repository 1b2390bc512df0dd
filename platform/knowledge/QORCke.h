#pragma once

// Truth in the knowledge language. Undecided: a rule that could not be evaluated.

struct QORCke {
  enum Boolean { False, True, Undecided };

  // What a person may do with a parameter; each level allows what those before it do.
  enum Access { NoAccess, ReadAccess, ValueAccess, FormulaAccess, FullAccess };  // full: also rename and delete
};
