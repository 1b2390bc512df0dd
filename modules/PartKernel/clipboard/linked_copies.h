#pragma once
// Copies that are pasted as a result: an import of their source. In the clipboard they are empty and only know the
// source, which may be gone when they are pasted.
#include "features/QORISpecObject.h"

class QORFormat;

bool IsLinkedResult(const QORFormat* format);
bool HasResult(const QORBaseUnknown_var& body);  // else there is nothing to import from it

// An empty feature of the source's type.
QORISpecObject_var CopyInName(const QORISpecObject_var& source, const QORBaseUnknown_var& clipboard);
// Opens the document of the source when it is closed; raises QORMfErrCCP when there is no source any more.
QORISpecObject_var SourceOfCopy(const QORISpecObject_var& copy);
// The same for the imports that a copied body brings along, and for the body that it is a linked copy of.
void OpenSources(const QORISpecObject_var& body);
// What the linked copy of a body is called: both the part and the body can be told from it.
QORUnicodeString NameOfLinked(const QORISpecObject_var& body);
// Gives the body a number where another one has its name already.
void NumberAmongNamesakes(const QORISpecObject_var& body);
