#include "features/conversion/QORImplementationZALVO.h"

QOR_REGISTER(QORImplementationZALVO, Implementation, "QORObjectModelerZALVO")
