#pragma once
// A part that takes elements from other parts of an assembly: its imports, and where they come from.
#include "PartKernel/interfaces/QORIMfContextualPart.h"
#include "features/QORISpecObject.h"

class QORMfContextualPartExt : public qor::Answers<qor::Object, QORIMfContextualPart> {
  QOR_CLASS(QORMfContextualPartExt, QORBaseUnknown)
  // All answer 0 and extend the lists that they are given.
  int PropagateSynchroMode(int* mode) override;
  int ListImports(QORListValQORISpecObject_var& imports) override;  // with an empty place for a link without import
  int ListRelatedParts(QORListValQORISpecObject_var& parts) override;
  int ListConnectables(QORListValQORBaseUnknown_var& connectables) override;
};

// Whether a part was edited in an assembly, or has links to other parts. Only such a part answers as contextual, and is
// split for solving.
extern "C" int QORMfContextualPartPreCond(QORBaseUnknown* part, const GUID* wanted);
