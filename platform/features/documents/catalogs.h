#pragma once
// The start-ups of catalogs, as saved documents name them.
#include "features/records/Container.h"

namespace features {
// Opens a catalog for the container, null when nobody registered it.
Container* OpenCatalog(Container&, const QORUnicodeString& file);
Feature* FindInCatalog(Container&, const QORUnicodeString& file, const QORUnicodeString& type,
                       const QORUnicodeString& name);
}  // namespace features
