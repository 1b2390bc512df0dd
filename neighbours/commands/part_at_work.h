#pragma once
#include "features/QORISpecObject.h"

namespace neighbours {
QORISpecObject_var GetPartAtWork();  // that people are in, else that of the document; null when there is none
}
