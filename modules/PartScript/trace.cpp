#include "PartScript/trace.h"

// Never destroyed: objects that end after this library's statics still write to it.
QORTrace& QORMmTrace = *new QORTrace("QORMmTrace", "Journaling for MecModInterfaces", 0, "STDERR", 1024);
