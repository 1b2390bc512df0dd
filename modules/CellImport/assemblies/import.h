#pragma once
// Makes products of a foreign file. The product is new, one reference for the caller, and null when there was nothing
// to make; with a father it stands below that already.
#include "features/QORIContainer.h"
#include "products/QORIProduct.h"

HRESULT QORImportForeignAssembly(QORIContainer* container, QORIProduct* father, const QORUnicodeString& path,
                                 QORIProduct*& product, const QORUnicodeString& suffix, char**, int);
