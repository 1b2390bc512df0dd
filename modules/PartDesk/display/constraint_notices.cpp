#include "PartDesk/display/constraint_notices.h"

QOR_REGISTER(QORCreateConstraint, Implementation, "RidadudovaZavuzazUI")
QOR_REGISTER(QORAppendConstraint, Implementation, "RidadudovaZavuzazUI")
