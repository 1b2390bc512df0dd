#pragma once
// Start-ups are the features that others are made from. Catalogs hold them; libraries register how a catalog is made.
#include "features/QORIContainer.h"
#include "features/QORISpecObject.h"

// Searches the start-ups of the container, then those of the catalogs opened in it. An empty name or type matches any.
QORISpecObject_var FindStartUp(const char* interfaceName, const QORUnicodeString& name, const QORUnicodeString& type,
                               const QORIContainer_var& container);
// A new type stands below the supertype, without one below "QORSpecObject"; a type that exists keeps its place.
QORISpecObject_var CreateStartUp(const QORUnicodeString& name, const QORUnicodeString& type, const char* interfaceName,
                                 const QORIContainer_var& container, const QORUnicodeString& superType,
                                 const QORISpecObject_var& superStartUp);

// Cuts a feature from what it was made from, or gives it another reference.
void QORSpecChangeReference(const QORISpecObject_var& feature, const QORISpecObject_var& reference, int flag = 0);

// An input of the feature that no attribute holds, also in another document. It is saved; adding it twice is one link.
void QORSpecAddINExternal(const QORISpecObject_var& feature, const QORBaseUnknown_var& target);
void QORSpecRemoveINExternal(const QORISpecObject_var& feature, const QORBaseUnknown_var& target);

namespace qor {
// How a catalog is made, once in a process, when a container first opens it. A catalog can have several builders, which
// run in the order of their ranks: 0 creates, 1 completes. Opening a catalog loads the libraries that have builders.
struct CatalogBuilder {
  CatalogBuilder(const char* file, void (*build)(const QORIContainer_var&), int rank = 0);
};
}  // namespace qor
