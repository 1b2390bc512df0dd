#include "PartKernel/solving/blocs/solve_state.h"

int QORMfMovableAncestryFlag = 0;
