#include "RevolveOps/errors/QORMappingOpError.h"

QOR_ERROR_TABLE(QORMappingOpError, "MappingOperators", QOR_ERROR_TEXT(0x20001, "MapOpInp1", "", ""),
                QOR_ERROR_TEXT(0, nullptr, "", ""))
