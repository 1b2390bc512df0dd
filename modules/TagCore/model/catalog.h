#pragma once
// The catalog "QORVMKMarkerStUp.feat" of markers and hyperlinks, and the container in which documents make start-ups of
// their own from its types.
#include "features/QORIContainer.h"
#include "features/QORISpecObject.h"

// Of the document that is being edited, made at the first call. Empty when nothing is edited.
QORIContainer_var GetMarkerStartupContainer();
void QORMarkerInitCatalog();  // opens the catalog there

namespace markers {
// The start-up of that name in the container of start-ups, as the catalog declares its type. One from an older document
// gets the attributes that were added since. Empty when nothing is edited.
QORISpecObject_var NeedStartUp(const QORUnicodeString& name, const char* type, const char* interfaceName,
                               const std::initializer_list<const char*>& addedLater);
// An object of the document that is being edited; empty when there is none.
QORBaseUnknown_var GetEditedDocument();
QORBaseUnknown_var GetCompoundContainer(const QORBaseUnknown_var& document);
}  // namespace markers
