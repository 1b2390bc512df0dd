#pragma once
// The links from a part to other documents: through bodies that were pasted with a link, through its imports, and
// through materials.
#include "features/QORIDocLinks.h"
#include "features/QORISpecObject.h"

class QORPartLinks : public qor::Answers<qor::Object, QORIDocLinks> {
  QOR_CLASS(QORPartLinks, QORBaseUnknown)
  void GetDocLinks(QORListValQORUnicodeString& names, QORListVal_SEQUENCE_octet& identifiers,
                   QORRawCollint& kinds) override;
};

// The root of the document that the object lies in: its part, also when that is seen as a product.
QORISpecObject_var QORMfGetDocumentRootSpec(const QORBaseUnknown_var& object);
