#pragma once
// What is under way in the process while blocs solve their constraints. A solve that starts within another one puts
// these back as it found them, also when it fails.
#include "PartKernel/interfaces/QORIExtBloc.h"

struct BlocSolve {
  static inline int solving = 0;          // a bloc is being solved
  static inline int dragRoot = 0;         // that bloc is the root of the drag
  static inline QORIExtBloc_var ordered;  // whose constraints are being ordered
};

extern int QORMfMovableAncestryFlag;  // 1 while constraints are ordered or solved

// Somebody else may take over to tell people which constraints fail. The hook gets the bloc, the constraints and their
// statuses; it answers whether it dealt with them.
class QORMfDiagnosticSolve {
 public:
  using Hook = unsigned char (*)(QORBaseUnknown_var bloc, QORListValQORICst_var constraints, QORRawCollint statuses);

  static void SetDiagnosticSolve(Hook newHook) { hook = newHook; }

  static Hook GetDiagnosticSolve() { return hook; }

 private:
  static inline Hook hook = nullptr;
};
