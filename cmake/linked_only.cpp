// Linked into tests and benchmarks: only the libraries that they link answer for their types, whatever else was built.
#include "system/at_load.h"
#include "system/dictionary.h"

QOR_AT_LOAD { qor::ForgetIndexes(); };
