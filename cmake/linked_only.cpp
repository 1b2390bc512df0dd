// Linked into tests and benchmarks: only the libraries that they link answer for their types, whatever else was built.
#include "system/dictionary.h"

static const bool alone = (qor::ForgetIndexes(), true);
