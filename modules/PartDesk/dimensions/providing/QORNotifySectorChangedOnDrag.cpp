#include "PartDesk/dimensions/providing/QORNotifySectorChangedOnDrag.h"

QOR_REGISTER(QORNotifySectorChangedOnDrag, Implementation, "RidadudovaZavuzazUI", "QORNull")
