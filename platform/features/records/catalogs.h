#pragma once
// Catalogs are containers of start-ups that all documents share. They are made once and live as long as the process.
#include "features/records/Container.h"

namespace features {
// The catalog of that file; null when nobody opened it yet.
Container* FindCatalog(const QORUnicodeString& file);
// The same, made if necessary; null when no library registered how.
Container* GetCatalog(const QORUnicodeString& file);
// From now on its start-ups are found in the container. Loading opens the catalogs that a container had again.
Container* OpenCatalog(Container&, const QORUnicodeString& file);
// An empty name or type matches any.
Feature* FindStartUp(const Container&, const QORUnicodeString& name, const QORUnicodeString& type);

// The records behind handles, null for other objects.
Feature* FeatureOf(const QORBaseUnknown_var&);
Container* ContainerOf(const QORBaseUnknown_var&);
}  // namespace features
